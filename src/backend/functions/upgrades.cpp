#include "backend/host/function.h"
#include "model/upgrades.h"

// Airplanes get better for money and cards, and so does the hangar.
namespace game {

static HangarUpgradesDto& Road(HostPlayer& player) {
    auto& road = (*player.Record<OrderedMap<std::string, HangarUpgradesDto>>("Progression"))["1"];
    if (!road.StartedTimestamp) road.StartedTimestamp = player.now;
    return road;
}

SERVE("Airplanes.Upgrades.Upgrade")(HostPlayer& player, const UpgradeRequest& in) {
    if (!player.Owns(in.AirplaneId)) player.Refuse("the airplane " + in.AirplaneId + " is not the player's");
    auto& reached = (*player.Record<OrderedMap<std::string, AirplaneUpgradesReadOnlyDto>>("AirplaneUpgrades"))[in.AirplaneId];
    reached.airplaneId = in.AirplaneId;
    if (reached.upgrades.empty()) reached.upgrades.emplace_back();

    const auto& table = player.titles.Table<std::vector<AirplaneUpgradesDto>>("title/AirplaneUpgrades");
    auto* airplane = FindIn(table, &AirplaneUpgradesDto::airplaneId, in.AirplaneId);
    auto* next = airplane ? FindIn(airplane->upgrades, &AirplaneUpgradeDto::level, reached.Level() + 1) : nullptr;
    if (!next) player.Refuse("it can't get any better");
    for (auto& cost : next->costs) player.Charge(cost);
    reached.upgrades[0].level = next->level;
    Road(player).Points += next->progressionPoints;
    return reached;
};

SERVE("PlayerProgression.ClaimRewards")(HostPlayer& player, const ClaimProgressionRequest&) {
    HangarUpgradesDto& road = Road(player);
    ClaimRewardsDto claimed;
    for (auto& level : player.titles.Table<std::vector<PlayerProgressionLevelDto>>("title/PlayerProgression")) {
        if (level.Threshold > road.Points || std::ranges::find(road.ClaimedLevels, level.Level) != road.ClaimedLevels.end()) continue;
        road.ClaimedLevels.push_back(level.Level);
        claimed.RewardedLevelIds.push_back(level.Level);
        for (auto& reward : level.Rewards) Merge(claimed.RewardTotals, player.ForAnAirplane(reward));
    }
    for (auto& reward : claimed.RewardTotals) player.Give(reward);
    return claimed;
};

}  // namespace game
