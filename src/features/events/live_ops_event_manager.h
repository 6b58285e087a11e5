#pragma once
#include "backend/client/game_initializer.h"
#include "features/events/event_leaderboards.h"
#include "features/events/event_model.h"
#include "features/inbox/notification.h"
#include "foundation/jobs/timer.h"
#include "foundation/manager_base.h"
#include "model/player_records.h"

namespace game {

class RW_FlightActivity;
struct LevelStats;
struct PlayerScore;

// A page that shows one event: "LiveOpsEventContent", "SpendingEvent", "LiveOpsEventNewPlaneWindow". Their classes derive from it.
struct IEventPage {
    virtual ~IEventPage() = default;
    virtual void Init(std::shared_ptr<EventModel> event) = 0;            // before it is shown
};

// A goal of a spending event was reached.
class SpendingEventsNotificationModel : public BaseNotificationModel {
public:
    SpendingEventsNotificationModel(std::shared_ptr<EventModel> of, SpendingThresholdDetails reached)
        : event(std::move(of)), goal(reached) {}
    NotificationType GetNotificationType() const override { return NotificationType::SpendingEvents; }
    const std::shared_ptr<EventModel> event;
    const SpendingThresholdDetails goal;
};

// Live events: what runs, where the player stands in it, and all that he does there. The server decides; this knows what it said last.
//
// What is asked of it shows that it takes a moment. `done` comes once the server agrees. Otherwise the player has been told why, when
// there is something to tell, and `failed` comes: always one of the two.
class LiveOpsEventManager : public NotificationsHolderSingleton<LiveOpsEventManager>, public IInitialDataRequester {
public:
    static constexpr int REQUIRED_LEVEL = 1;
    using EventPtr = std::shared_ptr<EventModel>;
    using TaskPtr = std::shared_ptr<EventTaskModel>;

    Event<> OnRefreshEventsSummaries;                 // there are others, or they have changed
    Event<const EventPtr&> OnRefreshEvent;            // the player has entered it, or it was asked for anew
    Event<const std::string&, const TaskPtr&> OnStartFlightBriefContent; // an airplane, and what is to be flown with it
    Event<> OnNotification;                           // a toast waits

    LiveOpsEventManager();
    static bool IsActive();                           // for this player

    // ---- What there is: the most important first ----------------------------------------------------------------------------------------
    const std::vector<EventPtr>& Events() const { return m_events; }
    // These ask anew, and `ended` comes in any case: all, with those that have ended; only what runs; only some of that.
    void UpdateAllLiveOpsEvents(Callback<> ended = {});
    void UpdateCurrentLiveOpsEvents(Callback<> ended = {}) { GetList({}, ended); }
    void RefreshEventSummaries(const std::vector<int64_t>& ids, Callback<> ended = {}) { GetList(ids, ended); }

    // Null without one.
    EventPtr GetEventModel(int64_t eventId) const;
    EventPtr GetEventWithCode(const std::string& code) const;
    EventPtr GetEventModelByAssignmentId(int64_t assignmentId) const;
    EventPtr GetPromotedEvent() const;                // an airplane can be won in it, and the player has not entered

    // ---- The one that the player is in --------------------------------------------------------------------------------------------------
    EventPtr CurrentEventModel;                       // null: none yet
    TaskPtr CurrentTask;                              // whose briefing was opened last
    bool IsCurrentEventAvailable() const;             // it runs, or has something left to collect

    // And opens its page; without success the lobby.
    void EnterEvent(const EventPtr& event, Callback<> done = {}, Callback<> failed = {});
    void ForceCurrentEventRefresh(Callback<> ended = {});                // what its page shows is asked for anew
    void ShowLastEvent();                             // the current one, or else the first that runs
    void TryToDisplayPromotedEvent();
    void ShowLobby(const std::string& previousContent);                  // the page that its back key leads to
    const std::string& PreviousContent() const { return m_previousContent; }

    // ---- A task, from the choice of an airplane to its points ---------------------------------------------------------------------------
    // Points of a perfect flight with that airplane, as good as it is now.
    static int MostPoints(const EventTaskModel& task, const std::string& airplaneId);
    static int CargoCapacity(const std::string& airplaneId);             // as good as it is now; 0: it carries none
    static int CargoCapacity(const EventTaskModel& task, const std::string& airplaneId); // with the room that he has bought for that flight

