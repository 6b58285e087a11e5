#pragma once
#include "engine/core/type.h"

namespace game {

// What a flight activity asks of the player, and whether it can be flown now.
ENUM(RW_FlightActivityType, TAKEOFF, TAKEOFF_COMPLETE, FLIGHT_COMPLETE, LANDING, LANDING_COMPLETE, UNKNOWN)
ENUM(RW_FlightActivityState, UNUSABLE, LOCKED = 10000, EXPIRED = 20000, OBTAIN_LICENSE = 30000, RECHARGING, NO_ACTIVITY, PLAYABLE = 70000)

}  // namespace game
