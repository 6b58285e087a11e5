#pragma once
#include "model/player_records.h"
#include "model/reward.h"

// Boxes: what may be in them, and what was.
namespace game {

struct LootBoxGroupItemPreviewData {
    int value = 0;
    std::string itemId;
    int weight = 0;                                   // among those of its group: one of them comes
    std::optional<int> distribution;
    FIELDS(value, itemId, weight, distribution)
};
struct LootboxGroupPreviewData {
    static constexpr int Guaranteed = -1;
    std::string name;
    int weight = 0;                                   // among the groups of the box: one of them comes, and all guaranteed ones
    RewardType clientRewardType = RewardType::None;
    std::vector<LootBoxGroupItemPreviewData> items;
    std::optional<int> distribution;
    bool IsGuaranteed() const { return weight == Guaranteed; }
    FIELDS(name, weight, clientRewardType, items, distribution)
};
struct LootboxPreviewData {                           // a kind of box
    std::string id;
    int chestSize = 0;
    std::string icon;                                 // how it looks
    std::vector<LootboxGroupPreviewData> groups;
    FIELDS(id, chestSize, icon, groups)
};

inline bool IsClosed(const LootboxStateData& box) { return box.claimedTimestamp.value_or(0) <= 0; }

struct LootboxesRequest { std::vector<std::string> LootBoxIds; FIELDS(LootBoxIds) };
struct AllLootboxesRequest { bool SplitWildcards = false; FIELDS(SplitWildcards) };
struct LootboxRewardsData { std::vector<Reward> rewardTotals; FIELDS(rewardTotals) };

}  // namespace game
