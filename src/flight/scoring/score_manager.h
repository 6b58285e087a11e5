#pragma once
#include "foundation/singleton.h"

namespace game {

// How well a flight is flown, in points.
class ScoreManager : public Singleton<ScoreManager> {
public:
    void ClearScore() {}                                   // a new flight
    void SetAcceleration(float value) {}                                 // samples: up and down, m/s2
    void SetRoll(float value) {}                                         // degrees
    void SetLandingVerticalSpeed(float value) {}                         // m/s
};

}  // namespace game
