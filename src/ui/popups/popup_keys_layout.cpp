#include "ui/popups/popup_keys_layout.h"

namespace game {

COMPONENT(PopupKeysLayout, LayoutGroup)

float PopupKeysLayout::RowHeight(const std::vector<RectTransform*>& keys, size_t first) const {
    float height = Layout::SizesOf(*keys[first], 1).preferred;
    return first + 1 < keys.size() ? std::max(height, Layout::SizesOf(*keys[first + 1], 1).preferred) : height;
}
LayoutSizes PopupKeysLayout::Sizes(int axis) const {
    auto keys = Items();
    float size = PaddingOf(axis);
    if (axis == 1) {
        for (size_t i = 0; i < keys.size(); i += 2) size += RowHeight(keys, i) + (i ? spacing.y : 0);
        return {size, size, 0};
    }
    float widest = 0;
    for (auto* key : keys) widest = std::max(widest, Layout::SizesOf(*key, 0).preferred);
    return {0, size + (keys.size() > 1 ? 2 * widest + spacing.x : widest), 0};           // in less room words wrap
}
void PopupKeysLayout::Place(int axis) {
    auto keys = Items();
    float full = node->Rectangle()->Size().x - PaddingOf(0), half = (full - spacing.x) / 2, top = padding.w;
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
