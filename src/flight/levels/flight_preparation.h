#pragma once
#include "world/flights/rw_flight_activity.h"

namespace game {

// Reads what a flight will show beside the game, while the player still looks at his briefing: then it begins soon after he pressed "Start".
struct FlightPreparation {
    static Task<> Begin(std::shared_ptr<RW_FlightActivity> activity);    // the last one counts; ends when all of it is there
};

}  // namespace game
