#include "ui/widgets/scroll_rect_focus.h"

#include "foundation/scene/scroll_view_helper.h"

namespace game {

COMPONENT(ScrollRectFocus)

void ScrollRectFocus::CenterOnItem(const RectTransform& target) {
    Canvas::UpdateAll();                                                 // a row that was just filled has no size yet
    auto scroll = ScrollRect();
    const bool byFingers = std::exchange(scroll->horizontal, true);      // code may move it in any case
    scroll->SetNormalizedPosition({ScrollViewHelper::CalculateFocusedScrollPosition(*scroll, target).x, scroll->NormalizedPosition().y});
    scroll->horizontal = byFingers;
}

}  // namespace game
