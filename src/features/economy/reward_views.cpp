#include "features/economy/reward_views.h"

#include "app/texts/feature_texts.h"
#include "career/consumables_manager.h"
#include "career/player_data.h"
#include "features/economy/resource_views.h"
#include "foundation/app_utils.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(RewardItemView)
COMPONENT(GenericPriceView)
COMPONENT(PremiumAirplaneBadgeView)

using enum RewardType;

std::string RewardViewConfig::GetRewardIcon(RewardType type) {
    static const std::map<RewardType, const char*> icons{
        {SC, "SC"}, {HC, "HC"}, {PP, "PP"}, {GQ, "GQ"}, {Xp, "XP"}, {Toolbox, "TOOLBOX"}, {Time, "timer"}, {Bonus, "star-circle"}, {AirplanePremium, "crown"},
        {AirplaneSkin, "format-paint"}, {GetAirplane, "airplane"}, {GetAirplaneCharterFleet, "airplane"}, {LootBox, "gift"}, {AirplaneCard, "cards"},
        {PremiumAccount, "crown"}, {Vault, "safe"}, {Consumable, "ticket"}};
    auto icon = icons.find(type);
    return icon == icons.end() ? "" : icon->second;
}
std::string RewardViewConfig::GetRewardIcon(const Reward& reward) {
    static constexpr std::pair<const char*, const char*> things[] = {
        {"skill_token", "PERKTOKEN"}, {"upgrade.bronze", "CARDBRONZE"}, {"upgrade.silver", "CARDSILVER"}, {"upgrade.gold", "CARDGOLD"}, {"rewind_time", "REWIND"},
        {"reduce_license_time", "TYELLOW"}, {"skip_simple_activity", "TGREEN"}, {"skip_full_activity", "TPURPLE"}, {"skip_taxi", "TBLUE"}, {"buy_airplane", "TRED"}};
    if (reward.clientRewardType == Consumable) for (auto& [thing, icon] : things) if (reward.itemId.starts_with(thing)) return icon;
    return GetRewardIcon(reward.clientRewardType);
}
std::string RewardViewConfig::AirplanePicture(const std::string& airplaneID) {
    auto type = RW_Main::AircraftStaticData ? RW_Main::AircraftStaticData->GetAircraftDataFromID(airplaneID) : nullptr;
    const std::string family = type ? type->cockpitID : "";
    return "Pictures/Airplanes/" + std::string(family == "Turboprop" ? "Turboprop" : family == "Regional" ? "RegionalJet"
                                               : type && type->iconIndex >= 2 ? "WideBody" : "NarrowBody");
}
std::string RewardViewConfig::GetPicture(const Reward& reward) {
    const std::string& item = reward.itemId;
    switch (reward.clientRewardType) {
    case SC: return "Pictures/Things/Coins2";
    case HC: return "Pictures/Things/Diamonds2";
    case PP: return "Pictures/Things/Points";
    case PremiumAccount: return "Pictures/Things/Crown";
    case AirplanePremium: return AirplanePicture(item);
    case Vault: return "Pictures/Things/Vault";
    case LootBox: return std::string("Pictures/Things/") + (item.find("gold") != item.npos ? "GoldBox" : item.find("silver") != item.npos ? "SilverBox" : "BronzeBox");
    case Consumable: return ConsumablesManager::GetPicture(item);
    case AirplaneSkin: return AirplanePicture(item.substr(0, item.find('.')));
    case GetAirplane:                                 // the item is the licence that brings it
        if (auto tables = Datasets::current())
            for (auto& license : tables->licenseZeroData) if (license->LicenseID == item) return AirplanePicture(license->AirplaneID);
        return {};
    default: return {};
    }
}
std::string RewardViewConfig::GetAmount(const Reward& reward) {
    switch (reward.clientRewardType) {
    case SC: case HC: case PP: case GQ: case AP: case Xp: return AppUtils::FormatPrettyCurrencies(reward.value);
    case Time: case PremiumAccount: return AppUtils::FormatPrettyTimeSingle(ToInt(reward.value));
    case Bonus: case AirplanePremium: return Format("+{0:0.#}%", (reward.value - 1) * 100);
    case LootBox: case AirplaneCard: case Toolbox: case Vault: case Consumable: return Format("{0}x", std::max(ToInt(reward.value), 1));
    default: return LocalizationManager::GetRewardLabel(reward.clientRewardType);
    }
}

void RewardItemView::Initialize(const Reward& reward, Callback<const Reward&> onClick) {
    const std::string picture = RewardViewConfig::GetPicture(reward);
    auto sprite = picture.empty() ? nullptr : Resources::Load<Sprite>(picture);
    m_picture->node->SetActive(bool(sprite));
    m_picture->SetSprite(sprite);
    m_caption->SetIcon(sprite ? "" : RewardViewConfig::GetRewardIcon(reward.clientRewardType));
    m_caption->SetText(RewardViewConfig::GetAmount(reward));
    auto view = ResourceViewManager::GetRewardViewData(reward);
    m_name->SetText(view ? view->Name : "");
    m_button->SetInteractable(bool(onClick));
    m_button->clicked.RemoveAll();
    if (onClick) m_button->clicked.Add(this, [onClick, reward] { onClick(reward); });
}

void GenericPriceView::Initialize(const Reward& cost) {
    const auto type = cost.clientRewardType;
    if (type != SC && type != HC && type != PP && type != Xp) return;
    auto caption = node->Get<Caption>();
    caption->SetIcon(RewardViewConfig::GetRewardIcon(type));
    caption->SetText("-" + AppUtils::FormatPrettyCurrencies(cost.value));
}

void PremiumAirplaneBadgeView::Initialize(std::string airplaneId) {
    m_airplaneId = std::move(airplaneId);
    RefreshBadge();
}
void PremiumAirplaneBadgeView::RefreshBadge() {
    auto player = PlayerData::Current();
    auto statistic = player ? player->GetAircraftStatisticFromID(m_airplaneId) : nullptr;
    if (statistic) node->Get<Caption>()->SetText(Format("+{0:0.#}%", (statistic->PremiumMultiplier - 1) * 100));
    node->SetActive(statistic && statistic->IsPremium);
}

}  // namespace game
