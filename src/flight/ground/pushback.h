#pragma once
#include "engine/engine.h"

namespace game {

// Pushes the airplane along the way, backwards to its first point.
class ReverseScript : public Component {
public:
    std::vector<Vec3> taxiwayPath;
    int nextTargetIndex = 1;
    float targetSpeed = 0, currentSpeed = 0;                             // m/s
    void Stop() { targetSpeed = currentSpeed = 0; }
};

class Tractor : public Component {
public:
    void Completed() {}                                                  // it drives home
};

// Warns the pilot of others who come close.
class AIProximityAlerter : public Component {};

}  // namespace game
