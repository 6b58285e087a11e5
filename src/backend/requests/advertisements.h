#pragma once
#include "model/reward.h"

// Advertisements: where one may come, and what it pays.
namespace game {

struct AdPlacementData {                              // where one may come
    std::string PlacementID;
    int AdType = 0;                                   // 1 by itself, 2 when the player chooses it
    bool IsEnabled = false;
    int TimeBetweenAds = 0, DailyLimit = 0;           // seconds; a limit of 0: none
    int ButtonLocation = -1;
    game::RewardType RewardType = game::RewardType::None;
    std::optional<float> RewardValue;
    int DailyLimitLeft = 0;                           // these two: for this player
    int64_t NextAdTsSec = 0;
    FIELDS(PlacementID, AdType, IsEnabled, TimeBetweenAds, DailyLimit, ButtonLocation, RewardType, RewardValue, DailyLimitLeft, NextAdTsSec)
};
struct PlacementRequest { std::string PlacementID; FIELDS(PlacementID) };
struct AdRewardData {
    int64_t NextAdTsSec = 0;
    int DailyLimitLeft = 0, ClaimStatus = 0;
    std::vector<Reward> Rewards;
    FIELDS(NextAdTsSec, DailyLimitLeft, ClaimStatus, Rewards)
};
struct TrackBubbleActionRequest { std::string Action; FIELDS(Action) };             // of another game's bubble
struct SeenAds { int Today = 0, Count = 0; int64_t Last = 0; FIELDS(Today, Count, Last) };       // the day as a number

}  // namespace game