    void StartFlightBriefContent(const std::string& airplaneId, const TaskPtr& task);
    void StartTask(Callback<> done, Callback<> failed = {});             // takes its service points

    // Once for each flight; grade 0: it failed. What it has reached is paid already, and waits in ClaimableRewardData to be shown.
    void GetScore(float grade, const RW_FlightActivity& flight, const LevelStats& stats, const PlayerScore& score,
                  Callback<const LiveOpsEventGetScoreResponse&> done, Callback<> failed = {});
    void TryToDisplayedFinishedAllTasksWindow();      // once for each event

    // ---- Airplanes of the current event -------------------------------------------------------------------------------------------------
    // These two spend at once: who calls them has asked.
    void TryRentPlane(const PlaneStateModel& plane, Callback<> done = {}, Callback<> failed = {});
    void BuyPlane(const std::string& airplane);       // it is the player's now, and ready for the event
    static std::vector<std::string> EventCardsInEvent(const EventModel& event);          // airplanes that can be won with cards
    static int RefillPrice(const PlaneStateModel& plane);                // hard currency, until it is full
    void TryRefillPlane(const PlaneStateModel& plane, Callback<> done = {}, Callback<> failed = {});

    using Toolboxes = std::vector<UserConsumableData>;
    void UseToolboxes(const std::string& airplaneId, const Toolboxes& toolboxes, Callback<> done = {}, Callback<> failed = {});

    // For the load of the current task, until it has arrived.
    void BuyInsuranceBoost(Callback<> done = {}, Callback<> failed = {}) { BuyBoost(true, done, failed); }
    void BuyCapacityBoost(Callback<> done = {}, Callback<> failed = {}) { BuyBoost(false, done, failed); }

    // ---- Its ranking. What is known already comes at once, and `ended` in any case ------------------------------------------------------
    using Show = LiveOpsLeaderboards::Show;
    Token GetPreviewLeaderboard(Show show, Callback<> ended = {}) { return GetTop(3, show, ended); }
    Token GetFullLeaderboard(Show show, Callback<> ended = {}) { return GetTop(10, show, ended); }
    Token GetLeaderboardAroundPlayer(Show show, Callback<> ended = {});

    // ---- Spending events: what the player spends anywhere counts ------------------------------------------------------------------------
    // Of all goals reached.
    void ClaimSpendingRewardsForCurrentEvent(Callback<const std::vector<Reward>&> done, Callback<> failed = {});

    // ---- Events that have ended while the player was away -------------------------------------------------------------------------------
    bool HasOverdueRewards() const { return !m_unfinished.empty(); }     // something of them waits
    void ClaimOverdueRewards(Callback<> nothing = {});                   // has it paid, and opens "OverdueClaimer"
    std::vector<OverdueEventData> CollectedRewards;                      // that it shows

    bool TryProcessResponse(const std::string& response) override;

private:
    void Forget();                                    // another player is here
    void Take(const AllEventSummaries& told);
    void GetList(const std::vector<int64_t>& ids, Callback<> ended);
    void Merge(const std::optional<std::vector<EventSummaryData>>& summaries, bool areAll);
    void AskAgainWhenOneEnds();
    void FetchDetails(const EventPtr& event, Callback<> done, Callback<> failed);
    bool CanAct(const Callback<>& failed);
    void Service(const char* function, const Json& request, Callback<> done, Callback<> failed);
    void BuyBoost(bool insurance, Callback<> done, Callback<> failed);
    Token GetTop(int count, Show show, Callback<> ended);

    // Seconds: after the last of some spendings, and after the first.
    static constexpr double SPENDING_FLUSH_DELAY = 3, SPENDING_FLUSH_MAX_DELAY = 10;
    void ScheduleSpendingBufferClear();
    void WaitForSpendings();
    void FlushPendingSpendings();
    void AnnounceGoals(const std::vector<SpendingThresholdDetails>& reached);

    std::string m_player;                             // whose events these are
    std::vector<EventPtr> m_events;
    Timer m_untilNext;                                // ends
    std::vector<OverdueEventData> m_unfinished;
    std::string m_previousContent = "HomeContent";
    LiveOpsLeaderboards m_leaderboards;
    std::optional<double> m_firstSpending;            // real time; none: all is counted
    double m_lastSpending = 0;
    bool m_spendingWaits = false, m_detailsOfSpendingAreOld = true;
};

inline LiveOpsEventManager& LiveOps() { return LiveOpsEventManager::Instance(); }

}  // namespace game
