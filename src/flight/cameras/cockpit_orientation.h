#pragma once
#include "engine/engine.h"

namespace game {

class Aircraft;

// Turns a part of the cockpit as the airplane turns, a little late. Where the pilot's head is, its first child leans with the acceleration.
class CockpitOrientation : public Component {
protected:
    void OnEnable() override;
    void OnStart() override;
    void OnFixedUpdate() override;

private:
    void Rain();
    bool m_IsCamera = false;                                             // it carries the pilot's head
    // shares of the way a second: of the head's place, of parts, of the head
    float m_SmoothFactor1 = 10, m_SmoothFactor2 = 20, m_SmoothFactor3 = 30;
    Ref<Node> m_Target;                                                  // the airplane
    Vec3 m_initPos{0};
    bool m_isRaining = false;
    std::vector<Ref<ParticleSystem>> m_emitters;                         // drops on the windows
    FIELDS(m_IsCamera, m_SmoothFactor1, m_SmoothFactor2, m_SmoothFactor3)
};

}  // namespace game
