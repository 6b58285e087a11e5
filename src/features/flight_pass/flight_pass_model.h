#pragma once
#include "model/flight_pass.h"

namespace game {

// The season as its pages show it: its levels in order, how far the player is, and what waits for him.
struct FlightPassModel {
    using Level = FlightPassLevelData;

    explicit FlightPassModel(const FlightPassData& season);
    void UpdateFlightPassProgress() { UpdateFlightPassProgress(SeasonExp); }
    void UpdateFlightPassProgress(int seasonXp);      // what was reached once stays so
    std::vector<Reward> ClaimRewards(const std::vector<int>& levelIds);  // they are collected; answers what they bring

    int LastCompletedLevelIndex() const;              // -1: none yet
    const Level* LastCompleted() const;               // null: none yet
    int NextUncompletedIndex() const;                 // the last one stays when all are reached; -1: the season has no levels
    const Level* NextUncompleted() const;
    const Level* FindLevel(int levelId) const;
    std::string Sky() const;                          // the season's picture: "season_first_light" is Pictures/Seasons/FirstLight
    bool IsClaimable(const Level& level) const { return level.isCompleted && !level.isClaimed && IsOpen(level); }
    bool IsOpen(const Level& level) const { return !level.isPremium || IsPremiumPass || level.isKept; }

    int SeasonNumber;
    int64_t SeasonStartTime, SeasonEndTime;           // Unix seconds
    std::string SeasonName, PremiumProductId;         // a text key; what the shop sells for the pass
    int PremiumValue;                                 // how much there is to get
    bool IsPremiumPass;
    std::vector<Level> Levels;
    std::vector<Reward> TotalRewards;                 // all that the season can bring

    int SeasonExp;
    int LevelRequiredExp = 0, LevelCurrentExp = 0;    // of the level that is being filled: from the one before it
    bool IsPremiumLevel = false;                      // that one is for those who have the pass
    int UnclaimedLevelsAmount = 0;
    std::vector<Reward> UnclaimedRewards;             // one for each type, with the sum

private:
    static void UpdateUnclaimedRewards(std::vector<Reward>& rewards, const Level& level);
};

}  // namespace game
