#pragma once
#include "engine/engine.h"

namespace game {

// How well something was done: 0 to 1.
class Mark {
public:
    Mark(float value) : m_value(Clamp01(value)) {}
    operator float() const { return m_value; }
    Mark& operator-=(float points) { return *this = m_value - points; }
private:
    float m_value;
};

// How well a flight is flown, and what was left out of it.
struct LevelMarks {
    Mark FlightPath = 1, Comfort = 1, Landing = 0, TaxiwayPath = 1, Gate = 0, Engines = 0;
    float VerticalLandingSpeed = -999;                                   // m/s at touchdown, negative downwards; -999: none yet
    std::string Emergency;                                               // what he had to deal with, by its skill: "flaps". Empty: nothing
    bool DamageEmergency = false, SkippedTaxi = false, SkippedFlightComplete = false;

    void Lose() { FlightPath = Comfort = Landing = TaxiwayPath = Gate = Engines = 0; }
};

}  // namespace game
