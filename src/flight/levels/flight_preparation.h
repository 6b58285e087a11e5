#pragma once
#include "world/flights/rw_flight_activity.h"

namespace game {

// Reads what a flight will show beside the game.
struct FlightPreparation {
    // While the player still looks at his briefing: then it begins soon after he pressed "Start". The last one counts; ends when all of it
    // is there.
    static Task<> Begin(std::shared_ptr<RW_FlightActivity> activity);
    static Task<> Rest();                                                // while he flies: what only comes later, or at the end
};

}  // namespace game
