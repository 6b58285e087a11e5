#pragma once
#include "model/reward.h"

namespace game {

// What a reward or a price looks like, wherever it is shown.
struct ResourceViewData : Reward {
    std::string VisibleRewardAmount, Name, Subheading, Description;      // "3x", "2.4 M", "7 d"; what it is, in a few words and in more
    std::string Icon, Picture;                        // of the icon font; a sprite, larger
    std::string Front;                                // a sprite before that one: the airplane on its card
    int SortOrder = 0;                                // lists begin with the lowest
    bool IsRare = false;                              // its card has an amber edge
    std::string AmountWithIcon() const;               // "2.4 M" and the coin
};

// A kind of reward that a feature brings along: it tells how it looks, and whether the player can still make use of it.
//     ENGINE_AT_START((RewardKind::Of(RewardType::Vault) = {.describe = ..., .isAvailable = ...}, true))
struct RewardKind {
    std::function<void(ResourceViewData&)> describe;  // name, description, picture, order; amount and icon are there
    std::function<bool(const Reward&)> isAvailable;   // none: always
    std::function<void()> receive;                    // a list of nothing else is shown so, in place of its cards
    std::function<void(const Reward&, const RectTransform& slot)> showDetails;       // beside that; none: in a popup
    static RewardKind& Of(RewardType type);
};

struct ResourceViewManager {
    static std::optional<ResourceViewData> GetRewardViewData(const Reward& reward);  // none for what can't be shown
    static const char* Icon(CurrencyType currency);   // of the icon font
    static std::string Price(CurrencyType currency, int amount);         // "640 000" and the coin
    static std::string WhatPaysMore(const std::string& key);             // such a text, without hired pilots for who has none yet
};

}  // namespace game
