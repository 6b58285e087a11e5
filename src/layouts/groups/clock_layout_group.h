#pragma once
#include "layouts/groups/layout_modifiers.h"

namespace game {

// Children on a circle, like the numbers of a clock, or on an arc of it. A finger can turn them, and they turn on for a while. Angles are
// degrees, clockwise; 0 is at the right.
class ClockLayoutGroup : public PlacingLayoutGroup, public IPotentialDrag, public IBeginDrag, public IDrag, public IEndDrag {
public:
    float Rotation() const { return rotation; }
    void SetRotation(float value) { Set(rotation, value); }
    float Velocity() const { return m_velocity; }                        // degrees a second
    void SetInertia(bool value) { Set(inertia, value); }
    void SetDecelerationRate(float value) { Set(decelerationRate, value); }
    void SetRadiusScale(float value) { Set(radiusScale, value); }
    void SetRadiusDelta(float value) { Set(radiusDelta, value); }
    void SetElementPivot(Vec2 value) { Set(elementPivot, value); }
    void SetElementShift(Vec2 value) { Set(elementShift, value); }
    void SetInteractable(bool value) { Set(interactable, value); }

    bool Inertia() const { return inertia; }
    float DecelerationRate() const { return decelerationRate; }
    float RadiusScale() const { return radiusScale; }
    float RadiusDelta() const { return radiusDelta; }
    Vec2 ElementPivot() const { return elementPivot; }
    Vec2 ElementShift() const { return elementShift; }
    bool Interactable() const { return interactable; }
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
    float rotation = 0;
    bool restrictAngles = false;                                         // from the first to the last child; else all round
    float minAngle = 0, maxAngle = 360;
    float radiusScale = 1, radiusDelta = 0;                              // of half its size; units more
    Vec2 elementPivot{0.5f}, elementShift{0};                            // y down
    bool interactable = true, inertia = true;
    float decelerationRate = 0.1f;                                       // what is left of the speed after a second
    FIELDS(rotation, restrictAngles, minAngle, maxAngle, radiusScale, radiusDelta, elementPivot, elementShift, interactable, inertia,
           decelerationRate)

    bool m_isDragging = false;
    float m_velocity = 0, m_grip = 0, m_dragBeginRotation = 0, m_dragPreviousRotation = 0;
};

}  // namespace game
