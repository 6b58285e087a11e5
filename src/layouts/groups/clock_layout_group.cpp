#include "layouts/groups/clock_layout_group.h"

namespace game {

COMPONENT(ClockLayoutGroup, PlacingLayoutGroup)

LayoutSizes ClockLayoutGroup::Sizes(int axis) const {
    const float size = RectTransform::Of(*node).Size()[axis];
    return {size, size, size};
}
void ClockLayoutGroup::Place(int axis) {
    const auto children = Settled(axis);
    const float count = float(children.size()), first = restrictAngles ? minAngle : 0;
    const float step = restrictAngles ? (maxAngle - minAngle) / std::max(1.0f, count - 1) : 360 / std::max(1.0f, count);
    const float half = RectTransform::Of(*node).Size()[axis] / 2, radius = half * radiusScale + radiusDelta;
    for (size_t i = 0; i < children.size(); ++i) {
        const float angle = glm::radians(step * float(i) + first + rotation), size = children[i]->Size()[axis];
        const float middle = half + radius * (axis ? std::sin(angle) : std::cos(angle)) + elementShift[axis];
        SetChild(*children[i], axis, middle + size * (elementPivot[axis] - 1));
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
    m_dragBeginRotation = m_dragPreviousRotation = rotation;
    m_grip = AngleOf(e.press);
}
void ClockLayoutGroup::OnDrag(PointerEvent& e) { if (interactable) SetRotation(m_dragBeginRotation + AngleOf(e.position) - m_grip); }
void ClockLayoutGroup::OnDisable() {
    m_isDragging = false;
    LayoutGroup::OnDisable();
}
void ClockLayoutGroup::OnLateUpdate() {
    const float dt = Time::unscaledDt;
    if (!interactable || dt <= 0) return;
    if (m_isDragging) {
        const float turned = std::remainder(rotation - m_dragPreviousRotation, 360.0f);
        m_velocity = inertia ? Lerp(m_velocity, turned / dt, std::min(1.0f, dt * 10)) : 0;
        m_dragPreviousRotation = rotation;
        return;
    }
    m_velocity *= inertia ? std::pow(decelerationRate, dt) : 0;
    if (std::abs(m_velocity) < 0.001f) m_velocity = 0;
    if (m_velocity) SetRotation(rotation + dt * m_velocity);
}

}  // namespace game
