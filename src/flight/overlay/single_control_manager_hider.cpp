#include "flight/overlay/single_control_manager_hider.h"

#include "engine/ui_kit.h"

namespace game {

COMPONENT(SingleControlManager_Hider)

void SingleControlManager_Hider::OnCreate() {
    const Vec2 size = (m_target ? m_target->SizeOnScreen() : RectTransform::Of(*node).Size()) + Vec2(m_margin);
    static constexpr Vec2 ways[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
    m_way = ways[int(m_hideDirection)] * size;
    m_showCoordinate = RectTransform::Of(*node).AnchoredPosition();
    m_currentPosition = m_targetPosition = m_startOut ? 1 : 0;
    Place();
}
void SingleControlManager_Hider::OnEnable() { if (m_showAtStart) After(m_showAtStartAfter, &SingleControlManager_Hider::ShowAtStart); }
void SingleControlManager_Hider::ShowAtStart() { if (std::exchange(m_showAtStart, false)) SetIsHide(false); }

void SingleControlManager_Hider::OnUpdate() {
    if (!isMoving()) return;
    m_animationTime += Time::unscaledDt;
    m_currentPosition += (m_targetPosition - m_currentPosition) * Clamp01(m_animationTime / (isHide() ? hideDuration : showDuration));
    if (std::abs(m_targetPosition - m_currentPosition) < 0.01f) {
        m_currentPosition = m_targetPosition;
        m_animationTime = 0;
        node->Send(isHide() ? "Hided" : "Showed");
    }
    Place();
}
void SingleControlManager_Hider::Place() {
    const float hidden = Clamp01(m_currentPosition);
    RectTransform::Of(*node).SetAnchoredPosition(m_showCoordinate + m_way * hidden);
    if (m_panelForFade) m_panelForFade->SetAlpha(1 - hidden);
}

}  // namespace game
