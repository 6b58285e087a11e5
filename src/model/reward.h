#pragma once
#include "engine/core/type.h"

namespace game {

ENUM(CurrencyType, SC, HC, PP, GQ)                    // soft, hard, pilot points, grind quality
inline constexpr const char* CurrencyCodes[] = {"SF", "PM", "PP", "GQ"};             // as the server calls them

ENUM(RewardType, None = -1, SC, HC, PP, GQ, AP, Time = 100, Bonus, Xp, AirplanePremium, AirplaneSkin, GetAirplane, GetAirplaneCharterFleet,
     LootBox, AirplaneCard, Toolbox, PremiumAccount, Vault, Consumable = 1000)
ENUM(PurchaseType, HC = 2, Reward, AirplaneCard, Ad, SC, Free)           // how something is paid

// Something that a player gets or pays. The value is an amount, a factor (1.25: 25 % more) or a time in seconds, as suits the type.
struct Reward {
    RewardType clientRewardType = RewardType::None;
    float value = 0;
    std::string itemId;
    FIELDS(clientRewardType, value, itemId)
    friend bool operator==(const Reward&, const Reward&) = default;
};

// Adds a reward to a list: what is the same is one entry with the sum.
inline void Merge(std::vector<Reward>& rewards, const Reward& reward) {
    for (auto& known : rewards)
        if (known.clientRewardType == reward.clientRewardType && known.itemId == reward.itemId) return void(known.value += reward.value);
    rewards.push_back(reward);
}

}  // namespace game
