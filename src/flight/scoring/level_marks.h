#pragma once
#include "engine/engine.h"

namespace game {

// How well something was done, 0 to 1, and what has cost most of it.
class Mark {
public:
    Mark(float value) : m_value(Clamp01(value)) {}
    Mark& operator=(float value) { return m_value = Clamp01(value), *this; }         // what it cost stays known
    operator float() const { return m_value; }

    void Lose(float points, const char* why);                            // the key of a text: "cost_high"
    void Grade(float value, const char* why) { *this = Mark(1), Lose(1 - value, why); }                  // anew
    void Forgive(std::string_view why);                                  // gives back what that has cost
    std::string Why() const;                                             // empty: nothing
private:
    using Cost = std::pair<const char*, float>;
    std::vector<Cost>::iterator CostOf(std::string_view why);
    float m_value;
    std::vector<Cost> m_costs;
};

// The key of what stands above these marks, whose mean it is told: "Well flown", or only "You made it".
const char* HeadlineOf(const std::vector<float>& marks, float mean);

// How well a flight is flown, and what was left out of it.
struct LevelMarks {
    Mark FlightPath = 1, Comfort = 1, Landing = 0, TaxiwayPath = 1, Gate = 0, Engines = 0;
    float VerticalLandingSpeed = -999;                                   // m/s at touchdown, negative downwards; -999: none yet
    std::string Emergency;                                               // what he had to deal with, by its skill: "flaps". Empty: nothing
    bool OrderedDown = false;                                            // the last height that was ordered lay below him, not above
    bool DamageEmergency = false, SkippedTaxi = false, SkippedFlightComplete = false;
    bool NoWayToGate = false;                                            // he was told to stop on the runway: nobody judges how he has parked

    bool HasLanded() const { return VerticalLandingSpeed != -999; }      // and got a mark for it: a challenge has others
    void ForgetLanding();                                                // he has taken off again: the next one counts
    void GoBackTo(const LevelMarks& then);                               // how he has flown since then no longer counts
    void Lose() { FlightPath = Comfort = Landing = TaxiwayPath = Gate = Engines = 0; }
};

}  // namespace game
