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
    bool IsCamera = false;                                               // it carries the pilot's head
    // shares of the way a second: of the head's place, of parts, of the head
    float SmoothFactor1 = 10, SmoothFactor2 = 20, SmoothFactor3 = 30;
    Ref<Node> Target;                                                    // the airplane
    Vec3 initPos{0};
    bool isRaining = false;
    std::vector<Ref<ParticleSystem>> emitters;                           // drops on the windows
    FIELDS(IsCamera, SmoothFactor1, SmoothFactor2, SmoothFactor3)
};

}  // namespace game
