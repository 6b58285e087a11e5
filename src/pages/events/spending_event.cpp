/*
 * Runs the page of an event where spending earns points, and the toast that leads to it.
 * LiveOpsEventSpendingContent gets the event through Init and hands it to the leaderboard and the
 * rewards panel. That panel holds the same shared event and an index into its goals: Refresh picks
 * the index, Turn moves it, and ShowGoal redraws from both. Collecting goes through LiveOps(), and
 * the answer marks the goals in the shared event before they are drawn again.
 */
#include "pages/events/spending_event.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "career/player_wallet.h"
#include "features/economy/resource_popup_manager.h"
#include "features/inbox/in_game_notification_manager.h"
#include "features/lootboxes/lootboxes_manager.h"
#include "layouts/fill.h"
#include "model/localized.h"
#include "pages/menu/top_menu_content.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(LiveOpsEventSpendingTile)
COMPONENT(LiveOpsEventSpendingRewards)
COMPONENT(LiveOpsEventSpendingContent, UIContent)
COMPONENT(SpendingEventsNotificationView, BaseNotificationView)

ENGINE_AT_START(
    Notifications::Join<LiveOpsEventManager>(NotificationType::SpendingEvents, "UI/News/GoalToast", &LiveOpsEventManager::OnNotification))

static std::string Points(int64_t points) { return Format(Master::AppCulture, Localization::Get("liveops_main_points"), points); }

// ---- How to earn points -----------------------------------------------------------------------------------------------------------------

void LiveOpsEventSpendingTile::Setup(const EventSpendingModel& way) {
    // The reward with an amount of 1 is made up only to look up the icon for this type and code.
    m_description->SetText(
        Format(Localization::Get("spending_event_task_description"), "", RewardViewConfig::GetRewardIcon({way.type, 1, way.code})));
    m_gain->SetText("+" + Points(way.value));
    m_score->SetText(Localization::Labelled(Localization::Get("spending_event_points_gained"), "+" + Points(way.CurrentScore)));
}

// ---- What they bring --------------------------------------------------------------------------------------------------------------------

void LiveOpsEventSpendingRewards::OnCreate() {
    m_next->clicked.Add(this, [this] { Turn(1); });
    m_previous->clicked.Add(this, [this] { Turn(-1); });
    m_collectAllButton->clicked.Add(this, &LiveOpsEventSpendingRewards::CollectAll);
}
void LiveOpsEventSpendingRewards::Refresh(const std::shared_ptr<EventModel>& event) {
    m_event = event;
    const auto& goals = event->ThresholdRewards;
    const int64_t score = event->OverallCurrentScore.value_or(0);
    // This index is the fallback; the loop below replaces it when a goal can be collected. The
    // loop has no break, so the last match wins: with goals of 100, 200 and 300, a score of 250
    // and only the first one claimed, it ends at index 1.
    m_currentThresholdIndex = LiveOpsEventThresholdLine::FindCorrectIndexToCenter(goals, score);
    for (int i = 0; i < int(goals.size()); ++i)
        if (score >= goals[size_t(i)].Value && !goals[size_t(i)].Claimed) m_currentThresholdIndex = i;
    m_line->Refresh(goals, score, false);
    Fill(*m_ways, *m_way, event->Spendings);
    ShowGoal();
}
void LiveOpsEventSpendingRewards::Turn(int by) {
    const int count = int(m_event->ThresholdRewards.size());
    // Wraps round at both ends. Adding count keeps the left side from going negative, since %
    // keeps the sign: with 5 goals, one step back from index 0 gives (0 - 1 + 5) % 5 = 4. Without
    // goals the division by zero is skipped.
    if (count) m_currentThresholdIndex = (m_currentThresholdIndex + by + count) % count;
    ShowGoal();
}

void LiveOpsEventSpendingRewards::ShowGoal() {
    const int64_t score = m_event->OverallCurrentScore.value_or(0);
    const auto* goal = m_event->ThresholdRewards.empty() ? nullptr : &m_event->ThresholdRewards[size_t(m_currentThresholdIndex)];
    // Zero or less means reached: a goal of 300 lacks 50 at a score of 250 and nothing at 300.
    // Without a goal this is 0 as well, which is why reached also asks for the goal.
    const int64_t missing = goal ? goal->Value - score : 0;
    const bool reached = goal && missing <= 0, claimed = goal && goal->Claimed;
    m_line->CenterContentToIndex(m_currentThresholdIndex);
    Fill(*m_rewards, *m_reward, goal ? goal->Rewards : std::vector<Reward>());

    m_collectAllButton->node->SetActive(reached && !claimed);
    m_collectedMark->SetActive(reached && claimed);
    m_currentProgressHolder->SetActive(!reached);
    m_currentScore->SetText(Points(score));
    m_nextThresholdScore->SetText(goal ? "/ " + Points(goal->Value) : "");
    // For an empty list all_of is true, so the text below asks for claimed too, which is false
    // when there is no goal.
    const bool hasAll = std::ranges::all_of(m_event->ThresholdRewards, &ThresholdRewardData::Claimed);
    m_scoreToGetNextThreshold->SetText(claimed && hasAll ? Localization::Get("spending_event_all_available_prizes")
            : missing > 0 ? Format(Master::AppCulture, Localization::Get("spending_event_more_score"), missing)
            : reached ? Localization::Get(claimed ? "spending_event_claimed" : "spending_event_collect_your_prize")
                      : "");
}

