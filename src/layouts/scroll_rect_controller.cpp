#include "layouts/scroll_rect_controller.h"

namespace game {

COMPONENT(ScrollRectController)

void ScrollRectController::Move(Vec2 position) {
    if (m_isDuringDrag) return;
    m_isDuringMove = true;
    m_targetMovePosition = position;
    if (m_scrollRect) m_scrollRect->Stop();
}
void ScrollRectController::MoveImmediately(Vec2 position) {
    if (m_isDuringDrag) return;
    m_isDuringMove = false;
    m_targetMovePosition = position;
    if (!m_scrollRect) return;
    m_scrollRect->Stop();
    Show(ConstrainPosition(position));
}
Vec2 ScrollRectController::ConstrainPosition(Vec2 position) const {
    if (!Constraint || !m_scrollRect) return position;
    const Vec2 allowed = Constraint(position);
    return {m_scrollRect->horizontal ? allowed.x : position.x, m_scrollRect->vertical ? allowed.y : position.y};
}
// Never beyond its ends, from where it would only spring back. What it was thrown with, it keeps.
void ScrollRectController::Show(Vec2 position) {
    if (m_scrollRect->movement != ScrollRect::Movement::Free) position = glm::clamp(position, Vec2(0), Vec2(1));
    if (position == m_scrollRect->NormalizedPosition()) return;
    const Vec2 velocity = m_scrollRect->velocity;
    m_scrollRect->SetNormalizedPosition(position);
    m_scrollRect->velocity = velocity;
}
void ScrollRectController::OnUpdate() {
    if (m_isDuringDrag || !Constraint || !m_scrollRect) return;
    const Vec2 now = m_scrollRect->NormalizedPosition();
    const Vec2 target = ConstrainPosition(m_isDuringMove ? m_targetMovePosition : now);
    Vec2 next = Lerp(now, target, Clamp01(Time::dt * 20 * m_scrollRect->decelerationRate));
    if (m_isDuringMove && glm::distance(target, now) < 0.1f) {
        m_isDuringMove = false;
        next = target;
    }
    Show(next);
}

}  // namespace game
