#pragma once
#include "world/flights/rw_flight_activity.h"

namespace game {

class Level;

// What kind of flight a challenge is, and when it begins.
struct ChallengeConfig {
    RW_FlightActivityType activityType;
    float minuteOffset;                                                  // minutes after the flight's arrival; below 0 before it
};
struct ChallengeConfigs {
    static ChallengeConfig GetChallengeConfig(RW_ChallengeType type);    // an unknown one is logged, and is HIT_POINT's
};

// Each challenge has a level of its own.
struct ChallengeExt {
    static std::string GetSystemType(RW_ChallengeType type);             // its class: "Level_ChallengeHitPoint"
    static RW_ChallengeType GetChallengeType(const Level& level);
};

}  // namespace game
