#pragma once
#include "layouts/groups/layout_modifiers.h"

namespace game {

// Children on a circle, like the numbers of a clock, or on an arc of it. A finger can turn them, and they turn on for a while. Angles are
// degrees, clockwise; 0 is at the right.
class ClockLayoutGroup : public PlacingLayoutGroup, public IPotentialDrag, public IBeginDrag, public IDrag, public IEndDrag {
public:
    float Rotation() const { return m_rotation; }
    void SetRotation(float value) { Set(m_rotation, value); }
    float Velocity() const { return m_velocity; }                        // degrees a second
    void SetInertia(bool value) { Set(m_inertia, value); }
    void SetDecelerationRate(float value) { Set(m_decelerationRate, value); }
    void SetRadiusScale(float value) { Set(m_radiusScale, value); }
    void SetRadiusDelta(float value) { Set(m_radiusDelta, value); }
    void SetElementPivot(Vec2 value) { Set(m_elementPivot, value); }
    void SetElementShift(Vec2 value) { Set(m_elementShift, value); }
    void SetInteractable(bool value) { Set(m_interactable, value); }

    bool Inertia() const { return m_inertia; }
    float DecelerationRate() const { return m_decelerationRate; }
    float RadiusScale() const { return m_radiusScale; }
    float RadiusDelta() const { return m_radiusDelta; }
    Vec2 ElementPivot() const { return m_elementPivot; }
    Vec2 ElementShift() const { return m_elementShift; }
    bool Interactable() const { return m_interactable; }
    Vec2 Center() const { return RectTransform::Of(*node).Size() * Vec2(0.5f, -0.5f); }                  // from its upper left corner, y up

    LayoutSizes Sizes(int axis) const override;
    void Place(int axis) override;
    void OnPotentialDrag(PointerEvent&) override { m_velocity = 0; }
    void OnBeginDrag(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    void OnEndDrag(PointerEvent&) override { m_isDragging = false; }

protected:
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    template<class T> void Set(T& field, T value) { if (std::exchange(field, value) != value) Changed(); }
    float AngleOf(Vec2 pixels) const;                                    // of a finger, as seen from the middle
    float m_rotation = 0;
    bool m_restrictAngles = false;                                       // from the first to the last child; else all round
    float m_minAngle = 0, m_maxAngle = 360;
    float m_radiusScale = 1, m_radiusDelta = 0;                          // of half its size; units more
    Vec2 m_elementPivot{0.5f}, m_elementShift{0};                        // y down
    bool m_interactable = true, m_inertia = true;
    float m_decelerationRate = 0.1f;                                     // what is left of the speed after a second
    FIELDS(m_rotation, m_restrictAngles, m_minAngle, m_maxAngle, m_radiusScale, m_radiusDelta, m_elementPivot, m_elementShift,
        m_interactable, m_inertia, m_decelerationRate)

    bool m_isDragging = false;
    float m_velocity = 0, m_grip = 0, m_dragBeginRotation = 0, m_dragPreviousRotation = 0;
};

}  // namespace game
