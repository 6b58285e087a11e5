#include "app/static_conf.h"
#include "backend/host/event_rivals.h"
#include "backend/host/function.h"
#include "backend/host/store.h"
#include "backend/requests/events.h"
#include "backend/world_lookup.h"
#include "model/upgrades.h"

#include <numeric>

// Live events. They come by the calendar, so there is always one, and simulated pilots compete in them.
namespace game {
namespace {

constexpr int day = 86400;                            // seconds

// ---- The calendar ----------------------------------------------------------------------------------------------------------------------------
struct EventRow : EventSummaryData {
    int Day = 0, Lasts = 0;                           // of the list's days, from 0; days
    int MaxServicePoints = 0;
    std::vector<EventTaskData> Tasks;
    std::vector<ThresholdRewardData> ThresholdRewards;
    std::vector<RankingRewardData> RankingRewards;
    std::vector<EventSpendingData> Spendings;
    FIELDS(BASE(EventSummaryData), Day, Lasts, MaxServicePoints, Tasks, ThresholdRewards, RankingRewards, Spendings)
};
struct EventTable {
    int from = 0, every = 1;                          // when the list begins for the first time, and after how many days it does again
    int BucketSize = 0;                               // so many compete with each other
    std::vector<EventRow> Events;
    FIELDS(from, every, BucketSize, Events)
};

// An event's id tells its turn of the list and, by a number that follows from its code, its row: rows may move, come and go while players are in
// their events. What belongs to an event has its id and two more digits.
constexpr int64_t codes = 100'000, digits = 100;
int64_t NumberOf(const EventRow& row) { return TextHash(row.Code.data(), row.Code.size()) % codes; }

const EventRow* RowOf(const EventTable& table, int64_t id) {
    auto row = std::ranges::find(table.Events, id % codes, NumberOf);
    return id > 0 && row != table.Events.end() ? &*row : nullptr;
}
struct Period {
    int64_t start = 0, end = 0;                       // Unix seconds; the end is not in it
    bool Has(int64_t moment) const { return start <= moment && moment < end; }
};
Period PeriodOf(const EventTable& table, int64_t id) {
    auto* row = RowOf(table, id);
    if (!row) return {};
    const int64_t start = table.from + (id / codes * table.every + row->Day) * day;
    return {start, start + int64_t(row->Lasts) * day};
}
std::optional<EventRow> EventOf(const EventTable& table, int64_t id) {
    auto* row = RowOf(table, id);
    if (!row) return {};
    EventRow event = *row;
    const Period period = PeriodOf(table, id);
    event.Id = id;
    event.BucketSize = table.BucketSize;
    event.StartTimestamp = period.start, event.EndTimestamp = period.end;
    auto number = [&](auto& rows) { int64_t next = id * digits; for (auto& one : rows) one.Id = ++next; };
    number(event.Tasks), number(event.ThresholdRewards), number(event.RankingRewards);
    for (auto& spending : event.Spendings) spending.event = id;
    return event;
}
std::vector<EventRow> Running(const EventTable& table, int64_t now) {
    std::vector<EventRow> events;
    const int64_t turn = (now - table.from) / (int64_t(std::max(1, table.every)) * day);
    for (int64_t before : {1, 0})                     // one may run into the next turn
        for (auto& row : table.Events)
            if (const int64_t id = (turn - before) * codes + NumberOf(row); PeriodOf(table, id).Has(now)) events.push_back(*EventOf(table, id));
    return events;
}

// ---- What the player does in one ---------------------------------------------------------------------------------------------------------------
struct EventRecord {
    int64_t Id = 0;                                   // the event's, and of the player's part in it
    int Entered = 0;                                  // Unix seconds
    int FlightCosts = 0;                              // pilot points, of a contract's flight then: his rivals have careers like his
    std::vector<EventTaskScoreData> Tasks;            // the best of each
    std::vector<EventSpendingScoreData> Spendings;
    std::vector<PlaneStateData> Planes;
    std::vector<int64_t> Paid;                        // goals
    int64_t OpenTask = 0;                             // that is being flown, and with what; 0: none
    std::string OpenAirplane;
    int64_t LastTask = 0;                             // that was flown last, and what was answered: it may be asked for twice
    LiveOpsEventGetScoreResponse LastScore;
    FIELDS(Id, Entered, FlightCosts, Tasks, Spendings, Planes, Paid, OpenTask, OpenAirplane, LastTask, LastScore)
};
auto& Records(HostPlayer& player) { return *player.Record<std::vector<EventRecord>>("Events", DocumentBase::Own); }
auto& Cards(HostPlayer& player) { return *player.Record<OrderedMap<std::string, EventCardsData>>("EventCards"); }
const EventTable& Table(HostPlayer& player) { return player.titles.Table<EventTable>("Events"); }

class PlayerEvent {
public:
    PlayerEvent(HostPlayer& player, EventRow row) : m_player(player), m_event(std::move(row)) {}
    // Refuses when the player has no part in it.
    static PlayerEvent Of(HostPlayer& player, int64_t assignment) {
        auto row = FindIn(Records(player), &EventRecord::Id, assignment) ? EventOf(Table(player), assignment) : std::nullopt;
        if (!row) player.Refuse("the player is not in this event");
        return {player, std::move(*row)};
    }
    const EventRow& Event() const { return m_event; }
    bool IsRunning() const { return m_player.now < m_event.EndTimestamp; }
    void MustRun() const { if (!IsRunning()) m_player.Refuse("the event is over"); }

