#include "ui/popups/popup_keys_layout.h"

namespace game {

COMPONENT(PopupKeysLayout, LayoutGroup)

float PopupKeysLayout::RowHeight(const std::vector<RectTransform*>& keys, size_t first) const {
    float height = Layout::SizesOf(*keys[first], 1).preferred;
    return first + 1 < keys.size() ? std::max(height, Layout::SizesOf(*keys[first + 1], 1).preferred) : height;
}
LayoutSizes PopupKeysLayout::Sizes(int axis) const {
    auto keys = Items();
    float size = 0;
    if (axis == 0) {
        for (auto* key : keys) size = std::max(size, Layout::SizesOf(*key, 0).preferred);
        if (keys.size() > 1) size = 2 * size + spacing.x;
        size += padding.x + padding.z;
    } else {
        for (size_t i = 0; i < keys.size(); i += 2) size += RowHeight(keys, i) + (i ? spacing.y : 0);
        size += padding.y + padding.w;
    }
    return {size, size, 0};
}
void PopupKeysLayout::Place(int axis) {
    auto keys = Items();
    float full = node->Rectangle()->Size().x - padding.x - padding.z, half = (full - spacing.x) / 2, top = padding.w;
    for (size_t i = 0; i < keys.size(); i += 2) {
        bool pair = i + 1 < keys.size();
        float height = RowHeight(keys, i);
        if (axis == 0) {
            SetChild(*keys[i], 0, padding.x, pair ? half : full);
            if (pair) SetChild(*keys[i + 1], 0, padding.x + half + spacing.x, half);
        } else {
            SetChild(*keys[i], 1, top, height);
            if (pair) SetChild(*keys[i + 1], 1, top, height);
            top += height + spacing.y;
        }
    }
}

}  // namespace game
