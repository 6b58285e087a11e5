/*
 * Answers the game's requests about live events: which there are, entering them, their
 * leaderboards, airplanes, tasks and boosters, and the score of a flight. PlayerEvent ties an
 * event of the calendar to the player's EventRecord, and that record carries a flight from one
 * request to the next. StartTask takes the service points and notes the open task, airplane, cost
 * and account factor there; GetScore accepts only that task and airplane, pays, and closes the
 * flight. If the game ends before that, the login hook can give the cost back. Once an event is
 * over, ClaimOverdueRewards pays what is left and deletes the record.
 */
#include "backend/event_points.h"
#include "backend/host/function.h"
#include "backend/host/player_event.h"
#include "backend/requests/events.h"
#include "backend/world_lookup.h"

// Live events. They come by the calendar, so there is always one, and simulated pilots compete in them.
namespace game {

// ---- Which there are --------------------------------------------------------------------------------------------------------------------

static std::vector<EventSummaryData> Summaries(HostPlayer& player, const std::vector<int64_t>& ids) {
    std::vector<EventSummaryData> summaries;
    for (auto& event : EventCalendar::Of(player.titles).Running(player.now)) {
        // A request without ids asks for all that are running.
        const bool isWanted = ids.empty() || std::ranges::find(ids, event.Id) != ids.end();
        if (isWanted) summaries.push_back(PlayerEvent(player, event).Summary());
    }
    return summaries;
}
static bool HasEnded(HostPlayer& player, const EventRecord& record) {
    return EventCalendar::Of(player.titles).HasEnded(record.Id, player.now);
}
// What has won him something, and all in which he has earned points: he wants to hear his place, unless he has never looked at the event.
static std::vector<OverdueEventData> Unfinished(HostPlayer& player) {
    std::vector<OverdueEventData> unfinished;
    for (auto& record : PlayerEvent::Records(player)) {
        // A record is passed over while its event still runs, and also when the calendar no longer
        // finds the event, since there is nothing to work out a result from.
        auto event = HasEnded(player, record) ? EventCalendar::Of(player.titles).Find(record.Id) : std::nullopt;
        if (!event) continue;
        auto result = PlayerEvent(player, *event).Result(record);
        // A record that does not say whether the event was opened counts as opened. Points alone
        // are enough to be listed here, and so are rewards alone.
        const bool tookPart = record.Opened.value_or(true) && PlayerEvent::ScoreOf(record) > 0;
        if (tookPart || !result.rewardTotals.empty()) unfinished.push_back(std::move(result));
    }
    return unfinished;
}

// What was spent is left to "Events.ProcessSpendings", whose answer tells of goals.
SERVE("Events.GetPlayerEvents")(HostPlayer& player, const EventsRequest& in) {
    return AllEventSummaries{Summaries(player, in.EventIds), Unfinished(player)};
};

SERVE("Events.GetList")(HostPlayer& player, const EventsRequest& in) { return CurrentEventSummaries{Summaries(player, in.EventIds)}; };

// Whoever was in it may still look at what he has reached.
static EventDetailsData Enter(HostPlayer& player, int64_t id) {
    auto row = EventCalendar::Of(player.titles).Find(id);
    // An event that has not begun is refused even if its id is known. One that has ended passes
    // here, and is stopped below only if the player has no record in it.
    if (!row || player.now < row->StartTimestamp) player.Refuse("there is no such event");
    PlayerEvent event(player, std::move(*row));
    if (!event.Find()) event.MustRun();
    return event.Details();
}
SERVE("Events.Assignment.Enter")(HostPlayer& player, const EventRequest& in) { return Enter(player, in.EventId); };
SERVE("Events.Assignment.Assign")(HostPlayer& player, const EventRequest& in) { return Enter(player, in.EventId).EventPlayerData; };
SERVE("Events.Assignment.GetDetails")(HostPlayer& player, const EventAssignmentRequest& in) {
    return PlayerEvent::Of(player, in.EventAssignmentId).Details();
};

// What he has won in events that have ended, and has not seen yet.
SERVE("Events.ClaimOverdueRewards")(HostPlayer& player, const NoParameters&) {
    CountSpendings(player);
    auto paid = Unfinished(player);
    // The totals are replaced by what GiveEventRewards returns, so the answer shows that and not
    // the list that was put in.
    for (auto& event : paid) event.rewardTotals = GiveEventRewards(player, event.rewardTotals);
    // This has to come after Unfinished, which reads these records. All ended ones go, also those
    // that brought nothing, so a second call finds nothing left to pay.
    std::erase_if(PlayerEvent::Records(player), [&](auto& record) { return HasEnded(player, record); });
    return paid;
};

// ---- Rankings ---------------------------------------------------------------------------------------------------------------------------

SERVE("Events.Assignment.GetLeaderboard")(HostPlayer& player, const EventLeaderboardRequest& in) {
    return PlayerEvent::Of(player, in.EventAssignmentId).Board(in.Offset, in.Limit);
};
SERVE("Events.Assignment.GetLeaderboardAroundPlayer")(HostPlayer& player, const EventNeighboursRequest& in) {
    constexpr int most = 50;                           // on either side
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    const int above = std::clamp(in.Above, 0, most), below = std::clamp(in.Below, 0, most);
    // The window keeps its size at both ends of the board. In a bucket of 100 with 5 above and 5
    // below, count is 11 and last is 89: place 3 would start at -3 and starts at 0, place 98 would
    // start at 92 and starts at 89.
    const int count = above + 1 + below, last = std::max(0, event.Event().BucketSize - count);
    return event.Board(std::clamp(event.Place() - 1 - above, 0, last), count);
};

// ---- Airplanes --------------------------------------------------------------------------------------------------------------------------

SERVE("Events.Assignment.RentAirplane")(HostPlayer& player, const EventAirplaneRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    event.MustRun();
    const AllowedPlaneData& plane = event.Plane(in.AirplaneId);
    PlaneStateData& state = event.StateOf(*event.Find(), plane);
    // Renting twice, or renting what he owns, costs nothing and changes nothing. This stands
    // before the charge, and before the assignment below that would fill up the service points
    // again.
    if (state.Rented || player.Owns(plane.Code)) return state;
    if (!plane.CanRent) player.Refuse("the airplane " + plane.Code + " is not for rent");
    player.Charge(CurrencyType::HC, std::max(plane.RentCost, 0));
    return state = {plane.Code, event.FullService(plane), true};
};
SERVE("Events.Assignment.RefillAirplane")(HostPlayer& player, const EventRefillRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    event.MustRun();
    PlaneStateData& plane = event.UsablePlane(*event.Find(), in.AirplaneId);
    const int64_t missing = event.FullService(event.Plane(in.AirplaneId)) - plane.CurrentServicePoints;
    // The amount comes from the game, so it is held between nothing and what is missing. He cannot
    // pay for points beyond full service, nor take some away with a negative amount.
    const int64_t amount = std::clamp<int64_t>(in.Amount, 0, std::max<int64_t>(0, missing));
    const auto& prices = player.titles.configData.Events;
    // Rounded up to whole diamonds: at 0.25 a point, 10 points make 2.5 and cost 3. The amount is
    // the clamped one, so a full airplane costs nothing.
    player.Charge(CurrencyType::HC, prices ? int(std::ceil(prices->EnergyCostHC * float(amount))) : 0);
    plane.CurrentServicePoints += amount;
    return event.ServiceOf(plane);
};

static const AirplaneUpgradeDto* UpgradeOf(HostPlayer& player, const std::string& airplane) {
    const int level = (*player.Record<OrderedMap<std::string, AirplaneUpgradesReadOnlyDto>>("AirplaneUpgrades"))[airplane].Level();
    const auto& table = player.titles.Table<std::vector<AirplaneUpgradesDto>>("title/AirplaneUpgrades");
    auto* upgrades = FindIn(table, &AirplaneUpgradesDto::airplaneId, airplane);
    // Null if the table does not know the airplane, or has no row for the level the player has
    // reached. Callers have to expect that.
    return upgrades ? FindIn(upgrades->upgrades, &AirplaneUpgradeDto::level, level) : nullptr;
}

// ---- Tasks ------------------------------------------------------------------------------------------------------------------------------

static const EventTaskData& TaskOf(HostPlayer& player, const PlayerEvent& event, int64_t id) {
    auto* task = FindIn(event.Event().Tasks, &EventTaskData::Id, id);
    if (!task) player.Refuse("there is no such task in this event");
    return *task;
}

// "A320.2,B737": with those, the first one from level 2 on. Nothing: with any of the event.
static bool MayFly(HostPlayer& player, const EventTaskData& task, const std::string& airplane) {
    if (task.AllowedPlanes.empty()) return true;
    // With a comma at both ends, the first and last entries are found like those in the middle,
    // and "A32" is not taken for "A320".
    const std::string all = ',' + task.AllowedPlanes + ',';
    if (all.find(',' + airplane + ',') != all.npos) return true;
    const size_t found = all.find(',' + airplane + '.');
    const auto* upgrade = UpgradeOf(player, airplane);
    // In ",A320.2,B737," the search for ",A320." hits at 0, and 0 + 4 + 2 = 6 is where the "2"
    // stands; atoi ends at the next comma. An airplane without an upgrade row counts as level 0.
    return found != all.npos && (upgrade ? upgrade->level : 0) >= std::atoi(all.c_str() + found + airplane.size() + 2);
}

SERVE("Events.Assignment.StartTask")(HostPlayer& player, const EventTaskRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    event.MustRun();
    const EventTaskData& task = TaskOf(player, event, in.TaskId);
    EventRecord& record = *event.Find();
    PlaneStateData& plane = event.UsablePlane(record, in.AirplaneId);
    if (!MayFly(player, task, in.AirplaneId)) player.Refuse("this task needs another airplane, or a better one");
    if (plane.CurrentServicePoints < task.Cost) player.Refuse("the airplane needs service");

    // Nothing is taken or noted until the checks above have passed, so a refused start leaves the
    // points and the record as they were.
    plane.CurrentServicePoints -= task.Cost;
    record.OpenTask = task.Id;
    record.OpenAirplane = in.AirplaneId;
    // The price is kept with the record because the login hook has to know how much to give back,
    // whatever the task costs by then.
    record.OpenCost = task.Cost;
    // Settled at the start: a premium account that ends or begins during the flight does not
    // change what the flight is worth.
    record.OpenAccount = player.PremiumAccount->End > player.now ? player.titles.premiumAccountData->EventPointsMultiplier : 1;
    player.Flight = OpenFlight{.AirplaneID = in.AirplaneId, .Started = player.now, .Type = RW_FlightActivityType(task.TaskType)};
    return event.ServiceOf(plane);
};

// His game has ended in the air: the airplane is as ready as before.
ENGINE_AT_START((HostHooks::loggedIn.Add(nullptr, [](HostPlayer& player) {
    for (auto& record : PlayerEvent::Records(player)) {
        // The cost is set to 0 in any case, so one flight is given back once at most.
        // TakesFlightBack is asked last, and only if there are points to return and an airplane to
        // return them to.
        const int64_t cost = std::exchange(record.OpenCost, 0);
        auto* plane = FindIn(record.Planes, &PlaneStateData::AirplaneCode, record.OpenAirplane);
        if (cost > 0 && plane && player.TakesFlightBack()) plane->CurrentServicePoints += cost;
    }
}), true))

// ---- What helps on a cargo flight -------------------------------------------------------------------------------------------------------

static std::vector<BoosterData>& Boosters(HostPlayer& player) { return *player.Record<std::vector<BoosterData>>("Boosters"); }
static const BoosterData* BoosterOf(HostPlayer& player, int64_t task, BoosterType type) {
    // Boosters belong to one task, whose id they carry as text in ref. They are not bound to an
    // airplane.
    for (auto& booster : Boosters(player)) if (booster.type == type && booster.ref == std::to_string(task)) return &booster;
    return nullptr;
}

SERVE("Events.Assignment.BuyBoosters")(HostPlayer& player, const EventBoostersRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    event.MustRun();
    const EventTaskData& task = TaskOf(player, event, in.TaskId);
    if (!task.Cargo) player.Refuse("this task carries no cargo");
    auto& all = Boosters(player);
    auto buy = [&](BoosterType type, int price, std::optional<int> add) {
        // Asking again for what he already has for this task is no error and is not charged again.
        if (BoosterOf(player, task.Id, type)) return;
        player.Charge(CurrencyType::HC, price);
        // One above the highest id in use: after 3 and 7 comes 8. An empty list is handled apart,
        // as std::ranges::max must not be given an empty range.
        const int last = all.empty() ? 0 : std::ranges::max(all, {}, &BoosterData::id).id;
        all.push_back({.id = last + 1, .type = type, .ref = std::to_string(task.Id), .add = add, .ends = event.Event().EndTimestamp});
    };
    if (in.Insurance) buy(BoosterType::CargoInsurance, task.Cargo->InsuranceHC, {});
    if (in.Capacity) buy(BoosterType::CargoCapacity, task.Cargo->CapacityBoostHC, task.Cargo->CapacityBoost);
    return all;
};

// ---- What a flight has brought ----------------------------------------------------------------------------------------------------------

// As good as it is now, and with what helps on this flight.
static Rules::EventAirplane AirplaneFor(HostPlayer& player, const EventTaskData& task, const std::string& code) {
    const auto& fleet = player.titles.charterFleet.airplanes;
    const auto charter = fleet.find(code);
    const auto* moreRoom = BoosterOf(player, task.Id, BoosterType::CargoCapacity);
    return {
        .id = code,
        .upgrade = UpgradeOf(player, code),
        .factoryCapacity = charter == fleet.end() ? 0 : charter->second.cargoCapacity,
        .addedCapacity = moreRoom ? moreRoom->add.value_or(0) : 0,
    };
}

static std::string AirportOf(const EventTaskData& task) {
    const auto type = RW_FlightActivityType(task.TaskType);
    const bool departs = type == RW_FlightActivityType::TAKEOFF || type == RW_FlightActivityType::TAKEOFF_COMPLETE;
    const std::string& code = departs ? task.StartAirportId : task.EndAirportId;
    // Tasks name airports by their IATA code, while the statistics get the Ident. The result is
    // empty if the airport is not found or no lookup is set.
    if (WorldLookup::Airports) for (auto* place : WorldLookup::Airports()) if (place->Iata == code) return place->Ident;
    return {};
}

// A flight that was begun in time counts, also when the event has ended meanwhile.
SERVE("Events.Assignment.GetScore")(HostPlayer& player, const EventScoreRequest& in) {
    auto event = PlayerEvent::Of(player, in.EventAssignmentId);
    EventRecord& record = *event.Find();
    // The game may ask again for a flight that is already paid. It then gets the stored answer,
    // and neither points nor rewards are counted twice.
    if (!record.OpenTask && record.LastTask == in.TaskId) return record.LastScore;   // it was paid then
    const bool hasBegun = record.OpenTask && record.OpenTask == in.TaskId && record.OpenAirplane == in.AirplaneId;
    if (!hasBegun) player.Refuse("nobody has begun this flight");
    const EventTaskData& task = TaskOf(player, event, in.TaskId);
    // A comparison with NaN is false, so that becomes 0 like a negative grade. Grades above 1
    // count as 1, and 0 is treated as a crash further down.
    const float grade = in.Grade > 0 ? std::min(in.Grade, 1.f) : 0;      // also for what is no number

    const auto airplane = AirplaneFor(player, task, in.AirplaneId);
    LiveOpsEventGetScoreResponse score = Rules::PointsOf({task.AvailablePoints, task.BonusCondition, task.Cargo ? &*task.Cargo : nullptr,
                                                          airplane, grade, in.FlightData.FlightDuration});

    score.Account = record.OpenAccount;

    // The best of each task counts.
    auto* best = FindIn(record.Tasks, &EventTaskScoreData::TaskId, task.Id);
    if (!best) best = &record.Tasks.emplace_back(EventTaskScoreData{task.Id, 0});
    // With 800 so far, a flight of 650 leaves 800 and one of 900 replaces it. The account factor
    // is applied before comparing, so the stored best already contains it.
    best->CurrentScore = std::max<int64_t>(best->CurrentScore, Rules::WithAccount(score.TaskScore, score.Account));
    // The total is taken after the best score was updated, and so are the rewards below; in
    // another order this flight would not count towards them.
    score.CurrentScore = PlayerEvent::ScoreOf(record);
    score.RewardTotals = GiveEventRewards(player, event.Take(record, score.ThresholdRewardIds));

    // Closes the flight: with no open task a repeated request goes to the stored score, and with
    // no open cost the next login gives nothing back.
    record.OpenTask = record.OpenCost = 0;
    record.LastTask = task.Id;
    // Stored only now that totals and rewards are filled in, as a repeated request returns exactly
    // this.
    record.LastScore = score;

    // What was bought for a load is good until that has arrived.
    const bool crashed = grade == 0;
    // After a crash the boosters stay, so the next try at the same task still has them without
    // paying again.
    if (!crashed) std::erase_if(Boosters(player), [&](auto& booster) { return booster.ref == std::to_string(task.Id); });
    if (!crashed) HostHooks::earned(player, HostHooks::Earned::EventTask, 0);
    // No experience is given here, so the flight pass works out its own from the type and the
    // seconds. With an empty airplane id, Fly counts only the overall statistics, not those of the
    // airport.
    HostHooks::Fly(player, {
        .AirplaneID = player.Owns(in.AirplaneId) ? in.AirplaneId : "",   // what is only rented has no statistics of its own
        .AirportID = AirportOf(task),
        .Type = RW_FlightActivityType(task.TaskType),
        .Seconds = int(std::clamp(in.FlightData.FlightDuration, 0.f, 86400.f)),
        .Crashed = crashed,
        .Perfect = grade > 0.999f,
    });
    return score;
};

}  // namespace game
