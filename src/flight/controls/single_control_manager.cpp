#include "flight/controls/single_control_manager.h"

namespace game {

COMPONENT(SingleControlManager)
COMPONENT(SingleControlManager_Selector, SingleControlManager)
COMPONENT(SingleControlManager_Hider, SingleControlManager)

void SingleControlManager_Hider::OnCreate() {
    m_shownAt = node->LocalPosition();
    node->SetLocalPosition(m_shownAt + hiddenOffset);
}
void SingleControlManager_Hider::SetIsHide(bool hide) {
    if (std::exchange(m_isHide, hide) != hide) m_moving = true;
}
void SingleControlManager_Hider::OnUpdate() {
    if (!m_moving) return;
    m_hidden = MoveTowards(m_hidden, m_isHide ? 1.f : 0.f, Time::unscaledDt / showDuration);
    node->SetLocalPosition(m_shownAt + hiddenOffset * m_hidden * m_hidden);
    if (m_hidden != (m_isHide ? 1.f : 0.f)) return;
    m_moving = false;
    node->Send(m_isHide ? "Hided" : "Showed");
}

}  // namespace game
