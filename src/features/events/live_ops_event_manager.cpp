#include "features/events/live_ops_event_manager.h"

#include "backend/client/server_api.h"
#include "backend/client/server_playfab.h"
#include "backend/client/server_wait.h"
#include "backend/client/utils_api.h"
#include "backend/requests/events.h"
#include "career/player_data.h"
#include "career/popup_helper.h"
#include "features/economy/currency_manager.h"
#include "features/economy/flying_money.h"
#include "flight/scoring/level_stats.h"
#include "flight/scoring/score_config.h"
#include "foundation/feature_manager.h"
#include "foundation/jobs/common_jobs.h"
#include "ui/annoying_popups_manager.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/flights/rw_flight_activity.h"

namespace game {

ENGINE_AT_START(InitialData::Join("Events.GetPlayerEvents", [] { return &LiveOpsEventManager::Instance(); }))

using Manager = LiveOpsEventManager;
static int64_t Now() { return IServer::current ? IServer::current->ServerTimeStamp() : int64_t(DateTime::UtcNow().Unix()); }
static Ref<UIManager> UI() { return ApplicationContext::current() ? ApplicationContext::current()->ui() : nullptr; }
static void Tell(const char* text) { if (UI()) UI()->ShowOverlayMessageKey({.message = text, .layout = OverlayMessage::Layout::ERROR}); }

// The screen is busy meanwhile. Who is refused has seen what isn't so any more: most often the event has just ended.
template<class T, class Request>
static void Ask(const Manager::EventPtr& event, const char* function, const Request& request, std::function<void(const T&)> then, Callback<> failed,
                std::vector<std::string> records = {}) {
    auto server = ServerPlayFab::current();
    if (!server) return failed();
    const ServerWait wait(failed);
    const Callback<const BaseResponse<T>&> answered{&Manager::Instance(), [then = std::move(then)](const BaseResponse<T>& answer) { then(answer.Result); }};
    const Callback<const BackendError&> refused{&Manager::Instance(), [event, failed](const BackendError&) {
        Tell(event && event->IsOver(Now()) ? "liveops_end_popup_title" : "popup_apierror_title");
        if (event) Manager::Instance().UpdateAllLiveOpsEvents();
        failed();
    }};
    ServerRequestReadOnlyData<T>(*server).Request(function, Json(request), std::move(records), wait.Then(answered), wait.Then(refused));
}

LiveOpsEventManager::LiveOpsEventManager() { ServerPlayFab::SpendingReported.Add(this, &Manager::ScheduleSpendingBufferClear); }
bool LiveOpsEventManager::IsActive() {
    auto player = PlayerData::Current();
    return FeatureManager::IsLiveOpsEventEnabled && player && player->IsTutorialCompleted() && player->Level() >= REQUIRED_LEVEL;
}

// ---- What there is -------------------------------------------------------------------------------------------------------------------------

bool LiveOpsEventManager::TryProcessResponse(const std::string& response) {
    AllEventSummaries all;
    if (!FromJson(response, all)) return false;
    if (std::exchange(m_player, PlayerData::AccountId()) != m_player) m_events.clear(), CurrentEventModel = nullptr, CurrentTask = nullptr;
    if (!IsActive()) return true;
    Take(all);
    if (!PlayerData::Current()->Record<std::vector<Json>>("SpendingBuffer").empty()) ScheduleSpendingBufferClear();
    return true;
}

void LiveOpsEventManager::UpdateAllLiveOpsEvents(Callback<> ended) {
    auto server = ServerPlayFab::current();
    if (!IsActive() || !server) return ended();
    FlushPendingSpendings();
    ServerRequestReadOnlyData<AllEventSummaries>(*server).Request("Events.GetPlayerEvents", Json(EventsRequest()), PlayerData::RefreshablePlayerDataKeys,
        {this, [this](const BaseResponse<AllEventSummaries>& answer) { Take(answer.Result); }}, {this, [](const BackendError& error) { LogWarning("no events: " + error.Report()); }}, ended);
}
void LiveOpsEventManager::Take(const AllEventSummaries& told) {
    m_unfinished = told.Unfinished;
    if (HasOverdueRewards()) AnnoyingPopupsManager::Instance().TakeAnotherTurn(AnnoyingPopupsManager::Turn::EventSummary);
    if (!told.Current) return LogWarning("the server told of no events: those that were known stay");
    std::vector<EventPtr> events;
    for (auto& summary : *told.Current) {
        auto known = GetEventModel(summary.Id);
        events.push_back(known ? known : std::make_shared<EventModel>());
        events.back()->UpdateSummary(summary);
    }
    std::ranges::stable_sort(events, [](auto& one, auto& other) { return EventModel::IsBefore(*one, *other); });
    m_events = std::move(events);
    OnRefreshEventsSummaries();
}

template<class Is> static Manager::EventPtr First(const std::vector<Manager::EventPtr>& events, Is is) {
    auto found = std::ranges::find_if(events, [&](auto& event) { return is(*event); });
    return found == events.end() ? nullptr : *found;
}
auto LiveOpsEventManager::GetEventModel(int64_t eventId) const -> EventPtr { return First(m_events, [=](auto& event) { return event.Id == eventId; }); }
auto LiveOpsEventManager::GetEventWithCode(const std::string& code) const -> EventPtr { return First(m_events, [&](auto& event) { return event.Code == code; }); }
auto LiveOpsEventManager::GetEventModelByAssignmentId(int64_t assignmentId) const -> EventPtr {
    return First(m_events, [=](auto& event) { return event.EventAssignmentId == assignmentId; });
}
auto LiveOpsEventManager::GetPromotedEvent() const -> EventPtr {
    return First(m_events, [](auto& event) {
        const bool brings = std::ranges::any_of(event.PromotedRewards, [](auto& reward) { return reward.clientRewardType == RewardType::GetAirplaneCharterFleet; });
        return event.ShowPopup && brings && !event.HasEntered() && !event.IsOver(Now());
    });
}

// ---- Its pages -------------------------------------------------------------------------------------------------------------------------------

static void ShowPage(const char* name, const Manager::EventPtr& event = {}) {
    auto page = UI() ? UI()->GetOrLoadContentForCurrentPageFromTemplate(name) : nullptr;
    auto* shown = dynamic_cast<IEventPage*>(page.Get());
    if (!page || (event && !shown)) return;
    if (event) shown->Init(event);
    page->Show();
}

void LiveOpsEventManager::ShowLobby(const std::string& previousContent) {
    m_previousContent = previousContent;
    ShowPage("EventLobby");
}
void LiveOpsEventManager::TryToDisplayPromotedEvent() { if (auto event = GetPromotedEvent()) ShowPage("LiveOpsEventNewPlaneWindow", event); }
void LiveOpsEventManager::ShowLastEvent() {
    // Also the one that has ended while he flew in it: its page tells him, and what it brought waits behind it.
    auto event = CurrentEventModel ? CurrentEventModel : First(m_events, [](auto& one) { return !one.IsOver(Now()); });
    if (event) EnterEvent(event);
}

bool LiveOpsEventManager::IsCurrentEventAvailable() const {
    return CurrentEventModel && (!CurrentEventModel->IsOver(Now()) || CurrentEventModel->ClaimableRewardData);
}
void LiveOpsEventManager::EnterEvent(const EventPtr& event, Callback<> done, Callback<> failed) {
    if (!event) return failed();
    const auto open = [=, this] {
        CurrentEventModel = event;
        OnRefreshEvent(event);
        ShowPage(event->Type == EventType::Spendings ? "SpendingEvent" : "LiveOpsEventContent", event);
        done();
    };
    if (event->Type == EventType::Spendings) FlushPendingSpendings();
    const bool isNews = event->Type == EventType::Spendings && m_detailsOfSpendingAreOld;
    if (!isNews && !event->ShouldEventBeRefreshed(Now())) return open();
    FetchDetails(event, {this, open}, {this, [=, this] { failed(), ShowLobby(m_previousContent); }});
}
void LiveOpsEventManager::ForceCurrentEventRefresh(Callback<> ended) {
    if (!CurrentEventModel) return ended();
    FetchDetails(CurrentEventModel, {this, [=, this] { OnRefreshEvent(CurrentEventModel), ended(); }}, ended);
}
void LiveOpsEventManager::FetchDetails(const EventPtr& event, Callback<> done, Callback<> failed) {
    Ask<EventDetailsData>(event, "Events.Assignment.Enter", EventRequest{event->Id}, [=, this](auto& details) {
        event->UpdateDetails(details, Now());
        if (event->Type == EventType::Spendings) m_detailsOfSpendingAreOld = false;
        done();
    }, failed);
}

// ---- A task ------------------------------------------------------------------------------------------------------------------------------------

// Something to do in the current event. When that is over the player hears it.
bool LiveOpsEventManager::CanAct(const Callback<>& failed) {
    if (IsCurrentEventAvailable() && CurrentEventModel->HasEntered()) return true;
    Tell("liveops_end_popup_title");
    failed();
    return false;
}

void LiveOpsEventManager::StartFlightBriefContent(const std::string& airplaneId, const TaskPtr& task) {
    if (!CurrentEventModel) return;
    CurrentTask = task;
    CurrentEventModel->CurrentAirplaneId = airplaneId;
    OnStartFlightBriefContent(airplaneId, task);
}
void LiveOpsEventManager::StartTask(Callback<> done, Callback<> failed) {
    if (!CanAct(failed)) return;
    if (!CurrentTask) return failed();
    const auto event = CurrentEventModel;
    const EventTaskRequest task{*event->EventAssignmentId, CurrentTask->Id, event->CurrentAirplaneId};
    Ask<LiveOpsEventsServicePointsStateResponse>(event, "Events.Assignment.StartTask", task, [=](auto& state) {
        if (auto plane = event->FindPlane(state.AirplaneId)) plane->CurrentServicePoints = state.CurrentEventPoints;
        done();
    }, failed);
}
void LiveOpsEventManager::GetScore(float grade, const RW_FlightActivity& flight, const LevelStats& stats, const PlayerScore& score,
                                   Callback<const LiveOpsEventGetScoreResponse&> done, Callback<> failed) {
    const auto event = CurrentEventModel;
    if (!event || !event->HasEntered() || !CurrentTask) return failed();
    event->ForceRefreshNextTime();
    m_leaderboards.ForceRefreshNextTime(*event->EventAssignmentId);
    const EventScoreRequest flown{*event->EventAssignmentId, event->CurrentAirplaneId, CurrentTask->Id, grade, {float(flight.FlightDuration()), Json(stats), Json(score)}};
    auto records = PlayerData::RefreshablePlayerDataKeys;
    records.push_back("Boosters");                    // the flight has used them up
    Ask<LiveOpsEventGetScoreResponse>(event, "Events.Assignment.GetScore", flown, [=](auto& answer) {
        event->ClaimableRewardData.reset();
        FlyingMoney::Hold(answer.RewardTotals);       // until the event's page shows them
        if (!answer.RewardTotals.empty()) event->ClaimableRewardData = {answer.ThresholdRewardIds, answer.RewardTotals};
        event->OverallCurrentScore = answer.CurrentScore;
        done(answer);
        CareerEvents::ProgressMade();
    }, failed, std::move(records));
}
void LiveOpsEventManager::TryToDisplayedFinishedAllTasksWindow() {
    auto player = PlayerData::Current();
    const auto& event = CurrentEventModel;
    if (!event || !player || player->TrackedItems.contains(event->Code) || !event->AreAllTasksFinished()) return;
    if (std::ranges::none_of(event->Tasks, [](auto& task) { return bool(task->Cargo); })) return;
    PlayerTracker::Instance().TrackItemOccurrence(event->Code, event->EndTimestamp);
    PopupHelper::ShowAllEventTasksFinishedPopup();
}

// ---- Airplanes ---------------------------------------------------------------------------------------------------------------------------------

void LiveOpsEventManager::TryRentPlane(const PlaneStateModel& plane, Callback<> done, Callback<> failed) {
    if (!CanAct(failed)) return;
    const auto event = CurrentEventModel;
    const EventAirplaneRequest request{.EventAssignmentId = *event->EventAssignmentId, .AirplaneId = plane.Code};
    SpendMoneyContent::CheckStatus(std::max(plane.RentCost, 0), {this, [=] {
        Ask<PlaneStateData>(event, "Events.Assignment.RentAirplane", request, [=](auto& state) { event->UpdatePlaneState(state), done(); }, failed);
    }}, failed);
}
int LiveOpsEventManager::RefillPrice(const PlaneStateModel& plane) {
    auto tables = Datasets::current();
    return tables && tables->configData.Events ? int(std::ceil(tables->configData.Events->EnergyCostHC * float(std::max(plane.MissingPoints(), 0)))) : 0;
}
void LiveOpsEventManager::TryRefillPlane(const PlaneStateModel& plane, Callback<> done, Callback<> failed) {
    if (!CanAct(failed)) return;
    SpendMoneyContent::CheckStatus(RefillPrice(plane), {this, [=, this, airplane = plane.Code, missing = plane.MissingPoints()] {
        Service("Events.Assignment.RefillAirplane", airplane, missing, {}, done, failed);
    }}, failed);
}
void LiveOpsEventManager::UseToolboxes(const std::string& airplaneId, const std::vector<UserConsumableData>& toolboxes, Callback<> done, Callback<> failed) {
    if (CanAct(failed)) Service("Events.Assignment.UseToolboxes", airplaneId, 0, toolboxes, done, failed);
}
void LiveOpsEventManager::Service(const char* function, const std::string& airplaneId, int64_t amount, const std::vector<UserConsumableData>& toolboxes,
                                  Callback<> done, Callback<> failed) {
    const auto event = CurrentEventModel;
    Ask<LiveOpsEventsServicePointsStateResponse>(event, function, EventAirplaneRequest{*event->EventAssignmentId, airplaneId, amount, toolboxes}, [=](auto& state) {
        if (auto plane = event->FindPlane(state.AirplaneId)) plane->CurrentServicePoints = state.CurrentEventPoints;
        done();
    }, failed, {"EventCards"});
}
void LiveOpsEventManager::BuyBoost(bool insurance, Callback<> done, Callback<> failed) {
    if (!CanAct(failed)) return;
    if (!CurrentTask || !CurrentTask->Cargo) return failed();
    const auto event = CurrentEventModel;
    const EventBoostersRequest request{*event->EventAssignmentId, CurrentTask->Id, insurance, !insurance};
    SpendMoneyContent::CheckStatus(insurance ? CurrentTask->Cargo->InsuranceHC : CurrentTask->Cargo->CapacityBoostHC, {this, [=] {
        Ask<std::vector<BoosterData>>(event, "Events.Assignment.BuyBoosters", request, [=](auto&) { done(); }, failed, {"Boosters"});
    }}, failed);
}

// ---- Rankings ------------------------------------------------------------------------------------------------------------------------------------

Token LiveOpsEventManager::GetTop(int count, Show show) {
    return IsCurrentEventAvailable() && CurrentEventModel->HasEntered() ? m_leaderboards.GetTop(*CurrentEventModel->EventAssignmentId, count, show) : Token();
}
Token LiveOpsEventManager::GetLeaderboardAroundPlayer(Show show) {
    return IsCurrentEventAvailable() && CurrentEventModel->HasEntered() ? m_leaderboards.GetAroundPlayer(*CurrentEventModel->EventAssignmentId, show) : Token();
}

// ---- Spending events -------------------------------------------------------------------------------------------------------------------------------

// The server counts what was spent once the player has stopped for a moment, so that a shopping tour is one call.
void LiveOpsEventManager::ScheduleSpendingBufferClear() {
    m_lastSpending = Time::real;
    if (!m_firstSpending) m_firstSpending = Time::real;
    if (!m_spendingWaits) WaitForSpendings();
}
void LiveOpsEventManager::WaitForSpendings() {
    m_spendingWaits = false;
    if (!m_firstSpending) return;
    const double wait = std::min(m_lastSpending + SPENDING_FLUSH_DELAY, *m_firstSpending + SPENDING_FLUSH_MAX_DELAY) - Time::real;
    if (wait <= 0) return FlushPendingSpendings();
    m_spendingWaits = true;
    DeferredExecutionJob::Start(float(wait), {this, &Manager::WaitForSpendings});
}
void LiveOpsEventManager::FlushPendingSpendings() {
    auto server = ServerPlayFab::current();
    if (!m_firstSpending || !server) return;
    m_firstSpending.reset();
    m_detailsOfSpendingAreOld = true;
    ServerRequestReadOnlyData<LiveOpsEventProcessSpendingResponse>(*server).Request("Events.ProcessSpendings", Json(EventSpendingsRequest()),
        PlayerData::RefreshablePlayerDataKeys, {this, [this](const BaseResponse<LiveOpsEventProcessSpendingResponse>& answer) {
            m_detailsOfSpendingAreOld = true;
            AnnounceGoals(answer.Result.ThresholdRewards);
        }}, {this, [](const BackendError& error) { LogWarning("what was spent is not counted yet: " + error.Report()); }});
}
void LiveOpsEventManager::AnnounceGoals(const std::vector<SpendingThresholdDetails>& reached) {
    OrderedMap<int64_t, SpendingThresholdDetails> highest;               // one toast for each event
    for (auto& goal : reached) if (auto [known, isNew] = highest.emplace(goal.EventId, goal); !isNew && known->second.Value < goal.Value) known->second = goal;
    for (auto& [id, goal] : highest) if (auto event = GetEventModel(id)) NotificationQueue.push_back(std::make_shared<SpendingEventsNotificationModel>(event, goal));
    OnNotification();
}
void LiveOpsEventManager::ClaimSpendingRewardsForCurrentEvent(Callback<const std::vector<Reward>&> done, Callback<> failed) {
    if (!CanAct(failed)) return;
    const auto event = CurrentEventModel;
    Ask<LiveOpsEventProcessSpendingResponse>(event, "Events.ProcessSpendings", EventSpendingsRequest{event->Code, true}, [=, this](auto& answer) {
        m_detailsOfSpendingAreOld = true;
        for (auto& goal : event->ThresholdRewards) goal.Claimed |= goal.Id && std::ranges::find(answer.ThresholdRewardIds, *goal.Id) != answer.ThresholdRewardIds.end();
        done(answer.RewardTotals);
    }, failed, PlayerData::RefreshablePlayerDataKeys);
}

// ---- Events that have ended --------------------------------------------------------------------------------------------------------------------------

void LiveOpsEventManager::ClaimOverdueRewards(Callback<> nothing) {
    Ask<std::vector<OverdueEventData>>(nullptr, "Events.ClaimOverdueRewards", NoParameters(), [=, this](auto& paid) {
        m_unfinished.clear();
        CollectedRewards.insert(CollectedRewards.end(), paid.begin(), paid.end());
        if (CollectedRewards.empty()) return nothing();
        ShowPage("OverdueClaimer");
    }, {this, [=, this] {
        m_unfinished.clear();                          // until the server tells of them anew, or the greeting would ask without end
        nothing();
    }}, PlayerData::RefreshablePlayerDataKeys);
}

}  // namespace game
