#pragma once
#include "engine/engine.h"

namespace game {

// The marker over a place to fly to: its pictures scroll, and it grows with the distance to the aircraft.
class TargetAnimation : public Component {
public:
    static inline std::function<std::optional<Vec3>()> AircraftPosition; // the player's; none: nobody flies
protected:
    void OnCreate() override;
    void OnUpdate() override;
private:
    float m_rotateVelocity = 0.4f, m_scaleVelocity = 0.2f, m_scaleAmount = 0.1f;
    Vec3 m_ScaleBase{3, 0, 3}, m_ScaleIncrease{17, 50, 17};
    float m_stopZoomDistance = 200, m_maxDistance = 6000;                // metres
    Ref<MeshRenderer> m_drawing;
    FIELDS(m_rotateVelocity, m_scaleVelocity, m_scaleAmount, m_ScaleBase, m_ScaleIncrease, m_stopZoomDistance, m_maxDistance)
};

}  // namespace game
