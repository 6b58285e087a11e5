#include "features/economy/reward_views.h"

#include "app/texts/feature_texts.h"
#include "career/consumables_manager.h"
#include "career/player_statistics.h"
#include "features/charter/charter_fleet_manager.h"
#include "features/economy/hard_currency_shop_manager.h"
#include "features/economy/resource_views.h"
#include "features/skins/airplane_portrait.h"
#include "features/skins/skins_manager.h"
#include "foundation/app_utils.h"
#include "ui/screen/rect_transform_extensions.h"
#include "ui/tooltips/tooltip_manager.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(RewardItemView)
COMPONENT(RewardInfoButton)
COMPONENT(RewardRow)
COMPONENT(GenericPriceView)
COMPONENT(PremiumAirplaneBadgeView)
DATA_ASSET(RewardViewConfig)

using enum RewardType;

std::string RewardViewConfig::GetRewardIcon(RewardType type) {
    static const auto config = Resources::Load<RewardViewConfig>("Styles/Rewards");
    return config->m_rewardIcons[type];
}
std::string RewardViewConfig::GetRewardIcon(const Reward& reward) {
    if (reward.clientRewardType == Consumable)
        if (auto model = ConsumablesManager::GetConsumableById(reward.itemId)) return model->Data.icon;
    return GetRewardIcon(reward.clientRewardType);
}
std::string RewardViewConfig::AirplanePicture(const std::string& airplaneID) {
    auto type = RW_Main::AircraftStaticData ? RW_Main::AircraftStaticData->GetAircraftDataFromID(airplaneID) : nullptr;
    return "Pictures/Airplanes/" + (type ? type->ID : "A320");
}
std::string RewardViewConfig::AirplaneName(const std::string& airplaneID) {
    auto tables = Datasets::current();
    if (auto own = tables ? tables->GetAirplane(airplaneID) : nullptr) return own->AirplaneName;
    auto charter = CharterFleetManager::Instance().GetCharterAirplane(airplaneID);
    return charter ? charter->airplaneName : "";
}
// The longer it lasts, the richer.
static std::string Crown(float seconds) {
    const float days = seconds / 86400;
    return std::string("Pictures/Things/Crown") + (days >= 30 ? "4" : days >= 7 ? "3" : days >= 3 ? "2" : "1");
}
std::string RewardViewConfig::GetPicture(const Reward& reward) {
    const std::string& item = reward.itemId;
    switch (reward.clientRewardType) {
    case SC: return "Pictures/Things/Coins2";
    case HC: return HardCurrencyShopManager::Instance().PictureOf(ToInt(reward.value));
    case PP: return "Pictures/Things/Points";
    case PremiumAccount: return Crown(reward.value);
    case AirplanePremium: return AirplanePicture(item);
    case Vault: return "Pictures/Things/Vault";
    case Consumable: { auto model = ConsumablesManager::GetConsumableById(item); return model ? model->Data.picture : ""; }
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
    case Bonus: case AirplanePremium: return Format(Culture::Device(), "+{0:P0}", reward.value - 1);
    case LootBox: case AirplaneCard: case Toolbox: case Vault: case Consumable: return Format("{0}x", std::max(ToInt(reward.value), 1));
    default: return LocalizationManager::GetRewardLabel(reward.clientRewardType);
    }
}

void RewardItemView::Initialize(const Reward& reward, Callback<const Reward&> onClick) {
    m_reward = reward;
    const auto view = ResourceViewManager::GetRewardViewData(reward);
    const bool hasPicture = ComplexIconView::Initialize(*m_picture, view ? *view : ResourceViewData());
    m_caption->SetIcon(hasPicture ? "" : view ? view->Icon : RewardViewConfig::GetRewardIcon(reward.clientRewardType));
    m_caption->SetText(RewardViewConfig::GetAmount(reward));
    m_name->SetText(view ? view->Name : "");
    if (auto card = node->Get<Box>()) {
        if (m_look.empty()) m_look = card->Look();
        card->SetLook(view && view->IsRare ? "panel.rare" : m_look);
    }
    m_button->SetInteractable(bool(onClick));
    m_button->clicked.RemoveAll();
    if (onClick) m_button->clicked.Add(this, [onClick, reward] { onClick(reward); });
    if (reward.clientRewardType == AirplaneSkin) ShowPaint();
}
Task<> RewardItemView::ShowPaint() {
    const Ref<RewardItemView> self = this;
    const std::string skinId = m_reward.itemId;
    m_picture->SetAlpha(0);
    auto portrait = co_await AirplanePortrait::Take(skinId);
    const auto skin = portrait ? nullptr : co_await SkinsManager::Instance().FetchSkin(skinId);
    if (!self || m_reward.itemId != skinId) co_return;
    if (portrait) m_picture->SetSprite(Sprite::Make(portrait));
    else if (skin) m_picture->SetSprite(skin->SkinIcon());               // else it stays a drawing, without the paint
    Tweens::Fade(m_picture, 1, 0.24f);
}

