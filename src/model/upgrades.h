#pragma once
#include "model/reward.h"

// Airplanes get better level by level, and each level leads on along the road of the hangar.
namespace game {

struct AirplaneUpgradeDto {
    int type = 1, level = 0;                          // from 1
    float scoreMultiplier = 1, scoreAddend = 0;       // of live events
    int progressionPoints = 0;                        // along the hangar road
    std::vector<Reward> costs;                        // money, and cards of this airplane
    int cargoCapacity = 0;                            // of airplanes that carry cargo
    FIELDS(type, level, scoreMultiplier, scoreAddend, progressionPoints, costs, cargoCapacity)
};
struct AirplaneUpgradesDto {                          // title data "AirplaneUpgrades"
    std::string airplaneId;
    std::vector<AirplaneUpgradeDto> upgrades;
    FIELDS(airplaneId, upgrades)
};

struct AirplaneUpgradeReadOnlyDto { int type = 1, level = 0; FIELDS(type, level) };
struct AirplaneUpgradesReadOnlyDto {                  // read-only "AirplaneUpgrades", by airplane: the level that is reached
    std::string airplaneId;
    std::vector<AirplaneUpgradeReadOnlyDto> upgrades;
    int Level() const { for (auto& reached : upgrades) if (reached.type == 1) return reached.level; return 0; }
    FIELDS(airplaneId, upgrades)
};
struct UpgradeRequest { std::string AirplaneId; int UpgradeType = 1; FIELDS(AirplaneId, UpgradeType) };

struct PlayerProgressionLevelDto {                    // title data "PlayerProgression"
    int ProgressionType = 1, Level = 0;               // from 1
    int Threshold = 0;                                // points since the beginning
    std::vector<Reward> Rewards;
    FIELDS(ProgressionType, Level, Threshold, Rewards)
};
struct HangarUpgradesDto {                            // read-only "Progression", under "1"
    int Points = 0;
    int64_t StartedTimestamp = 0;
    std::vector<int> ClaimedLevels;
    FIELDS(Points, StartedTimestamp, ClaimedLevels)
};
struct ClaimProgressionRequest { int ProgressionType = 1; FIELDS(ProgressionType) };
struct ClaimRewardsDto {
    int ProgressionType = 1;
    std::vector<int> RewardedLevelIds;
    std::vector<Reward> RewardTotals;
    FIELDS(ProgressionType, RewardedLevelIds, RewardTotals)
};

}  // namespace game
