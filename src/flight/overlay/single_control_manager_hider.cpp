#include "flight/overlay/single_control_manager_hider.h"

#include "engine/ui_kit.h"

namespace game {

COMPONENT(SingleControlManager_Hider)

void SingleControlManager_Hider::OnCreate() {
    const Vec2 size = (target ? target->SizeOnScreen() : RectTransform::Of(*node).Size()) + Vec2(margin);
    static constexpr Vec2 ways[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
    way = ways[int(hideDirection)] * size;
    showCoordinate = RectTransform::Of(*node).AnchoredPosition();
    currentPosition = targetPosition = startOut ? 1 : 0;
    Place();
}
void SingleControlManager_Hider::OnEnable() { if (showAtStart) After(showAtStartAfter, &SingleControlManager_Hider::ShowAtStart); }
void SingleControlManager_Hider::ShowAtStart() { if (std::exchange(showAtStart, false)) SetIsHide(false); }

void SingleControlManager_Hider::OnUpdate() {
    if (!isMoving()) return;
    animationTime += Time::unscaledDt;
    currentPosition += (targetPosition - currentPosition) * Clamp01(animationTime / (isHide() ? hideDuration : showDuration));
    if (std::abs(targetPosition - currentPosition) < 0.01f) {
        currentPosition = targetPosition;
        animationTime = 0;
        node->Send(isHide() ? "Hided" : "Showed");
    }
    Place();
}
void SingleControlManager_Hider::Place() {
    const float hidden = Clamp01(currentPosition);
    RectTransform::Of(*node).SetAnchoredPosition(showCoordinate + way * hidden);
    if (panelForFade) panelForFade->SetAlpha(1 - hidden);
}

}  // namespace game
