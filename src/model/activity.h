#pragma once
#include "engine/core/type.h"

namespace game {

// What a flight activity asks of the player, and whether it can be flown now.
ENUM(RW_FlightActivityType, TAKEOFF, TAKEOFF_COMPLETE, FLIGHT_COMPLETE, LANDING, LANDING_COMPLETE, UNKNOWN)
ENUM(RW_FlightActivityState, UNUSABLE, LOCKED = 10000, EXPIRED = 20000, OBTAIN_LICENSE = 30000, RECHARGING, NO_ACTIVITY, PLAYABLE = 70000)

// The small competitions of a challenge flight.
ENUM(RW_ChallengeType, INVALID, HIT_POINT, SHORT_LANDING, FAST_LAND, SOFT_LAND, FAST_TAKEOFF, HIGH_POINT, HIGH_SPEED, PLANING, STOP_HERE,
    CARGO)

// What a flight for another airline pays.
ENUM(GrindRewardType, SOFT, FP, FlightPassXP)

}  // namespace game
