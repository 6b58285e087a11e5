#include "flight/challenges/challenge_configs.h"

#include "flight/challenges/level_challenge_base.h"

namespace game {

using Type = RW_ChallengeType;
using Flown = RW_FlightActivityType;
static constexpr struct { Type type; const char* levelClass; ChallengeConfig config; } challenges[] = {
    {Type::HIT_POINT, "Level_ChallengeHitPoint", {Flown::LANDING, -0.8f}},
    {Type::SHORT_LANDING, "Level_ChallengeShortLanding", {Flown::LANDING, -0.8f}},
    {Type::FAST_LAND, "Level_ChallengeFastLanding", {Flown::LANDING, -0.8f}},
    {Type::SOFT_LAND, "Level_ChallengeSoftLanding", {Flown::LANDING, -0.8f}},
    {Type::STOP_HERE, "Level_ChallengeStopHere", {Flown::LANDING, -0.8f}},
    {Type::PLANING, "Level_ChallengePlaning", {Flown::LANDING, -25}},
    {Type::HIGH_SPEED, "Level_ChallengeHighSpeed", {Flown::LANDING, -19}},
    {Type::FAST_TAKEOFF, "Level_ChallengeFastTakeoff", {Flown::TAKEOFF, 0}},
    {Type::HIGH_POINT, "Level_ChallengeHighPoint", {Flown::LANDING, -25}},
    {Type::CARGO, "Level_ChallengeCargo", {Flown::LANDING, -25}},
};

ChallengeConfig ChallengeConfigs::GetChallengeConfig(Type type) {
    for (auto& challenge : challenges) if (challenge.type == type) return challenge.config;
    LogError("ChallengeConfigs: " + Name(type) + " ChallengeType not mapped");
    return challenges[0].config;
}
std::string ChallengeExt::GetSystemType(Type type) {
    if (type == Type::INVALID) return "Level_ChallengeBase";
    for (auto& challenge : challenges) if (challenge.type == type) return challenge.levelClass;
    LogError("ChallengeType " + Name(type) + " not mapped");
    return challenges[0].levelClass;
}
Type ChallengeExt::GetChallengeType(const Level& level) {
    const std::string name = NameOf(typeid(level));
    for (auto& challenge : challenges) if (challenge.levelClass == name) return challenge.type;
    LogError(dynamic_cast<const Level_ChallengeBase*>(&level) ? "System.Type " + name + " not mapped"
                                                              : "ChallengeType " + name + " is not level challenge!");
    return Type::HIT_POINT;
}

ENGINE_AT_START((ChallengeKind::find = [](Type type) {
    const ChallengeConfig config = ChallengeConfigs::GetChallengeConfig(type);
    return ChallengeKind{config.activityType, config.minuteOffset, ChallengeExt::GetSystemType(type)};
}, true))

}  // namespace game
