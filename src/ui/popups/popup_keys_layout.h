#pragma once
#include "engine/ui_kit.h"

namespace game {

// The answers of a popup: one over the full width, more of them two by two, and an odd last one over the full width again.
class PopupKeysLayout : public LayoutGroup {
public:
    LayoutSizes Sizes(int axis) const override;
    void Place(int axis) override;
private:
    float RowHeight(const std::vector<RectTransform*>& keys, size_t first) const;
};

}  // namespace game