    bool MayEnter() const { return std::ranges::all_of(Conditions(), &EntryCondition::IsMet); }
    EventRecord* Find() { return FindIn(Records(m_player), &EventRecord::Id, m_event.Id); }
    EventRecord& Enter() {
        if (auto* known = Find()) return *known;
        if (!MayEnter()) m_player.Refuse("the player may not enter this event yet");
        int points = 0;
        for (auto& license : *m_player.Patents)
            if (auto known = license.Passed() ? m_player.titles.GetLicenseData(license.LicenseID) : nullptr) points = std::max(points, known->PPReward);
        return Records(m_player).emplace_back(EventRecord{.Id = m_event.Id, .Entered = m_player.now, .FlightCosts = points});
    }

    // ---- Points ----
    static int64_t ScoreOf(const EventRecord& record) {
        int64_t score = 0;
        for (auto& task : record.Tasks) score += task.CurrentScore;
        for (auto& spending : record.Spendings) score += spending.currentScore;
        return score;
    }
    int64_t Score() { auto* record = Find(); return record ? ScoreOf(*record) : 0; }
    EventRivals Rivals() {
        int most = 0;
        for (auto& task : m_event.Tasks) most += task.AvailablePoints;
        if (auto* record = Find(); record && m_event.Type == EventType::Spendings) {
            constexpr int flights = 20;               // that the most eager pilot pays for each day
            most = m_event.Lasts * flights * record->FlightCosts;
        }
        return {m_player.titles.pilots, m_player.id + std::to_string(m_event.Id), m_event.StartTimestamp, m_event.EndTimestamp, m_event.BucketSize - 1, most};
    }
    int Place() { return Rivals().PlaceOfPlayer(m_player.now, Score()); }

    // ---- Goals ----
    bool IsReached(const EventRecord& record, const ThresholdRewardData& goal) const {
        const int64_t flown = std::ranges::count_if(record.Tasks, [](auto& task) { return task.CurrentScore > 0; });
        return (goal.AchieveType == ThresholdAchieveType::Tasks ? flown : ScoreOf(record)) >= goal.Value;
    }
    static bool IsPaid(const EventRecord& record, const ThresholdRewardData& goal) { return std::ranges::find(record.Paid, *goal.Id) != record.Paid.end(); }
    std::vector<const ThresholdRewardData*> Owed(const EventRecord& record) const {
        std::vector<const ThresholdRewardData*> owed;
        for (auto& goal : m_event.ThresholdRewards) if (IsReached(record, goal) && !IsPaid(record, goal)) owed.push_back(&goal);
        return owed;
    }
    // Marks them as paid; what they bring is still to be given.
    std::vector<Reward> Take(EventRecord& record, std::vector<int64_t>& ids) const {
        std::vector<Reward> rewards;
        for (auto* goal : Owed(record)) {
            record.Paid.push_back(*goal->Id);
            ids.push_back(*goal->Id);
            for (auto& reward : goal->Rewards) Merge(rewards, reward);
        }
        return rewards;
    }
    // What it comes to in the end: goals that nobody has paid, and the place.
    OverdueEventData Result(const EventRecord& record) {
        OverdueEventData result{.eventId = m_event.Id, .eventName = m_event.Name, .eventAssignmentId = m_event.Id, .place = Place(), .bucketSize = m_event.BucketSize};
        for (auto* goal : Owed(record)) for (auto& reward : goal->Rewards) Merge(result.rewardTotals, reward);
        auto row = std::ranges::find_if(m_event.RankingRewards, [&](auto& one) { return result.place <= one.Place; });
        if (row != m_event.RankingRewards.end() && ScoreOf(record) > 0) for (auto& reward : row->Rewards) Merge(result.rewardTotals, reward);
        return result;
    }

