#pragma once
#include "engine/engine.h"

namespace game {

// What a leg's wheels throw up from a wet or snowy runway, the higher the faster. Beside a ParticleSystem below the leg; it looks at the ground
// by itself, so a replay has it, too.
class WheelSpray : public Component {
protected:
    void OnCreate() override;
    void OnUpdate() override;
private:
    float Speed();                                     // over the ground, m/s; 0 after a jump
    Ref<ParticleSystem> m_drops;
    Vec3 m_at{0};                                      // a frame ago
};

}  // namespace game
