#include "engagement/crosspromo/crosspromo_icon_dragger.h"

namespace game {

COMPONENT(CrosspromoIconDragger)

static constexpr double moveAfter = 0.25, returnAfter = 1, clickDelay = 0.5;         // seconds

void CrosspromoIconDragger::OnPointerDown(PointerEvent&) {
    m_isHeld = true;
    m_downTime = Time::real;
    m_destination = m_start = m_bubble->AnchoredPosition();
}
void CrosspromoIconDragger::OnDrag(PointerEvent& e) {
    const float scale = node->GetAbove<Canvas>()->Root().ScaleFactor();
    if (m_isHeld) m_destination = m_start + (e.position - e.press) / scale;
}
void CrosspromoIconDragger::OnPointerUp(PointerEvent&) {
    if (!std::exchange(m_isHeld, false)) return;
    m_upTime = Time::real;
    if (Time::real - m_downTime >= moveAfter) return;
    m_open->Play();
    After(clickDelay, &CrosspromoIconDragger::Click, Clock::Real);
}

// A part of the way in each hundredth of a second, whatever a frame takes.
void CrosspromoIconDragger::OnUpdate() {
    const bool returns = !m_isHeld && Time::real > m_upTime + returnAfter;
    if (returns) m_destination = Vec2(0);
    const double left = std::pow(1 - (returns ? 0.2 : 0.15), double(Time::unscaledDt) / 0.01);
    if (m_isHeld && Time::real < m_downTime + moveAfter) return;         // it may become a tap, which moves nothing
    m_bubble->SetAnchoredPosition(m_destination + (m_bubble->AnchoredPosition() - m_destination) * float(left));
}

}  // namespace game
