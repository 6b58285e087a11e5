/*
 * Supplies the timing that list animations share, and turns the place of an element into an
 * anchored position. Run, and Wait while it waits, go through WaitFrame, so a cancelled token ends
 * them at the next frame.
 */
#include "layouts/layout_animation.h"

namespace game {

COMPONENT(DynamicLayoutAnimation)
COMPONENT(DynamicLayoutReorderAnimation)

Vec2 DynamicLayoutReorderAnimation::GetAnchoredPosition(const ElementRect& rect, const RectTransform& uiRect) {
    const Vec2 p = uiRect.Pivot();
    // For a view as high as its rect this is the pivot, measured from the top: y 100, height 40
    // and pivot 0.5 give -120.
    return {rect.x + rect.width * p.x, (2 * p.y - 1) * uiRect.Size().y - (rect.y + rect.height * p.y)};
}

Task<> LayoutMotion::WaitFrame(Token token) {
    co_await NextFrame();
    if (token.Result().Finished()) throw Cancelled();
}
Task<> LayoutMotion::Run(float seconds, Curve easing, Token token, Step step) {
    // With 0 seconds the loop is skipped, and so is the division; only the last step runs.
    for (float t = 0; t < seconds; t += Time::dt) {
        step(easing.Evaluate(t / seconds));
        co_await WaitFrame(token);
    }
    step(1);
}
Task<> LayoutMotion::Wait(float seconds, Token token) {
    if (seconds <= 0) co_return;
    // The small subtraction absorbs float noise: 0.15f is a little over 150 ms and would otherwise
    // round up to 151.
    const double end = Time::now + std::ceil(double(seconds) * 1000 - 1e-3) / 1000;
    while (Time::now < end) co_await WaitFrame(token);
}
Task<> LayoutMotion::All(std::vector<Task<>> tasks) { for (auto& task : tasks) co_await task; }

}  // namespace game
