#pragma once
#include "engine/ui_kit.h"

namespace game {

// Scrolls a row sideways until an item is in its middle.
class ScrollRectFocus : public Component {
public:
    Ref<engine::ScrollRect> ScrollRect() const { return node->Get<engine::ScrollRect>(); }
    void CenterOnItem(const RectTransform& target);
};

}  // namespace game
