/*
 * Computes the normalised position that brings a point to the middle of the view, and can glide
 * there frame by frame. An item is first turned into a point of the content.
 */
#include "foundation/scene/scroll_view_helper.h"

namespace game {

Vec2 ScrollViewHelper::CalculateFocusedScrollPosition(const ScrollRect& scrollView, Vec2 focusPoint) {
    Vec2 position = scrollView.NormalizedPosition(), scale = scrollView.content->node->LocalScale();
    Vec2 size = scrollView.content->Size() * scale, view = scrollView.content->node->Parent()->Rectangle()->Size();
    // An axis that does not scroll or whose content fits keeps its position, so the divisor stays
    // above 0. Content 1000, view 400, point 500: (500 - 200) / 600 = 0.5.
    for (int axis : {0, 1})
        if ((axis ? scrollView.vertical : scrollView.horizontal) && size[axis] > view[axis])
            position[axis] = Clamp01((focusPoint[axis] * scale[axis] - view[axis] / 2) / (size[axis] - view[axis]));
    return position;
}
Vec2 ScrollViewHelper::CalculateFocusedScrollPosition(const ScrollRect& scrollView, const RectTransform& item) {
    auto& content = *scrollView.content;
    // Goes through world space, so the item may sit at any depth below the content.
    Vec4 center = glm::inverse(content.node->ToWorld()) * item.node->ToWorld() * Vec4(item.LocalRect().Center(), 0, 1);
    return CalculateFocusedScrollPosition(scrollView, Vec2(center) - content.LocalRect().min);
}
Routine ScrollViewHelper::LerpToScrollPositionRoutine(Ref<ScrollRect> scrollView, Vec2 targetNormalizedPos, float speed) {
    Vec2 start = scrollView->NormalizedPosition();
    for (float t = 0; t < 1; t += speed * Time::unscaledDt) {
        // Slows towards the end: at t = 0.5 it is 0.75 of the way.
        scrollView->SetNormalizedPosition(Lerp(start, targetNormalizedPos, 1 - (1 - t) * (1 - t)));
        co_await NextFrame();
    }
    scrollView->SetNormalizedPosition(targetNormalizedPos);
}

}  // namespace game
