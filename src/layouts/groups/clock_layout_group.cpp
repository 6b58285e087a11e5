/*
 * Spreads children over a circle or an arc and lets a finger turn them. Place works out each
 * child's angle from m_rotation, one axis per call. A drag sets m_rotation by how far the finger
 * has turned since the press; OnLateUpdate measures the speed meanwhile and lets it die away after
 * the drag.
 */
#include "layouts/groups/clock_layout_group.h"

namespace game {

COMPONENT(ClockLayoutGroup, PlacingLayoutGroup)

LayoutSizes ClockLayoutGroup::Sizes(int axis) const {
    const float size = RectTransform::Of(*node).Size()[axis];
    return {size, size, size};
}
void ClockLayoutGroup::Place(int axis) {
    const auto children = Settled(axis);
    const float count = float(children.size()), first = m_restrictAngles ? m_minAngle : 0;
    // An arc has one gap fewer than children: 5 from 0 to 180 stand 45 apart, while 12 all round
    // stand 30 apart. The max keeps one child or none from dividing by 0.
    const float step = m_restrictAngles ? (m_maxAngle - m_minAngle) / std::max(1.0f, count - 1) : 360 / std::max(1.0f, count);
    const float half = RectTransform::Of(*node).Size()[axis] / 2, radius = half * m_radiusScale + m_radiusDelta;
    for (size_t i = 0; i < children.size(); ++i) {
        const float angle = glm::radians(step * float(i) + first + m_rotation), size = children[i]->Size()[axis];
        const float middle = half + radius * (axis ? std::sin(angle) : std::cos(angle)) + m_elementShift[axis];
        // Pivot 0.5 puts the child's middle on the point, 1 its near edge, 0 its far one.
        SetChild(*children[i], axis, middle + size * (m_elementPivot[axis] - 1));
    }
}

// ---- Turning --------------------------------------------------------------------------------------------------------------
float ClockLayoutGroup::AngleOf(Vec2 pixels) const {
    Vec2 local(0);
    node->Rectangle()->ScreenToLocal(pixels, local);
    local -= node->Rectangle()->LocalRect().Center();
    return glm::degrees(std::atan2(-local.y, local.x));
}
void ClockLayoutGroup::OnBeginDrag(PointerEvent& e) {
    m_isDragging = true;
    m_dragBeginRotation = m_dragPreviousRotation = m_rotation;
    m_grip = AngleOf(e.press);
}
void ClockLayoutGroup::OnDrag(PointerEvent& e) { if (m_interactable) SetRotation(m_dragBeginRotation + AngleOf(e.position) - m_grip); }
void ClockLayoutGroup::OnDisable() {
    m_isDragging = false;
    LayoutGroup::OnDisable();
}
void ClockLayoutGroup::OnLateUpdate() {
    const float dt = Time::unscaledDt;
    if (!m_interactable || dt <= 0) return;
    if (m_isDragging) {
        // AngleOf jumps at 180: from 179 to -179 the difference is -358, which the remainder turns
        // into 2.
        const float turned = std::remainder(m_rotation - m_dragPreviousRotation, 360.0f);
        m_velocity = m_inertia ? Lerp(m_velocity, turned / dt, std::min(1.0f, dt * 10)) : 0;
        m_dragPreviousRotation = m_rotation;
        return;
    }
    // The power of dt makes the rate hold per second at any frame rate: with 0.1, 50 degrees a
    // second become 5 after one second.
    m_velocity *= m_inertia ? std::pow(m_decelerationRate, dt) : 0;
    if (std::abs(m_velocity) < 0.001f) m_velocity = 0;
    if (m_velocity) SetRotation(m_rotation + dt * m_velocity);
}

}  // namespace game