    // ---- Airplanes ----
    const AllowedPlaneData& Plane(const std::string& code) const {
        auto* plane = FindIn(m_event.AllowedPlanes, &AllowedPlaneData::Code, code);
        if (!plane) m_player.Refuse("the airplane " + code + " doesn't take part in this event");
        return *plane;
    }
    int Full(const AllowedPlaneData& plane) const { return plane.StartEventPoints.value_or(m_event.MaxServicePoints); }
    // The player's own are ready when he comes, or when he buys them.
    PlaneStateData& StateOf(EventRecord& record, const AllowedPlaneData& plane) const {
        if (auto* known = FindIn(record.Planes, &PlaneStateData::AirplaneCode, plane.Code)) return *known;
        return record.Planes.emplace_back(PlaneStateData{plane.Code, Full(plane), false});
    }
    PlaneStateData& UsablePlane(EventRecord& record, const std::string& code) const {
        const AllowedPlaneData& plane = Plane(code);
        auto* state = FindIn(record.Planes, &PlaneStateData::AirplaneCode, code);
        if (!m_player.Owns(code) && !(state && state->Rented)) m_player.Refuse("the airplane " + code + " is neither the player's nor rented");
        return StateOf(record, plane);
    }
    LiveOpsEventsServicePointsStateResponse Service(const PlaneStateData& state) const { return {m_event.Id, state.AirplaneCode, state.CurrentServicePoints}; }

    // ---- What the game hears ----
    std::vector<EntryCondition> Conditions() const {
        auto conditions = m_event.EntryConditions;
        for (auto& condition : conditions) condition.IsMet = IsMet(condition);
        return conditions;
    }
    std::vector<AllowedPlaneData> Planes() {
        auto planes = m_event.AllowedPlanes;
        for (auto& plane : planes) {
            plane.IsOwned = m_player.Owns(plane.Code);
            auto charter = m_player.titles.charterFleet.airplanes.find(plane.Code);
            if (charter == m_player.titles.charterFleet.airplanes.end()) continue;
            for (auto& option : charter->second.purchaseOptions) for (auto& cards : option.cards) {
                if (cards.eventCode != m_event.Code) continue;
                plane.CardCost = cards.cardCost;
                plane.CardCount = Cards(m_player)["e:" + m_event.Code].plane[plane.Code];
                plane.OptionCode = option.optionId;
                plane.Promoted = true;
            }
        }
        return planes;
    }
    std::vector<PlaneStateData> PlaneStates() {
        auto* record = Find();
        if (!record) return {};
        for (auto& plane : m_event.AllowedPlanes) if (m_player.Owns(plane.Code)) StateOf(*record, plane);
        return record->Planes;
    }

