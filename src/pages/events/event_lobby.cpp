/*
 * Lists the live events as tiles, keeps their status current by the second, and tells the home
 * page about new ones. The page draws what the manager already holds and then asks for fresh data;
 * the manager's refresh event brings it back to Refresh, which fills the tiles again. Ids of
 * events seen here are stored in the preferences, and New compares against them. The static
 * functions choose among running events without needing the page itself.
 */
#include "pages/events/event_lobby.h"

#include "app/texts/localization.h"
#include "features/events/live_ops_event_manager.h"
#include "layouts/fill.h"
#include "model/server_time.h"
#include "pages/hub/home_content.h"
#include "pages/hub/home_news.h"
#include "pages/menu/top_menu_content.h"
#include "ui/ui_manager.h"
#include "world/flights/player_career.h"

namespace game {

COMPONENT(LiveOpsEventTileStatusView)
COMPONENT(LiveOpsEventTile)
COMPONENT(LiveOpsEventLobby, UIContent)

// ---- An event ---------------------------------------------------------------------------------------------------------------------------

LiveOpsEventTile::State LiveOpsEventTile::StateOf(const EventModel& event, int64_t now) {
    // Being over is asked first: the time left is then no longer positive and would pass for
    // ending soon.
    if (event.IsOver(now)) return State::JustEnded;
    return event.EndTimestamp - now < ENDS_SOON_TIME ? State::EndsSoon : State::Available;
}
std::string LiveOpsEventTile::Picture(const EventModel& event) { return "Pictures/Events/" + event.Picture; }

void LiveOpsEventTile::Setup(const std::shared_ptr<EventModel>& event) {
    // A tile that gets another event forgets its status, so the new one is drawn afresh and isn't
    // taken for an event that has just ended. With the same event the status stays.
    if (m_event != event) m_currentStatus.reset();
    m_event = event;
    m_picture->SetSprite(Resources::Load<Sprite>(Picture(*event)));
    m_timer->Initialize(event->EndTimestamp);
    m_eventName->SetText(Localization::Get(event->Name));
    m_about->SetText(Localization::Get(event->Name + "_about"));

    const bool hasStarted = event->OverallCurrentScore.value_or(0) > 0;
    m_standing->SetActive(hasStarted);
    m_notStarted->SetActive(!hasStarted);
    m_currentPlace->SetText(Format("{0}/{1}", event->Position.value_or(0), event->BucketSize));
    m_currentThreshold->SetText(Format("{0}/{1}", event->AchievedThresholds.value_or(0), event->AllThresholds));
    m_about->node->SetActive(!hasStarted);             // who is under way knows
    m_progress->node->SetActive(hasStarted);
    // Two of five thresholds give 0.4; an event without thresholds gives 0 instead of dividing by
    // zero.
    m_progress->SetValue(event->AllThresholds ? float(event->AchievedThresholds.value_or(0)) / float(event->AllThresholds) : 0);

    const auto& rewards = event->PromotedRewards;
    m_mainReward->node->SetActive(!rewards.empty());
    if (!rewards.empty()) m_mainReward->Setup(rewards[0]);
    m_rewards->SetActive(rewards.size() > 1);
    // The first reward is on the main card already; with an empty list nothing is skipped.
    Fill<Reward>(*m_rewards, *m_smallRewardTemplate, {rewards.begin() + !rewards.empty(), rewards.end()});
    m_conditionViewer->Refresh(event);
    RefreshViewStatus();
}

bool LiveOpsEventTile::RefreshViewStatus() {
    const State state = StateOf(*m_event, ServerNow());
    // The old status is swapped out for the new one, and equal ones leave the look untouched.
    const auto before = std::exchange(m_currentStatus, state);
    if (before == state) return false;
    m_statusView->InitView(state);
    state == State::EndsSoon ? m_timeLeft->SetColor(Color("amber")) : m_timeLeft->ResetColor();
    // True just once, when a status already known turns into JustEnded. A tile set up for an event
    // that is over has no earlier status and gives false; otherwise each new tile of that kind
    // would cause another request.
    return before && state == State::JustEnded;
}

// ---- The page ---------------------------------------------------------------------------------------------------------------------------

constexpr const char* SEEN = "events_seen";            // ids of the events that ran when he looked last

LiveOpsEventLobby::Events LiveOpsEventLobby::Running() {
    Events events = LiveOps().Events();
    // Works on a copy, so ended events stay in the manager's own list and the lobby can still show
    // them.
    std::erase_if(events, [](auto& event) { return event->IsOver(ServerNow()); });
    return events;
}
// As he is now, and with an airplane that he has.
static bool CanFly(const std::shared_ptr<EventModel>& event) {
    return !event->MissingLevel(PlayerCareer::Current()->Level()) && std::ranges::all_of(event->EntryConditions, &EntryCondition::IsMet)
        && std::ranges::any_of(event->Planes, [](auto& plane) { return plane->IsUsable(); });
}
std::shared_ptr<EventModel> LiveOpsEventLobby::Next() {
    const Events events = Running();

    // One that he has begun, or else one that he has an airplane for.
    auto next = std::ranges::find_if(events, &EventModel::IsUnderWay);
    if (next == events.end()) next = std::ranges::find_if(events, CanFly);
    if (next != events.end()) return *next;
    // If he can fly none of them, the first running one is better than nothing; null means that
    // none runs.
    return events.empty() ? nullptr : events[0];
}
LiveOpsEventLobby::Events LiveOpsEventLobby::New() {
    std::vector<int64_t> seen;
    // With nothing stored the list is empty, and each running event that he hasn't entered counts
    // as new.
    FromJson(Preferences::GetString(SEEN, "[]"), seen);
    Events events = Running();
    std::erase_if(events, [&](auto& event) { return event->HasEntered() || std::ranges::find(seen, event->Id) != seen.end(); });
    return events;
}
int LiveOpsEventLobby::RewardsThatWait() {
    int64_t count = 0;
    // Ended events are left out here; their rewards are asked for by AskAnew.
    for (auto& event : Running()) count += event->UnclaimedThresholds;
    return int(count);
}
static void HasSeenAll() {
    std::vector<int64_t> seen;
    for (auto& event : LiveOps().Events()) seen.push_back(event->Id);
    // Replaces the stored list instead of adding to it, so ids of events no longer listed drop out
    // and it doesn't grow.
    Preferences::SetString(SEEN, ToJson(seen));
}

// The home page tells of each new one that he can join, until he has been here.
ENGINE_AT_START((HomeNews::Gathering.Add(nullptr, [](std::vector<HomeNews>& all) {
    if (!LiveOpsEventManager::IsActive()) return;
    for (auto& event : LiveOpsEventLobby::New()) {
        // Only events of this type are held back when he can't fly them; others are announced
        // regardless.
        if (event->Type == EventType::Flight_Activities && !CanFly(event)) continue;
        all.push_back({"trophy", Localization::Labelled(Localization::Get("liveops_new_event_label"), Localization::Get(event->Name)),
                       [](HomeContent& home) { LiveOps().ShowLobby(home.contentName()); }, true});
    }
}), true))

void LiveOpsEventLobby::ContentDidLoad() {
    LiveOps().OnRefreshEventsSummaries.Add(this, &LiveOpsEventLobby::Refresh);
    Every(1, 1, &LiveOpsEventLobby::EachSecond, Clock::Real);
    Refresh();
    for (auto* page : {"UI/LiveOpsEventContent", "UI/SpendingEvent"}) PrepareTemplate(page);               // while he chooses
}
void LiveOpsEventLobby::ContentWillAppear() {
    UIContent::ContentWillAppear();
    TopMenuContent::Lead(*this, "liveops_hub_title");
    // Draws what is known at once, so the page needn't wait for the answer to the request below.
    Refresh();
    AskAnew();
}
bool LiveOpsEventLobby::ContentBackNavigation() {
    Hide();
    if (auto previous = uiManager()->GetOrLoadContentForCurrentPageFromTemplate(LiveOps().PreviousContent())) previous->Show();
    // The press counts as handled even if there is no previous page to show.
    return true;
}

void LiveOpsEventLobby::AskAnew() {
    LiveOps().UpdateAllLiveOpsEvents({this, [this] {
        // He may have left before the answer arrives, so overdue rewards are claimed only while
        // the page is showing.
        if (currentTargetState() == TargetState::VISIBLE && LiveOps().HasOverdueRewards()) LiveOps().ClaimOverdueRewards();
    }});
}
void LiveOpsEventLobby::Refresh() {
    const auto& events = LiveOps().Events();
    // Refresh also runs while the page is hidden, on loading and on the manager's event. Marking
    // events as seen then would take them from the home page before he had looked.
    if (currentTargetState() == TargetState::VISIBLE) HasSeenAll();
    m_noEventsInformation->SetActive(events.empty());
    Fill(*m_container, *m_eventTileTemplate, events);
}
void LiveOpsEventLobby::EachSecond() {
    if (currentTargetState() != TargetState::VISIBLE) return;
    bool hasEnded = false;
    // The |= calls RefreshViewStatus on every tile; a short-circuiting || would skip the rest
    // after the first that ended. Several ending in the same second lead to one request.
    for (auto& tile : m_container->GetAllBelow<LiveOpsEventTile>()) hasEnded |= tile->RefreshViewStatus();
    if (hasEnded) AskAnew();                           // what it has brought may wait already
}

}  // namespace game
