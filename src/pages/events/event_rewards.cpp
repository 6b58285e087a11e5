#include "pages/events/event_rewards.h"

#include "app/texts/localization.h"
#include "features/charter/charter_fleet_manager.h"
#include "features/economy/flying_money.h"
#include "features/economy/resource_popup_manager.h"
#include "features/lootboxes/lootboxes_manager.h"
#include "pages/events/event_ranking.h"
#include "pages/flight_words.h"
#include "ui/annoying_popups_manager.h"

namespace game {

COMPONENT(LiveOpsEventOverdueClaimer, UIContent)
COMPONENT(LiveOpsEventNewPlaneWindow, UIContent)

// ---- What ended events have left --------------------------------------------------------------------------------------------------------

static std::vector<OverdueEventData>& Waiting() { return LiveOpsEventManager::Instance().CollectedRewards; }

void LiveOpsEventOverdueClaimer::ContentDidLoad() {
    m_claim->Init({this, &LiveOpsEventOverdueClaimer::ClaimOverdueRewards});
    for (auto& event : Waiting()) FlyingMoney::Hold(event.rewardTotals);               // before the purse hears of it
}
void LiveOpsEventOverdueClaimer::ContentWillAppear() {
    UIContent::ContentWillAppear();
    ShowFirst();
}
void LiveOpsEventOverdueClaimer::ShowFirst() {
    if (Waiting().empty()) return;
    const auto& event = Waiting()[0];
    m_placeInfoText->SetText(
        Format(Localization::Get("liveops_end_popup_description"), Localization::Get(event.eventName), event.place));
    const auto& trophy = LeaderboardPlaceConfig::Get().GetViewForPlace(event.place).placeTrophy;
    m_title->SetKey(trophy ? "liveops_rewards_congratulations" : "liveops_end_popup_title");
    m_trophy->node->SetActive(bool(trophy));
    if (trophy) m_trophy->SetSprite(trophy);
    m_place->node->SetActive(!trophy);
    m_place->SetText(std::to_string(event.place));
    auto rewards = event.rewardTotals;
    std::erase_if(rewards, [](auto& reward) { return reward.value <= 0; });
    for (Node* shown : {m_rewardTitle.Get(), m_rewardContainer->node}) shown->SetActive(!rewards.empty());
    if (!rewards.empty()) m_rewardContainer->Show(rewards, 0.4f);
    m_claim->SetLabelString(Localization::Get(rewards.empty() ? "mission_end_continue" : "liveops_end_popup_ok"));
}
void LiveOpsEventOverdueClaimer::ClaimOverdueRewards() {
    if (Waiting().empty()) return;                     // it is on its way out
    FlyingMoney::Launch(*m_rewardContainer->node);
    for (auto& reward : Waiting()[0].rewardTotals) {
        const bool isAirplane = reward.clientRewardType == RewardType::GetAirplaneCharterFleet;
        if (isAirplane && ResourceViewManager::GetRewardViewData(reward)) m_wonAirplanes.push_back(reward);
    }
    Waiting().erase(Waiting().begin());
    if (!Waiting().empty()) return ShowFirst();

    // A new airplane is seen by itself, and then the boxes open.
    const Callback<> openBoxes{nullptr, [] {
        LootboxesManager::Instance().CheckUnopenedLootboxes({nullptr, &AnnoyingPopupsManager::DequeuePopup});
    }};
    OnHideCompletedOneShot.Once(nullptr, [airplanes = m_wonAirplanes, openBoxes] {
        if (airplanes.empty()) return openBoxes();
        ResourcePopupManager::Instance().ScheduleResourcePopup({.ResourceList = airplanes, .CloseCallback = openBoxes});
    });
    HideAndUnload();
}

// ---- An airplane to win -----------------------------------------------------------------------------------------------------------------

void LiveOpsEventNewPlaneWindow::ContentDidLoad() {
    m_enterEvent->Init({this, &LiveOpsEventNewPlaneWindow::EnterEvent});
    for (auto& key : {m_close, m_closeBG}) key->Init({this, &LiveOpsEventNewPlaneWindow::Close});
}
void LiveOpsEventNewPlaneWindow::Init(std::shared_ptr<EventModel> event) {
    m_currentEventModel = std::move(event);
    const auto& rewards = m_currentEventModel->PromotedRewards;
    const auto prize = std::ranges::find(rewards, RewardType::GetAirplaneCharterFleet, &Reward::clientRewardType);
    const auto airplane = prize == rewards.end() ? nullptr : CharterFleetManager::Instance().GetCharterAirplane(prize->itemId, true);
    if (!airplane) {
        const char* why = rewards.empty() ? " Has not Promoted Rewards" : " Has Promoted Rewards but doesn't contain CharterFleet";
        LogInfo("[PopupQueue] " + m_currentEventModel->Name + why);
        return Close();
    }
    LogInfo("[PopupQueue] Can show promoted rewards");
    m_airplaneIcon->SetSprite(Resources::Load<Sprite>(FlightWords::AirplanePicture(airplane->airplaneId)));
    m_airplaneName->SetText(FlightWords::Airplane(airplane->airplaneId));
    m_hint->SetText(Format(Localization::Get("liveops_popup_new_plane_info"), Localization::Get(m_currentEventModel->Name)));

    // What it costs who buys it. Some can only be won.
    const auto* offer = airplane->GetPurchaseOption(PurchaseType::HC);
    m_priceTag->SetActive(offer);
    if (offer) m_price->SetText(std::to_string(offer->price));
}
void LiveOpsEventNewPlaneWindow::EnterEvent() {
    m_enterEvent->SetInteractable(false);
    const Callback<> ended{this, &UIContent::HideAndUnload};
    LiveOpsEventManager::Instance().EnterEvent(m_currentEventModel, ended, ended);
}
void LiveOpsEventNewPlaneWindow::Close() {
    OnHideCompletedOneShot.Once(nullptr, &AnnoyingPopupsManager::DequeuePopup);
    HideAndUnload();
}

}  // namespace game
