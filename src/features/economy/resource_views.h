#pragma once
#include "career/player_data.h"

namespace game {

// What a reward or a price looks like, wherever it is shown.
struct ResourceViewData : Reward {
    std::string VisibleRewardAmount, Name, Description;                  // "3x", "2.4 M", "7 d"; what it is
    std::string Icon, Picture;                        // of the icon font; a sprite, larger
    int SortOrder = 0;                                // lists begin with the lowest
    std::string AmountWithIcon() const;               // "2.4 M" and the coin
};

// A kind of reward that a feature brings along: it tells how it looks, and whether the player can still make use of it.
//     ENGINE_AT_START((RewardKind::Of(RewardType::Vault) = {.describe = ..., .isAvailable = ...}, true))
struct RewardKind {
    std::function<void(ResourceViewData&)> describe;  // name, description, picture, order; amount and icon are there
    std::function<bool(const Reward&)> isAvailable;   // none: always
    static RewardKind& Of(RewardType type);
};

struct ResourceViewManager {
    static std::optional<ResourceViewData> GetRewardViewData(const Reward& reward);  // none for what can't be shown
    static const char* Icon(CurrencyType currency);   // of the icon font
    static std::string Price(CurrencyType currency, int amount);         // "640 000" and the coin
};

}  // namespace game
