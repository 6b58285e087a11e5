#pragma once
#include "backend/host/event_calendar.h"
#include "backend/host/event_rivals.h"
#include "backend/host/player.h"

namespace game {

// What the host remembers of a player in one event.
struct EventRecord {
    int64_t Id = 0;                                   // the event's, and of the player's part in it
    int64_t Entered = 0;                              // Unix seconds
    std::optional<bool> Opened;                       // false: he spends and has never looked at it
    int FlightCosts = 0;                              // pilot points, of a contract's flight then: his rivals have careers like his
    std::vector<EventTaskScoreData> Tasks;            // the best of each
    std::vector<EventSpendingScoreData> Spendings;
    std::vector<PlaneStateData> Planes;
    std::vector<int64_t> Paid;                        // goals
    int64_t OpenTask = 0;                             // that is being flown, and with what; 0: none
    std::string OpenAirplane;
    int64_t OpenCost = 0;                             // service points that it took
    float OpenAccount = 1;                            // what his premium account has promised to make of each point
    int64_t LastTask = 0;                             // that was flown last, and what was answered: it may be asked for twice
    LiveOpsEventGetScoreResponse LastScore;
    FIELDS(Id, Entered, Opened, FlightCosts, Tasks, Spendings, Planes, Paid, OpenTask, OpenAirplane, OpenCost, OpenAccount, LastTask,
        LastScore)
};

// A player in a live event: what he has reached there, what he may do, and what his game hears of it.
class PlayerEvent {
public:
    PlayerEvent(HostPlayer& player, EventRow event) : m_player(player), m_event(std::move(event)) {}
    static PlayerEvent Of(HostPlayer& player, int64_t assignment);                   // refuses when he has no part in it

    // Of all his events.
    static std::vector<EventRecord>& Records(HostPlayer& player);
    static OrderedMap<std::string, EventCardsData>& Cards(HostPlayer& player);       // by "e:" and the event's code

    const EventRow& Event() const { return m_event; }
    void MustRun() const;                             // refuses when it is over
    bool MayEnter() const;                            // he meets its conditions, and has the level that it asks for
    EventRecord* Find() const;                        // null: he has not entered
    EventRecord& Enter();                             // refuses when he may not

    // ---- Points, and what they bring ----------------------------------------------------------------------------------------------------
    static int64_t ScoreOf(const EventRecord& record);
    int Place() const;                                // from 1
    using Goals = std::vector<const ThresholdRewardData*>;
    Goals Owed(const EventRecord& record) const;      // reached, and not paid yet
    // Marks those as paid. What they bring is still to be given.
    std::vector<Reward> Take(EventRecord& record, std::vector<int64_t>& goals) const;
    // In the end: his place, and what that and goals that nobody has paid have won him.
    OverdueEventData Result(const EventRecord& record) const;

    // ---- Airplanes ----------------------------------------------------------------------------------------------------------------------
    const AllowedPlaneData& Plane(const std::string& code) const;        // refuses one that doesn't take part
    int FullService(const AllowedPlaneData& plane) const { return plane.StartEventPoints.value_or(m_event.MaxServicePoints); }
    PlaneStateData& StateOf(EventRecord& record, const AllowedPlaneData& plane) const;   // full, when it is new here
    PlaneStateData& UsablePlane(EventRecord& record, const std::string& code) const;     // refuses when it is neither his own nor rented
    LiveOpsEventsServicePointsStateResponse ServiceOf(const PlaneStateData& plane) const;

    // ---- What the game hears ------------------------------------------------------------------------------------------------------------
    EventSummaryData Summary() const;
    EventDetailsData Details();                       // he enters with that
    LeaderboardData Board(int from, int count) const; // the ranking, from 0

private:
    bool IsMet(const EntryCondition& condition) const;
    std::vector<EntryCondition> Conditions() const;
    bool IsReached(const EventRecord& record, const ThresholdRewardData& goal) const;
    std::vector<AllowedPlaneData> Planes() const;
    std::vector<PlaneStateData> PlaneStates(EventRecord& record) const;
    int64_t Score() const;
    EventRivals Rivals() const;
    LeaderboardPlayerData Row(int64_t score) const;   // his own
    HostPlayer& m_player;
    EventRow m_event;
};

// All of an event's rewards that can be given, as they were: for an airplane that he has won already, cards are worth diamonds.
std::vector<Reward> GiveEventRewards(HostPlayer& player, const std::vector<Reward>& rewards);

// What was spent since somebody asked last, in all events where that counts. Tells of the goals that were reached by it.
std::vector<SpendingThresholdDetails> CountSpendings(HostPlayer& player);

}  // namespace game
