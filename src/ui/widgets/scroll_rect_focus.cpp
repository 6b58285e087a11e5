/*
 * Scrolls a row sideways by code, to centre an item or to return to a place kept under a name.
 * Remember writes that place to a map shared by all instances, and Resume uses it up.
 */
#include "ui/widgets/scroll_rect_focus.h"

#include "foundation/scene/scroll_view_helper.h"

namespace game {

COMPONENT(ScrollRectFocus)

void ScrollRectFocus::CenterOnItem(const RectTransform& target) {
    Canvas::UpdateAll();                                                 // a row that was just filled has no size yet
    Scroll([&] { return ScrollViewHelper::CalculateFocusedScrollPosition(*ScrollRect(), target).x; });
}
bool ScrollRectFocus::Resume() {
    auto left = Left.find(m_memory);
    if (left == Left.end()) return false;
    Canvas::UpdateAll();
    Scroll([&] { return left->second; });
    // Scroll has read the entry by now. Another Resume returns false until Remember stores a new
    // one.
    Left.erase(left);
    return true;
}
void ScrollRectFocus::Remember() { if (!m_memory.empty()) Left[m_memory] = ScrollRect()->NormalizedPosition().x; }

// The target comes as a function so that it is worked out while horizontal is switched on.
void ScrollRectFocus::Scroll(const std::function<float()>& to) {
    auto scroll = ScrollRect();
    const bool byFingers = std::exchange(scroll->horizontal, true);      // code may move it in any case
    scroll->SetNormalizedPosition({to(), scroll->NormalizedPosition().y});
    scroll->horizontal = byFingers;
}

}  // namespace game
