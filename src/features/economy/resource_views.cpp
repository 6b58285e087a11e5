#include "features/economy/resource_views.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "backend/titledata/datasets.h"
#include "career/consumables_manager.h"
#include "career/player_work.h"
#include "features/economy/reward_views.h"
#include "features/skins/skins_manager.h"
#include "world/rw_main.h"

namespace game {

const char* ResourceViewManager::Icon(CurrencyType currency) {
    constexpr const char* icons[] = {"coin", "diamond", "star", "bolt"};
    return icons[int(currency)];
}
std::string ResourceViewManager::Price(CurrencyType currency, int amount) {
    return Format(Master::AppCulture, "{0:N0}", amount) + "\u00a0<sprite name=\"" + Icon(currency) + "\">";
}
std::string ResourceViewManager::WhatPaysMore(const std::string& key) {
    auto player = PlayerWork::Current();
    return Localization::Get(player && player->userWorkers.empty() ? key + "_alone" : key);
}
std::string ResourceViewData::AmountWithIcon() const {
    return VisibleRewardAmount + (Icon.empty() ? "" : " <sprite name=\"" + Icon + "\">");
}

RewardKind& RewardKind::Of(RewardType type) {
    static auto* all = new std::map<RewardType, RewardKind>;
    return (*all)[type];
}

static bool DescribeConsumable(ResourceViewData& view) {
    const auto consumable = ConsumablesManager::GetConsumableById(view.itemId);
    if (!consumable) return false;
    view.Name = consumable->Title();
    view.Description = consumable->Description();
    view.Icon = consumable->Data.icon;
    view.SortOrder = consumable->IsCard() ? 100 : 1005;
    view.IsRare = consumable->Data.isRare;
    if (!consumable->IsCard()) return true;

    const std::string id = consumable->AirplaneId();
    const std::string airplane = RewardViewConfig::AirplaneName(id);
    if (!airplane.empty()) view.Name = Format(Localization::Get(consumable->Data.cardKey), airplane);
    view.Front = !airplane.empty() ? RewardViewConfig::AirplanePicture(id) : "Pictures/Things/AnyAirplane";     // one of his, by lot
    return true;
}

std::optional<ResourceViewData> ResourceViewManager::GetRewardViewData(const Reward& reward) {
    ResourceViewData view{reward, RewardViewConfig::GetAmount(reward)};
    view.Icon = RewardViewConfig::GetRewardIcon(reward.clientRewardType);
    view.Picture = RewardViewConfig::GetPicture(reward);
    auto tables = Datasets::current();
    auto airplane = [&](const std::string& id) {
        if (auto found = tables ? tables->GetAirplane(id) : nullptr) return found->AirplaneName;
        auto type = RW_Main::AircraftStaticData ? RW_Main::AircraftStaticData->GetAircraftDataFromID(id) : nullptr;
        return type ? type->title : id;                // one of the charter fleet
    };
    auto text = [&](const std::string& key) {
        view.Name = Localization::Get(key + "_name");
        view.Description = Localization::Get(key + "_description");
    };
    const std::string item = reward.itemId.substr(0, reward.itemId.find('.'));
    switch (reward.clientRewardType) {
    case RewardType::SC: text("reward_sc"), view.SortOrder = 1002; break;
    case RewardType::HC: text("reward_hc"), view.SortOrder = 102; break;
    case RewardType::PP: text("reward_pp"), view.SortOrder = 10000; break;
    case RewardType::Xp: text("reward_xp"), view.SortOrder = 10000; break;
    case RewardType::AirplanePremium:
        view.Name = airplane(reward.itemId);
        view.Description = Format(ResourceViewManager::WhatPaysMore("reward_airplane_premium_description"), (reward.value - 1) * 100);
        break;
    case RewardType::AirplaneSkin:
        if (item.size() == reward.itemId.size()) return {};              // an airplane, but no paint
        view.Name = SkinsManager::GetSkinName(reward.itemId) + ", " + airplane(item);
        view.Description = Format(Localization::Get("reward_airplane_skin_description"), airplane(item));
        view.SortOrder = 10;
        view.IsRare = true;
        break;
    case RewardType::GetAirplane:
        for (auto& zero : tables ? tables->licenseZeroData : Datasets::Table<LicenseData>())
            if (zero->LicenseID == reward.itemId) view.Name = airplane(zero->AirplaneID);
        view.Description = Localization::Get("reward_airplane_description");
        view.SortOrder = 1;
        view.IsRare = true;
        break;
    case RewardType::PremiumAccount:
        text("premium_account");
        view.Description = ResourceViewManager::WhatPaysMore("premium_account_description");
        break;
    case RewardType::Consumable:
        if (!DescribeConsumable(view)) return {};
        break;
    default:
        if (auto& describe = RewardKind::Of(reward.clientRewardType).describe) describe(view);
        else return {};
    }
    return view;
}

}  // namespace game