void RewardItemView::CountUp(float seconds) {
    const Reward reward = m_reward;
    if (reward.clientRewardType > Xp || reward.value < 2) return;
    Tweens::Value(this, 1, reward.value, seconds, [this, reward](float value) {
        m_caption->SetText(RewardViewConfig::GetAmount({reward.clientRewardType, std::round(value), reward.itemId}));
    });
}

bool ComplexIconView::Initialize(Image& where, const ResourceViewData& view) {
    auto sprite = view.Picture.empty() ? nullptr : Resources::Load<Sprite>(view.Picture);
    where.SetSprite(sprite);
    where.node->SetActive(bool(sprite));
    auto front = where.node->Find("Front");
    if (view.Front.empty()) {
        if (front) front->SetActive(false);
        return bool(sprite);
    }
    if (!front) front = &Instantiate(*FindTemplate("UIViews/IconFront"), where.node);
    front->name = "Front";
    front->SetActive(true);
    front->Get<Image>()->SetSprite(Resources::Load<Sprite>(view.Front));
    return bool(sprite);
}

void RewardInfoButton::SetView(const Reward& reward) {
    const auto view = ResourceViewManager::GetRewardViewData(reward);
    m_reward = reward;
    m_info = view ? view->Description : "";
}
void RewardInfoButton::OnPointerClick(PointerEvent&) {
    if (auto& showDetails = RewardKind::Of(m_reward.clientRewardType).showDetails) return showDetails(m_reward, *node->Rectangle());
    if (!m_info.empty()) TooltipManager::Instance().ShowTooltip(m_info, GetWorldRect(*node->Rectangle()));
}

// ---- A row of cards ---------------------------------------------------------------------------------------------------------------------

void RewardRow::Show(const std::vector<Reward>& rewards, float after) {
    std::vector<ResourceViewData> views;
    for (auto& reward : rewards) if (auto view = ResourceViewManager::GetRewardViewData(reward)) views.push_back(std::move(*view));
    std::ranges::stable_sort(views, {}, &ResourceViewData::SortOrder);
    m_cards->node->Clear();
    constexpr size_t wide = 5, close = 9;              // so many stand side by side as wide as they like, and so many closer together
    const float narrowest = views.size() > close ? 212 : 176;
    for (auto& view : views) {
        auto& card = Instantiate<RewardItemView>(*m_card, m_cards->node);
        card.Initialize(view);
        if (views.size() > wide) card.node->GetOrAdd<LayoutElement>().Set(0, {narrowest, -1, -1});
        card.node->GetOrAdd<RewardInfoButton>().SetView(view);
        card.node->GetOrAdd<CanvasGroup>().SetAlpha(0);
    }
    node->Get<ScrollRect>()->SetNormalizedPosition({0, 1});              // the last ones may have been swiped
    StopRoutines();
    StartRoutine(PopUp(after));
}
Routine RewardRow::PopUp(float after) {
    constexpr float between = 0.12f, counting = 0.6f;                    // seconds
    co_await RealSeconds(after);
    for (Ref<Node> card : std::vector(m_cards->node->Children().begin(), m_cards->node->Children().end())) {
        if (!card) co_return;
        card->SetLocalScale({0.4f, 0.4f, 1});
        Tweens::Scale(card, Vec3(1), 0.4f).SetEase(Ease::OutBack);
        Tweens::Fade(card->Get<CanvasGroup>(), 1, 0.16f);
        card->Get<RewardItemView>()->CountUp(counting);
        co_await RealSeconds(between);
    }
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
    const std::string bonus = BonusOf(m_airplaneId);
    node->Get<Caption>()->SetText(bonus);
    node->SetActive(!bonus.empty());
}
std::string PremiumAirplaneBadgeView::BonusOf(const std::string& airplaneId) {
    auto player = PlayerStatistics::Current();
    auto statistic = player ? player->GetAircraftStatisticFromID(airplaneId) : nullptr;
    return statistic && statistic->IsPremium ? Format(Culture::Device(), "+{0:P0}", statistic->PremiumMultiplier - 1) : "";
}

}  // namespace game
