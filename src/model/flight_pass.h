#pragma once
#include "model/reward.h"

// A season of the flight pass, as it travels between server and game.
namespace game {

struct FlightPassLevelData {
    int levelId = 0, requiredXp = 0;                  // experience since the season began
    int number = 0;                                   // as it is shown
    std::vector<Reward> rewards;
    bool isCompleted = false, isPremium = false, isClaimed = false;
    bool isKept = false;                              // reached with the pass: it stays open when that has ended
    FIELDS(levelId, requiredXp, number, rewards, isCompleted, isPremium, isClaimed, isKept)
};
struct FlightPassData {
    int seasonId = 0;
    int64_t from = 0, to = 0;                         // Unix seconds
    int currentXp = 0;
    std::vector<FlightPassLevelData> levels;
    std::vector<Reward> totalRewards;                 // all that the season can bring
    bool isPremium = false;                           // the player has the pass
    bool isFinished = false, isFullyClaimed = false;
    std::string seasonName, premiumProductId;         // a text key; what the shop sells for it
    int premiumValue = 0, seasonNumber = 0;
    FIELDS(seasonId, from, to, currentXp, levels, totalRewards, isPremium, isFinished, isFullyClaimed, seasonName, premiumProductId,
        premiumValue, seasonNumber)
};
struct FlightPassSeasonData {                         // the answer to "FlightPassGetData"
    std::optional<game::FlightPassData> FlightPassData;                  // none: no season runs
    std::optional<std::vector<Reward>> LapsedRewards; // of the last season, which nobody had collected: the player has them now
    FIELDS(FlightPassData, LapsedRewards)
};
struct CollectRewardResponse {                        // the answer to "FlightPassClaimRewards"
    std::vector<Reward> rewardTotals;
    std::vector<int> rewardedLevelIds;
    FIELDS(rewardTotals, rewardedLevelIds)
};

}  // namespace game
