#pragma once
#include "engine/engine.h"

namespace game {

class BaseLevel;
class RW_FlightActivity;

// What the result of a flight tells the backend: percent, and beside each whether it counts (100) or not (0). The backend knows these
// names.
struct LevelStats {
    static constexpr int PERFECT_VALUE = 100;
    int FlightPath = 0, FlightPathD = 0, GForce = 0, GForceD = 0, Landing = 0, LandingD = 0;
    int TaxiPath = 0, TaxiPathD = 0, Gate = 0, GateD = 0, Engine = 0, EngineD = 0;
    FIELDS(FlightPath, FlightPathD, GForce, GForceD, Landing, LandingD, TaxiPath, TaxiPathD, Gate, GateD, Engine, EngineD)

    void Init(const BaseLevel& level, const RW_FlightActivity& activity, bool crashed);      // a crash and a challenge leave it empty
    std::string Serialize() const { return ToJson(*this); }
};

}  // namespace game