    EventSummaryData Summary() {
        EventSummaryData summary = m_event;
        summary.EntryConditions = Conditions();
        summary.AllowedPlanes = Planes();
        summary.AllThresholds = int64_t(m_event.ThresholdRewards.size());
        auto* record = Find();
        if (!record) return summary;
        summary.EventAssignmentId = m_event.Id;
        summary.OverallCurrentScore = int(ScoreOf(*record));
        summary.Position = Place();
        summary.AchievedThresholds = std::ranges::count_if(m_event.ThresholdRewards, [&](auto& goal) { return IsReached(*record, goal); });
        summary.PlaneServicePoints = PlaneStates();
        return summary;
    }
    EventDetailsData Details() {
        EventRecord& record = Enter();
        EventDetailsData details{.Id = m_event.Id, .Tasks = m_event.Tasks, .ThresholdRewards = m_event.ThresholdRewards, .RankingRewards = m_event.RankingRewards,
                                 .AllowedPlanes = Planes(), .Spendings = m_event.Spendings, .Position = Place(), .MaxServicePoints = m_event.MaxServicePoints,
                                 .Type = m_event.Type};
        for (auto& goal : details.ThresholdRewards) goal.Claimed = IsPaid(record, goal);
        EventAssignmentData& mine = details.EventPlayerData;
        mine = {.Id = m_event.Id, .PlayerId = *m_player.NumericPlayerId, .EventAssignmentId = m_event.Id, .EventId = m_event.Id, .OverallCurrentScore = ScoreOf(record),
                .FromTimestamp = m_event.StartTimestamp, .ToTimestamp = m_event.EndTimestamp, .CreatedAt = record.Entered, .PlaneServicePoints = PlaneStates()};
        // One for each, or the game leaves the task out.
        for (auto& task : m_event.Tasks) {
            auto* best = FindIn(record.Tasks, &EventTaskScoreData::TaskId, task.Id);
            mine.TaskScores.push_back(best ? *best : EventTaskScoreData{task.Id, 0});
        }
        for (auto& spending : m_event.Spendings) {
            auto* counted = FindIn(record.Spendings, &EventSpendingScoreData::spending, spending.id);
            mine.EventSpendingScores.push_back(counted ? *counted : EventSpendingScoreData{spending.id, m_event.Id, 0});
        }
        constexpr int preview = 3;
        details.Leaderboard = Board(0, preview);
        return details;
    }
    LeaderboardData Board(int from, int count) {
        const auto rivals = Rivals();
        const auto places = rivals.Ranked(m_player.now, Score());
        from = std::clamp(from, 0, int(places.size()));
        LeaderboardData board{.EventName = m_event.Name, .From = from + 1};
        for (int i = from; i < std::min(from + std::clamp(count, 0, 100), int(places.size())); ++i) {
            const auto& [number, score] = places[size_t(i)];
            if (number >= 0) board.PlayersInfo.push_back({number + 1, "event-" + std::to_string(m_event.Id) + "-" + std::to_string(number), score, rivals.NameOf(number), ""});
            else board.PlayersInfo.push_back(Player(score));
        }
        return board;
    }

private:
    bool IsMet(const EntryCondition& condition) const {
        if (condition.Type == EntryConditionType::PremiumFlightPass) return m_player.PremiumAccount->End > m_player.now;
        if (condition.Type == EntryConditionType::Spender) return !m_player.ShopPurchasedItems->empty();
        if (condition.Type != EntryConditionType::Airplane) return condition.Type == EntryConditionType::None;
        for (size_t at = 0; at <= condition.Code.size();) {
            const size_t comma = std::min(condition.Code.find(',', at), condition.Code.size());
            if (m_player.Owns(condition.Code.substr(at, comma - at))) return true;
            at = comma + 1;
        }
        return false;
    }
    LeaderboardPlayerData Player(int64_t score) const {
        auto account = m_player.store().Run("SELECT name, avatar FROM accounts WHERE player = ?", {m_player.id});
        if (account.empty() || account[0][0].empty()) return {0, m_player.id, score, StaticConf::PlayFabKey::UserGuestName, ""};
        return {0, m_player.id, score, account[0][0], account[0][1]};
    }