void LiveOpsEventSpendingRewards::SetInteractable(bool interactable) {
    for (auto& key : {m_next, m_previous, m_collectAllButton}) key->SetInteractable(interactable);
}
void LiveOpsEventSpendingRewards::CollectAll() {
    // The keys stay off until an answer comes, so no second request starts from here and the
    // player cannot turn to another goal meanwhile. Both callbacks have to switch them on again.
    SetInteractable(false);
    LiveOps().ClaimSpendingRewardsForCurrentEvent(
        {this, &LiveOpsEventSpendingRewards::Collected}, {this, [this] { SetInteractable(true); }});
}
void LiveOpsEventSpendingRewards::Collected(const std::vector<Reward>& rewards) {
    SetInteractable(true);
    // Marks the goals at once, without waiting for a refreshed event. The |= keeps what was
    // claimed before, and an absent score compares as lower than every value, so it marks nothing
    // new.
    for (auto& goal : m_event->ThresholdRewards) goal.Claimed |= goal.Value <= m_event->OverallCurrentScore;
    ShowGoal();
    PlayerWallet::Current()->RefreshCurrencies(true);
    // The closing callback captures nothing of this panel. Unopened lootboxes are looked for only
    // after the popup has closed.
    ResourcePopupManager::Instance().ScheduleResourcePopup({.ResourceList = rewards,
        .CloseCallback = {nullptr, [] { LootboxesManager::Instance().CheckUnopenedLootboxes(); }}, .forceShow = true});
}

// ---- The page ---------------------------------------------------------------------------------------------------------------------------

void LiveOpsEventSpendingContent::ContentDidLoad() {
    m_tabRanking->TabSelected.Add(this, [this](int) { m_leaderboard->ShowTop10(); });
    // Compares pointers, not contents: a refresh that brings a different event object is ignored
    // here.
    LiveOps().OnRefreshEvent.Add(this, [this](const std::shared_ptr<EventModel>& event) {
        if (event == m_event) m_rewards->Refresh(event);
    });
    Every(1, 1, &LiveOpsEventSpendingContent::LeaveWhenOver, Clock::Real);
}
void LiveOpsEventSpendingContent::Init(std::shared_ptr<EventModel> event) {
    m_event = std::move(event);
    // Remembers which edition the labels were filled from, so that ContentWillAppear can tell when
    // they are out of date.
    m_edition = Texts::edition;
    m_eventName->SetText(Localization::Get(m_event->Name));
    m_timer->Initialize(m_event->EndTimestamp);
    m_leaderboard->Refresh(m_event);
    m_rewards->Refresh(m_event);
    m_tabManager->SelectTabByIndex(0);
}
void LiveOpsEventSpendingContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    // Init takes the pointer by value, so it gets a copy and moves that back into m_event. Running
    // all of it again also returns the page to its first tab.
    if (m_event && m_edition != Texts::edition) Init(m_event);           // in the settings he has chosen another language
    TopMenuContent::Lead(*this, "liveops_event_details");
}
bool LiveOpsEventSpendingContent::ContentBackNavigation() {
    Hide();
    LiveOps().ShowLobby(LiveOps().PreviousContent());
    return true;
}
void LiveOpsEventSpendingContent::LeaveWhenOver() {
    // Called by a timer from loading on, so it has to bear running before Init and while the page
    // is not on show.
    if (!m_event || currentTargetState() != TargetState::VISIBLE || LiveOps().IsCurrentEventAvailable()) return;
    uiManager()->ShowToastMessage(
        "flag-checkered", Localization::Labelled(Localization::Get("liveops_end_popup_title"), Localization::Get(m_event->Name)));
    ContentBackNavigation();
}

// ---- A goal was reached -----------------------------------------------------------------------------------------------------------------

void SpendingEventsNotificationView::OnCreate() { m_button->clicked.Add(this, &SpendingEventsNotificationView::EnterEvent); }
void SpendingEventsNotificationView::UpdateViewData(const BaseNotificationModel& model) {
    // The cast is unchecked: this view may only be given a SpendingEventsNotificationModel.
    auto& reached = static_cast<const SpendingEventsNotificationModel&>(model);
    m_currentEvent = reached.event;
    // EnterEvent switches the key off, so a view that is filled again needs it back.
    m_button->SetInteractable(true);
    // Index counts from 0, the player from 1: index 2 is shown as 3.
    m_thresholdIndex->SetText(std::to_string(reached.goal.Index + 1));
    m_thresholdValue->SetText(Points(reached.goal.Value) + " <sprite name=trophy>");
    const std::string name = Localization::Get(m_currentEvent->Name);
    const auto& place = m_currentEvent->Position;
    m_eventName->SetText(place ? Format(Localization::Get("spending_event_notification_ranking"), name, *place) : name);
}
void SpendingEventsNotificationView::EnterEvent() {
    m_button->SetInteractable(false);                  // it stays for a moment, over the page
    // The open contents go first; in the other order the event's page would be hidden with them.
    ApplicationContext::current()->ui()->HideAllContents();
    LiveOps().EnterEvent(m_currentEvent);
}

}  // namespace game
