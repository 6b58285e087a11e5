#include "features/economy/resource_views.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "foundation/app_utils.h"

namespace game {

const char* ResourceViewManager::Icon(CurrencyType currency) {
    constexpr const char* icons[] = {"coin", "diamond", "star", "bolt"};
    return icons[int(currency)];
}
std::string ResourceViewManager::Price(CurrencyType currency, int amount) {
    return Format(Master::AppCulture, "{0:N0}", amount) + " <sprite name=\"" + Icon(currency) + "\">";
}
std::string ResourceViewData::AmountWithIcon() const { return VisibleRewardAmount + (Icon.empty() ? "" : " <sprite name=\"" + Icon + "\">"); }

// Of each kind of ticket. Those for some minutes or one airplane have them behind a dot: "reduce_license_time.600".
static void ShowConsumable(ResourceViewData& view) {
    struct Look { const char *code, *icon, *picture; };
    static constexpr Look looks[] = {
        {"skip_simple_activity", "ticket", "TicketFlight"}, {"skip_full_activity", "ticket", "TicketLongFlight"}, {"skip_taxi", "ticket", "TicketTaxi"},
        {"reduce_license_time", "timer-sand", "TicketTime"}, {"buy_airplane", "airplane", "TicketAirplane"}, {"skill_token", "star", "TicketSkill"},
        {"rewind_time", "replay", "TicketRewind"}};
    const std::string code = view.itemId.substr(0, view.itemId.find('.'));
    for (auto& look : looks) if (code == look.code) view.Icon = look.icon, view.Picture = std::string("Pictures/Things/") + look.picture;
    view.Name = Localization::Get(code + "_name");
    view.Description = Localization::Get(code + "_description");
    view.SortOrder = 1005;
}

std::optional<ResourceViewData> ResourceViewManager::GetRewardViewData(const Reward& reward) {
    ResourceViewData view{reward};
    const int amount = RoundToInt(reward.value);
    view.VisibleRewardAmount = std::to_string(amount) + "x";
    auto things = [](const char* name) { return std::string("Pictures/Things/") + name; };
    auto tables = Datasets::current();
    auto airplaneName = [&](const std::string& id) {
        auto airplane = tables ? tables->GetAirplane(id) : nullptr;
        return airplane ? airplane->AirplaneName : id;
    };
    switch (reward.clientRewardType) {
    case RewardType::SC: case RewardType::HC: case RewardType::PP: {
        static constexpr struct { const char *key, *picture; int order; } kinds[] = {{"sc", "Coins", 1002}, {"hc", "Diamonds", 102}, {"pp", "", 10000}};
        auto& kind = kinds[int(reward.clientRewardType)];
        view.VisibleRewardAmount = AppUtils::FormatPrettyCurrencies(amount);
        view.Icon = Icon(CurrencyType(int(reward.clientRewardType)));
        view.Name = Localization::Get(std::string("reward_") + kind.key + "_name");
        view.Description = Localization::Get(std::string("reward_") + kind.key + "_description");
        if (*kind.picture) view.Picture = things(kind.picture) + "2";
        view.SortOrder = kind.order;
        return view;
    }
    case RewardType::AirplanePremium:
        view.VisibleRewardAmount = Format("+{0:0}%", (reward.value - 1) * 100);
        view.Name = airplaneName(reward.itemId);
        view.Description = Format(Localization::Get("reward_airplane_premium_description"), (reward.value - 1) * 100);
        view.Icon = "crown";
        view.Picture = things("Crown");
        return view;
    case RewardType::GetAirplane: {
        std::shared_ptr<LicenseData> zero;
        for (auto& each : tables ? tables->licenseZeroData : Datasets::Table<LicenseData>()) if (each->LicenseID == reward.itemId) zero = each;
        if (!zero) return {};
        view.VisibleRewardAmount.clear();
        view.Name = airplaneName(zero->AirplaneID);
        view.Description = Localization::Get("reward_airplane_description");
        view.Icon = "airplane";
        view.SortOrder = 1;
        return view;
    }
    case RewardType::PremiumAccount:
        view.VisibleRewardAmount = AppUtils::FormatPrettyTimeSingle(amount);
        view.Name = Localization::Get("premium_account_name");
        view.Description = Localization::Get("premium_account_description");
        view.Icon = "crown";
        view.Picture = things("Crown");
        return view;
    case RewardType::LootBox: {
        const std::string metal = reward.itemId.find("gold") != std::string::npos ? "gold" : reward.itemId.substr(0, reward.itemId.find('_'));
        view.Name = Localization::Get("lootbox_" + metal + "_name");
        view.Description = Localization::Get("lootbox_" + metal + "_description");
        view.Icon = "gift";
        view.Picture = things(metal == "gold" ? "GoldBox" : metal == "silver" ? "SilverBox" : "BronzeBox");
        view.SortOrder = 100;
        return view;
    }
    case RewardType::Consumable: ShowConsumable(view); return view;
    default: return {};
    }
}

}  // namespace game