    HostPlayer& m_player;
    EventRow m_event;
};

// All that can be given: cards of an airplane that he has won already are worth diamonds, and nothing else holds up the rest.
std::vector<Reward> Give(HostPlayer& player, const std::vector<Reward>& rewards) {
    constexpr float diamondsForACard = 2;
    std::vector<Reward> given;
    for (auto reward : rewards) {
        const std::string airplane = reward.clientRewardType == RewardType::AirplaneCard ? reward.itemId.substr(reward.itemId.rfind('.') + 1) : "";
        const bool had = !airplane.empty() && player.Owns(airplane);
        if (had) reward = {RewardType::HC, reward.value * diamondsForACard, ""};
        reward = player.ForAnAirplane(reward);
        try {
            player.Give(reward);
            Merge(given, reward);
            if (!had && !airplane.empty() && player.Owns(airplane)) Merge(given, {RewardType::GetAirplaneCharterFleet, 1, airplane});      // that was the last one
        } catch (const Refusal& why) {
            LogWarning("an event's reward can't be given: " + std::string(why.what()));
        }
    }
    return given;
}

// ---- Spending events -----------------------------------------------------------------------------------------------------------------------------
struct Spent { RewardType type{}; int amount = 0, time = 0; FIELDS(type, amount, time) };

std::vector<SpendingThresholdDetails> Count(HostPlayer& player, EventRow row, const std::vector<Spent>& all) {
    PlayerEvent event(player, std::move(row));
    std::vector<SpendingThresholdDetails> reached;
    if (!event.Find() && !event.MayEnter()) return reached;              // it is not for him: the others go on
    for (auto& [type, amount, time] : all) for (auto& counts : event.Event().Spendings) {
        if (counts.type != type || time < event.Event().StartTimestamp || time >= event.Event().EndTimestamp) continue;
        EventRecord& record = event.Enter();
        auto* known = FindIn(record.Spendings, &EventSpendingScoreData::spending, counts.id);
        if (!known) known = &record.Spendings.emplace_back(EventSpendingScoreData{counts.id, event.Event().Id, 0});
        const auto before = event.Owed(record);
        known->currentScore = ToInt(double(known->currentScore) + double(amount) * counts.value);
        for (auto* goal : event.Owed(record))
            if (std::ranges::find(before, goal) == before.end())
                reached.push_back({event.Event().Id, *goal->Id, int(goal - event.Event().ThresholdRewards.data()), goal->Value});
    }
    return reached;
}
// Also those that have ended since: what was spent in time counts.
std::vector<SpendingThresholdDetails> CountSpendings(HostPlayer& player) {
    std::vector<Spent> all;
    for (auto& one : std::exchange(*player.SpendingBuffer, {})) all.push_back(one.As<Spent>());
    std::vector<SpendingThresholdDetails> reached;
    std::vector<int64_t> counted;
    for (auto& spent : all) for (auto& row : Running(Table(player), spent.time)) {
        if (row.Type != EventType::Spendings || std::ranges::find(counted, row.Id) != counted.end()) continue;
        counted.push_back(row.Id);
        for (auto& goal : Count(player, row, all)) reached.push_back(goal);
    }
    return reached;
}
ENGINE_AT_START((HostHooks::spent.Add(nullptr, [](HostPlayer& player, CurrencyType currency, int amount) {
    const auto type = RewardType(int(currency));
    for (auto& event : Running(Table(player), player.now))
        if (FindIn(event.Spendings, &EventSpendingData::type, type)) return player.SpendingBuffer->push_back(Json(Spent{type, amount, player.now}));
}), true))

// ---- Events that have ended ----------------------------------------------------------------------------------------------------------------------
bool HasEnded(HostPlayer& player, const EventRecord& record) { return player.now >= PeriodOf(Table(player), record.Id).end; }
std::vector<OverdueEventData> Unfinished(HostPlayer& player) {
    std::vector<OverdueEventData> unfinished;
    for (auto& record : Records(player)) {
        auto row = HasEnded(player, record) ? EventOf(Table(player), record.Id) : std::nullopt;
        if (!row) continue;
        auto result = PlayerEvent(player, *row).Result(record);
        if (!result.rewardTotals.empty()) unfinished.push_back(std::move(result));
    }
    return unfinished;
}

std::vector<EventSummaryData> Summaries(HostPlayer& player, const std::vector<int64_t>& ids) {
    std::vector<EventSummaryData> summaries;
    for (auto& row : Running(Table(player), player.now))
        if (ids.empty() || std::ranges::find(ids, row.Id) != ids.end()) summaries.push_back(PlayerEvent(player, row).Summary());
    return summaries;
}
}  // namespace

// What was spent is left to "Events.ProcessSpendings", whose answer tells of goals.
SERVE("Events.GetPlayerEvents")(HostPlayer& player, const EventsRequest& in) { return AllEventSummaries{Summaries(player, in.EventIds), Unfinished(player)}; };
SERVE("Events.GetList")(HostPlayer& player, const EventsRequest& in) { return CurrentEventSummaries{Summaries(player, in.EventIds)}; };

// Whoever was in it may still look at what he has reached.
SERVE("Events.Assignment.Enter")(HostPlayer& player, const EventRequest& in) {
    auto row = EventOf(Table(player), in.EventId);
    if (!row || player.now < row->StartTimestamp) player.Refuse("there is no such event");
    PlayerEvent event(player, std::move(*row));
    if (!event.Find()) event.MustRun();
    return event.Details();
};
SERVE("Events.Assignment.GetLeaderboard")(HostPlayer& player, const EventLeaderboardRequest& in) {
    return PlayerEvent::Of(player, in.EventAssignmentId).Board(in.Offset, in.Limit);
};
SERVE("Events.Assignment.GetLeaderboardAroundPlayer")(HostPlayer& player, const EventLeaderboardRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    const int above = std::clamp(in.Above, 0, 50), count = above + 1 + std::clamp(in.Below, 0, 50);
    return event.Board(std::clamp(event.Place() - 1 - above, 0, std::max(0, event.Event().BucketSize - count)), count);
};

// ---- Airplanes -------------------------------------------------------------------------------------------------------------------------------------
SERVE("Events.Assignment.RentAirplane")(HostPlayer& player, const EventAirplaneRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    event.MustRun();
    const AllowedPlaneData& plane = event.Plane(in.AirplaneId);
    PlaneStateData& state = event.StateOf(*event.Find(), plane);
    if (state.Rented || player.Owns(plane.Code)) return state;
    if (!plane.CanRent) player.Refuse("the airplane " + plane.Code + " is not for rent");
    player.Charge(CurrencyType::HC, std::max(plane.RentCost, 0));
    return state = {plane.Code, event.Full(plane), true};
};
SERVE("Events.Assignment.RefillAirplane")(HostPlayer& player, const EventAirplaneRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    event.MustRun();
    PlaneStateData& state = event.UsablePlane(*event.Find(), in.AirplaneId);
    const int64_t amount = std::clamp<int64_t>(in.Amount, 0, std::max<int64_t>(0, event.Full(event.Plane(in.AirplaneId)) - state.CurrentServicePoints));
    const auto& prices = player.titles.configData.Events;
    player.Charge(CurrencyType::HC, prices ? int(std::ceil(prices->EnergyCostHC * float(amount))) : 0);
    state.CurrentServicePoints += amount;
    return event.Service(state);
};
SERVE("Events.Assignment.UseToolboxes")(HostPlayer& player, const EventAirplaneRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    event.MustRun();
    PlaneStateData& state = event.UsablePlane(*event.Find(), in.AirplaneId);
    const int64_t full = event.Full(event.Plane(in.AirplaneId));
    for (auto& [code, count] : in.Toolboxes) {
        int& owned = Cards(player)["e:" + event.Event().Code].toolbox[code];
        if (count < 1 || owned < count) player.Refuse("not so many toolboxes of " + code);
        owned -= count;
        const int64_t value = std::max(0, std::atoi(code.c_str()));
        state.CurrentServicePoints += count * (code.ends_with('%') ? value * full / 100 : value);
    }
    state.CurrentServicePoints = std::min(state.CurrentServicePoints, full);
    return event.Service(state);
};

// ---- Cards: "e:special_delivery.A321F" and "toolbox.25%.e:island_hopper" ------------------------------------------------------------------------------
// Whoever has enough of them has the airplane.
GIVE(RewardType::AirplaneCard)(HostPlayer& player, const Reward& reward) {
    const size_t point = reward.itemId.rfind('.');
    if (!reward.itemId.starts_with("e:") || point == reward.itemId.npos) player.Refuse("there is no card " + reward.itemId);
    const std::string event = reward.itemId.substr(0, point), airplane = reward.itemId.substr(point + 1);
    int& cards = Cards(player)[event].plane[airplane];
    cards += RoundToInt(reward.value);
    auto charter = player.titles.charterFleet.airplanes.find(airplane);
    if (charter == player.titles.charterFleet.airplanes.end() || player.Owns(airplane)) return;
    for (auto& option : charter->second.purchaseOptions) for (auto& price : option.cards) {
        if ("e:" + price.eventCode != event || price.cardCost < 1 || cards < price.cardCost) continue;
        cards -= price.cardCost;
        return player.Give({RewardType::GetAirplaneCharterFleet, 1, option.optionId});
    }
};
GIVE(RewardType::Toolbox)(HostPlayer& player, const Reward& reward) {
    const size_t first = reward.itemId.find('.'), last = reward.itemId.rfind(".e:");
    if (last == reward.itemId.npos || first >= last) player.Refuse("there is no toolbox " + reward.itemId);
    Cards(player)[reward.itemId.substr(last + 1)].toolbox[reward.itemId.substr(first + 1, last - first - 1)] += RoundToInt(reward.value);
};

// ---- Tasks -----------------------------------------------------------------------------------------------------------------------------------------------
static const EventTaskData& TaskOf(HostPlayer& player, const PlayerEvent& event, int64_t id) {
    auto* task = FindIn(event.Event().Tasks, &EventTaskData::Id, id);
    if (!task) player.Refuse("there is no such task in this event");
    return *task;
}
static const AirplaneUpgradeDto* UpgradeOf(HostPlayer& player, const std::string& airplane) {
    const int level = (*player.Record<OrderedMap<std::string, AirplaneUpgradesReadOnlyDto>>("AirplaneUpgrades"))[airplane].Level();
    auto* upgrades = FindIn(player.titles.Table<std::vector<AirplaneUpgradesDto>>("title/AirplaneUpgrades"), &AirplaneUpgradesDto::airplaneId, airplane);
    return upgrades ? FindIn(upgrades->upgrades, &AirplaneUpgradeDto::level, level) : nullptr;
}
// "A320.2,B737": with those, the first one from level 2 on. Nothing: with any of the event.
static bool MayFly(HostPlayer& player, const EventTaskData& task, const std::string& airplane) {
    if (task.AllowedPlanes.empty()) return true;
    const std::string all = ',' + task.AllowedPlanes + ',';
    if (all.find(',' + airplane + ',') != all.npos) return true;
    const size_t found = all.find(',' + airplane + '.');
    const auto* upgrade = UpgradeOf(player, airplane);
    return found != all.npos && (upgrade ? upgrade->level : 0) >= std::atoi(all.c_str() + found + airplane.size() + 2);
}
static auto& Boosters(HostPlayer& player) { return *player.Record<std::vector<BoosterData>>("Boosters"); }
static const BoosterData* BoosterOf(HostPlayer& player, int64_t task, BoosterType type) {
    for (auto& booster : Boosters(player)) if (booster.type == type && booster.ref == std::to_string(task)) return &booster;
    return nullptr;
}

SERVE("Events.Assignment.BuyBoosters")(HostPlayer& player, const EventBoostersRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    event.MustRun();
    const EventTaskData& task = TaskOf(player, event, in.TaskId);
    if (!task.Cargo) player.Refuse("this task carries no cargo");
    auto buy = [&](BoosterType type, int price, std::optional<int> add) {
        if (BoosterOf(player, task.Id, type)) return;
        player.Charge(CurrencyType::HC, price);
        const int last = std::accumulate(Boosters(player).begin(), Boosters(player).end(), 0, [](int most, auto& one) { return std::max(most, one.id); });
        Boosters(player).push_back({.id = last + 1, .type = type, .ref = std::to_string(task.Id), .add = add, .ends = event.Event().EndTimestamp});
    };
    if (in.Insurance) buy(BoosterType::CargoInsurance, task.Cargo->InsuranceHC, {});
    if (in.Capacity) buy(BoosterType::CargoCapacity, task.Cargo->CapacityBoostHC, task.Cargo->CapacityBoost);
    return Boosters(player);
};

SERVE("Events.Assignment.StartTask")(HostPlayer& player, const EventTaskRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    event.MustRun();
    const EventTaskData& task = TaskOf(player, event, in.TaskId);
    EventRecord& record = *event.Find();
    PlaneStateData& plane = event.UsablePlane(record, in.AirplaneId);
    if (!MayFly(player, task, in.AirplaneId)) player.Refuse("this task needs another airplane, or a better one");
    if (plane.CurrentServicePoints < task.Cost) player.Refuse("the airplane needs service");
    plane.CurrentServicePoints -= task.Cost;
    record.OpenTask = task.Id, record.OpenAirplane = in.AirplaneId;
    player.Flight = OpenFlight{.AirplaneID = in.AirplaneId, .Started = player.now, .Type = RW_FlightActivityType(task.TaskType)};
    return event.Service(plane);
};

// Half of a cargo flight's points are for how much arrived, the rest for its condition and for the time.
static CargoScoreCompounds PartsOf(HostPlayer& player, const EventTaskData& task, const std::string& airplane, int64_t points) {
    CargoScoreCompounds parts{.TimeLeft = RoundToInt(float(points) * 0.2f), .CargoCondition = RoundToInt(float(points) * 0.3f)};
    parts.Capacity = int(points) - parts.TimeLeft - parts.CargoCondition;
    auto* booster = BoosterOf(player, task.Id, BoosterType::CargoCapacity);
    auto charter = player.titles.charterFleet.airplanes.find(airplane);
    const int capacity = charter == player.titles.charterFleet.airplanes.end() ? 0 : charter->second.cargoCapacity;
    if (booster && capacity > 0) parts.Capacity = RoundToInt(float(parts.Capacity) * (1 + float(booster->add.value_or(0)) / float(capacity)));
    return parts;
}
static std::string AirportOf(const EventTaskData& task) {
    const auto type = RW_FlightActivityType(task.TaskType);
    const bool departs = type == RW_FlightActivityType::TAKEOFF || type == RW_FlightActivityType::TAKEOFF_COMPLETE;
    if (WorldLookup::Airports) for (auto* place : WorldLookup::Airports()) if (place->Iata == (departs ? task.StartAirportId : task.EndAirportId)) return place->Ident;
    return {};
}

// A flight that was begun in time counts, also when the event has ended meanwhile.
SERVE("Events.Assignment.GetScore")(HostPlayer& player, const EventScoreRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    EventRecord& record = *event.Find();
    if (!record.OpenTask && record.LastTask == in.TaskId) return record.LastScore;   // it was paid then
    if (!record.OpenTask || record.OpenTask != in.TaskId || record.OpenAirplane != in.AirplaneId) player.Refuse("nobody has begun this flight");
    const EventTaskData& task = TaskOf(player, event, in.TaskId);
    const float grade = in.Grade > 0 ? std::min(in.Grade, 1.f) : 0;      // also for what is no number

    LiveOpsEventGetScoreResponse score{.BaseScore = RoundToInt(grade * float(task.AvailablePoints))};
    if (task.Cargo) {
        score.Cargo = PartsOf(player, task, in.AirplaneId, score.BaseScore);
        score.BaseScore = score.Cargo->Capacity + score.Cargo->CargoCondition + score.Cargo->TimeLeft;
    }
    if (auto* upgrade = UpgradeOf(player, in.AirplaneId)) score.UpgradeBonus = RoundToInt(float(score.BaseScore) * std::max(0.f, upgrade->scoreMultiplier - 1));
    const auto& favourites = task.BonusCondition.ActivityPlanes;
    if (grade > 0 && std::ranges::find(favourites, in.AirplaneId) != favourites.end()) score.TaskBonus = task.BonusCondition.BonusPoints;
    score.TaskScore = score.BaseScore + score.UpgradeBonus + score.TaskBonus;

    const float account = player.PremiumAccount->End > player.now ? player.titles.premiumAccountData->EventPointsMultiplier : 1;
    auto* best = FindIn(record.Tasks, &EventTaskScoreData::TaskId, task.Id);
    if (!best) best = &record.Tasks.emplace_back(EventTaskScoreData{task.Id, 0});
    best->CurrentScore = std::max<int64_t>(best->CurrentScore, RoundToInt(float(score.TaskScore) * account));
    score.CurrentScore = PlayerEvent::ScoreOf(record);
    score.RewardTotals = Give(player, event.Take(record, score.ThresholdRewardIds));

    std::erase_if(Boosters(player), [&](auto& booster) { return booster.ref == std::to_string(task.Id); });
    record.OpenTask = 0, record.LastTask = task.Id, record.LastScore = score;
    const bool crashed = grade == 0;
    if (!crashed) HostHooks::earned(player, HostHooks::Earned::EventTask, 0);
    // What is only rented has no statistics of its own.
    HostHooks::Fly(player, {.AirplaneID = player.Owns(in.AirplaneId) ? in.AirplaneId : "", .AirportID = AirportOf(task), .Type = RW_FlightActivityType(task.TaskType),
                            .Seconds = int(std::clamp(in.FlightData.FlightDuration, 0.f, 86400.f)), .Crashed = crashed, .Perfect = grade > 0.999f});
    return score;
};

// ---- Rewards that are fetched --------------------------------------------------------------------------------------------------------------------------------
SERVE("Events.ProcessSpendings")(HostPlayer& player, const EventSpendingsRequest& in) {
    LiveOpsEventProcessSpendingResponse answer{.ThresholdRewards = CountSpendings(player)};
    if (!in.ClaimRewards) return answer;
    std::vector<Reward> owed;
    for (auto& record : Records(player)) {
        auto row = EventOf(Table(player), record.Id);
        if (row && row->Type == EventType::Spendings && row->Code == in.EventCode)
            for (auto& reward : PlayerEvent(player, *row).Take(record, answer.ThresholdRewardIds)) Merge(owed, reward);
    }
    answer.RewardTotals = Give(player, owed);
    return answer;
};
SERVE("Events.ClaimOverdueRewards")(HostPlayer& player, const NoParameters&) {
    CountSpendings(player);
    auto paid = Unfinished(player);
    for (auto& event : paid) event.rewardTotals = Give(player, event.rewardTotals);
    std::erase_if(Records(player), [&](auto& record) { return HasEnded(player, record); });
    return paid;
};

}  // namespace game
