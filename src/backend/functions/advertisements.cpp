#include "backend/host/function.h"
#include "backend/requests/advertisements.h"

// Advertisements that pay.
namespace game {

// What players do with the bubble of another game: there is nobody here to count it.
SERVE("Analytics.TrackBubbleAction")(HostPlayer&, const TrackBubbleActionRequest&) {};

SERVE("GetAdPlacements")(HostPlayer& player, const NoParameters&) {
    auto placements = player.titles.adPlacements;
    for (auto& placement : placements) if (placement.IsEnabled) placement = player.Placement(placement.PlacementID);
    return placements;
};
SERVE("ClaimAdReward")(HostPlayer& player, const PlacementRequest& in) {
    const auto placement = player.Placement(in.PlacementID);
    if (!placement.RewardValue) player.Refuse(in.PlacementID + " pays nothing by itself");
    AdRewardData answer;
    if (placement.NextAdTsSec <= player.now) {
        player.SeeAd(in.PlacementID);
        answer.Rewards = {{placement.RewardType, *placement.RewardValue, ""}};
        player.Give(answer.Rewards[0]);
    }
    const auto now = player.Placement(in.PlacementID);
    answer.NextAdTsSec = now.NextAdTsSec;
    answer.DailyLimitLeft = now.DailyLimitLeft;
    return answer;
};

}  // namespace game
