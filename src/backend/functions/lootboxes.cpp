#include "backend/host/function.h"
#include "backend/requests/lootboxes.h"

// Boxes that the player has received, and opens when he likes.
namespace game {

static const std::vector<LootboxPreviewData>& Boxes(const HostPlayer& player) {
    return player.titles.Table<std::vector<LootboxPreviewData>>("LootBoxes");
}
static const LootboxPreviewData& Box(const HostPlayer& player, const std::string& id) {
    auto* box = FindIn(Boxes(player), &LootboxPreviewData::id, id);
    if (!box) player.Refuse("there is no box " + id);
    return *box;
}

// One that doesn't exist could never be opened, and the game would try again and again.
GIVE(RewardType::LootBox)(HostPlayer& player, const Reward& reward) {
    const std::string& id = Box(player, reward.itemId).id;
    for (int i = 0; i < RoundToInt(reward.value); ++i) player.LootBoxes->push_back({id, player.now, {}});
};

SERVE("LootBoxes.GetAllDetails")(HostPlayer& player, const AllLootboxesRequest&) { return Boxes(player); };
SERVE("LootBoxes.GetDetails")(HostPlayer& player, const LootboxesRequest& in) {
    std::vector<LootboxPreviewData> boxes;
    for (auto& id : in.LootBoxIds) boxes.push_back(Box(player, id));
    return boxes;
};

// One of them, the more often the heavier it is.
template<class T> static const T* Draw(Random& random, const std::vector<T>& all) {
    int sum = 0;
    for (auto& one : all) sum += std::max(0, one.weight);
    int place = sum > 0 ? random.Range(0, sum) : 0;
    for (auto& one : all) if ((place -= std::max(0, one.weight)) < 0) return &one;
    return nullptr;
}

SERVE("LootBoxes.ClaimRewards")(HostPlayer& player, const LootboxesRequest& in) {
    constexpr int remembered = 30 * 86400;            // seconds: when it was opened
    LootboxRewardsData answer;
    for (auto& id : in.LootBoxIds) {
        const LootboxPreviewData& box = Box(player, id);
        auto closed = std::ranges::find_if(*player.LootBoxes, [&](auto& mine) { return mine.id == id && IsClosed(mine); });
        if (closed == player.LootBoxes->end()) player.Refuse("there is no closed " + id);
        closed->claimedTimestamp = player.now;

        // The player's next box has the same in it however often he tries.
        const std::string seed = player.id + " box " + std::to_string(++(*player.Statistics)["LootBoxes"]);
        Random random(TextHash(seed.data(), seed.size()));
        auto take = [&](const LootboxGroupPreviewData& group) {
            auto* item = Draw(random, group.items);
            if (item) Merge(answer.rewardTotals, player.ForAnAirplane({group.clientRewardType, float(item->value), item->itemId}));
        };
        for (auto& group : box.groups) if (group.IsGuaranteed()) take(group);
        if (auto* group = Draw(random, box.groups)) take(*group);
    }
    for (auto& reward : answer.rewardTotals) player.Give(reward);
    std::erase_if(*player.LootBoxes, [&](auto& box) { return !IsClosed(box) && *box.claimedTimestamp < player.now - remembered; });
    return answer;
};

}  // namespace game
