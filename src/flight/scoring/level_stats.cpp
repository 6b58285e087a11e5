/*
 * Turns the marks of a flight into whole percents, filling just the pairs that its type calls for
 * and leaving the others as they were.
 */
#include "flight/scoring/level_stats.h"

#include "flight/base_level.h"
#include "flight/scoring/level_marks.h"
#include "world/flights/rw_flight_activity.h"

namespace game {

void LevelStats::Init(const BaseLevel& level, const RW_FlightActivity& activity, bool crashed) {
    using Type = RW_FlightActivityType;
    const Type type = activity.Type;
    // The types are compared by order, so their places in the enum matter: before TAKEOFF, or from
    // UNKNOWN on, nothing is filled.
    if (crashed || activity.isChallenge() || type < Type::TAKEOFF || type >= Type::UNKNOWN) return;
    auto fill = [](int& value, int& of, float stat) {
        // Rounds up, so 0.801 becomes 81, and 100 is the most.
        value = std::min(int(std::ceil(stat * 100)), PERFECT_VALUE);
        of = PERFECT_VALUE;
    };
    const bool toGate = type == Type::FLIGHT_COMPLETE || type == Type::LANDING_COMPLETE;
    fill(FlightPath, FlightPathD, level.marks.FlightPath);
    fill(GForce, GForceD, level.marks.Comfort);
    if (toGate || type == Type::LANDING) fill(Landing, LandingD, level.marks.Landing);
    if (toGate || type == Type::TAKEOFF_COMPLETE) fill(TaxiPath, TaxiPathD, level.marks.TaxiwayPath);
    if (!toGate) return;
    fill(Gate, GateD, level.marks.Gate);
    fill(Engine, EngineD, level.marks.Engines);
}

}  // namespace game
