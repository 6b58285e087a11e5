/*
 * Drives a button that offers a rewarded ad, with a countdown or a notice in its place. The base
 * class asks its subclass on every timer tick and on ad news, and picks one panel from the
 * answers. IsOpen must be asked first: the menu version finds its shop item there, and its other
 * methods use that pointer unchecked. The map version is tied to an ad placement, the menu version
 * to a shop item.
 */
#include "features/ads/rewarded_ad_button_view.h"

#include "app/texts/localization.h"
#include "career/player_profile.h"
#include "engagement/ads/ad_controller.h"
#include "features/economy/resource_views.h"
#include "foundation/app_utils.h"
#include "foundation/feature_manager.h"
#include "foundation/jobs/global_timer.h"

namespace game {

COMPONENT(RewardedAdButtonView)
COMPONENT(MapRewardedAdButtonView, RewardedAdButtonView)
COMPONENT(MenuRewardedAdButtonView, RewardedAdButtonView)

static bool HasLearned() {                            // there are no films in the tutorial
    auto player = PlayerProfile::Current();
    return player && player->IsTutorialCompleted();
}

void RewardedAdButtonView::OnCreate() {
    m_playAdButton->Init({this, [this] { Watch(); }});
    GlobalTimer::Instance().OnTick.Add(this, &RewardedAdButtonView::UpdateContent);
    AdController::Instance().AddNotifier({this, [this](bool) { UpdateContent(); }});
}
void RewardedAdButtonView::UpdateContent() {
    constexpr double loading = 5;                      // seconds in which the next film may still come
    if (!IsOpen()) return ChangePanelState(PanelState::INIT);
    // Whole seconds until the next ad; zero or a time in the past goes on to the question whether
    // one is there.
    const int left = ToInt(NextTime() - GlobalTimer::Instance().CurrentTimeStamp());
    if (left >= 1) {
        m_countDown->SetText(Localization::Get(m_nextIn) + " " + AppUtils::FormatPrettyTimeCeil(left));
        return ChangePanelState(PanelState::TIMER);
    }
    if (IsAvailable()) m_missingSince = 0;
    else if (!m_missingSince) m_missingSince = Time::real;
    // For the first 5 seconds without an ad the panel stays as it was, so a short gap between two
    // ads doesn't flicker. If the ad went missing at second 100, the notice comes after 105; an ad
    // that arrives sets the mark back to 0.
    if (!m_missingSince) ChangePanelState(PanelState::AD_BUTTON);
    else if (Time::real > m_missingSince + loading) ChangePanelState(PanelState::UNAVAILALBE);
}
// INIT matches none of the three, so it hides them all.
void RewardedAdButtonView::ChangePanelState(PanelState target) {
    m_countDown->node->SetActive(target == PanelState::TIMER);
    m_playAdButton->node->SetActive(target == PanelState::AD_BUTTON);
    m_notAvailable->node->SetActive(target == PanelState::UNAVAILALBE);
}
void RewardedAdButtonView::MoveTo(Node& place) {
    // This is reached on each update, so nothing is moved when the panels are already there.
    if (m_playAdButton->node->Parent() == &place) return;
    for (auto& panel : {m_playAdButton->node, m_countDown->node, m_notAvailable->node}) panel->SetParent(&place);
}

// ---- On the map -----------------------------------------------------------------------------------------------------------

bool MapRewardedAdButtonView::IsOpen() {
    auto* placement = AdController::Instance().GetAdPlacementData(AdPlacements::MAP_AD);
    if (!HasLearned() || !placement || !placement->IsEnabled) return false;
    // Reward and position are read anew on each update, so a changed placement shows without
    // reopening the map.
    if (auto view = ResourceViewManager::GetRewardViewData({placement->RewardType, placement->RewardValue.value_or(0), ""}))
        m_reward->SetText("+" + view->AmountWithIcon());
    constexpr int bottomLeft = 6;
    MoveTo(placement->ButtonLocation == bottomLeft ? *m_placementBottom : *node);
    return true;
}
int64_t MapRewardedAdButtonView::NextTime() const { return AdController::Instance().GetNextAdShowTimestamp(AdPlacements::MAP_AD); }
bool MapRewardedAdButtonView::IsAvailable() const { return AdController::Instance().IsAdPlacementAvailable(AdPlacements::MAP_AD); }
void MapRewardedAdButtonView::Watch() {
    AdController::Instance().WatchForReward(AdPlacements::MAP_AD, {this, [this](auto&) { UpdateContent(); }});
}

// ---- On the home page -----------------------------------------------------------------------------------------------------

void MenuRewardedAdButtonView::FindBox() {
    // Cleared first, so a box that has left the shop isn't offered any longer. The pointer leads
    // into the shop's own data and is looked up anew at each IsOpen.
    m_shopItem = nullptr;
    for (auto& category : ShopManager::OrderedShopCategories())
        for (auto& item : category->ShopItems)
            if (item.Content.clientRewardType == RewardType::LootBox && item.Cost.PaymentType == PurchaseType::Ad) {
                m_shopItem = &item;
                m_categoryId = category->CategoryId;
                return;
            }
}
bool MenuRewardedAdButtonView::IsOpen() {
    FindBox();
    std::string why;                                   // there is no such key
    if (!FeatureManager::IsMenuLootBoxEnabled) why = "Feature flag MenuLootBox is OFF — hiding button";
    else if (!HasLearned() || !m_shopItem)
        why = Format("Not initializing — tutorialDone={0}, lootboxItemFound={1}", HasLearned(), bool(m_shopItem));
    // It is asked each second, and says so once.
    if (std::exchange(m_whyClosed, why) != why && !why.empty()) LogInfo("[MenuLootBox] " + why);
    // An empty reason means that m_shopItem is set. A box on cooldown counts as open too, or its
    // countdown could never be shown.
    return why.empty() && (ShopManager::HasCooldown(*m_shopItem) || ShopManager::IsPurchasable(*m_shopItem));
}
// The box is back after some hours, but after the day's last film only at midnight.
int64_t MenuRewardedAdButtonView::NextTime() const {
    // The later of the two counts: a box back at 15:00 still waits until midnight if the next ad
    // comes only then.
    return std::max(m_shopItem->GetCooldownEnd(ShopManager::Bought(*m_shopItem)),
        AdController::Instance().GetNextAdShowTimestamp(m_shopItem->Cost.ProductId));
}
bool MenuRewardedAdButtonView::IsAvailable() const { return AdController::Instance().CanOffer(m_shopItem->Cost.ProductId); }
// Goes through the shop like any purchase; the panel follows with the next update.
void MenuRewardedAdButtonView::Watch() { ShopManager::Instance().BuyItem(*m_shopItem, m_categoryId); }

}  // namespace game
