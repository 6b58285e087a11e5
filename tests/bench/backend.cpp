// What the embedded backend may cost: a call with its transaction on disk, the title data at the login, a year's store.
#include "backend/host/event_calendar.h"
#include "backend/host/event_rivals.h"
#include "backend/host/local_backend.h"
#include "backend/requests/economy.h"
#include "backend/requests/events.h"
#include "backend/requests/flights.h"
#include "backend/requests/player.h"
#include "backend/titledata/datasets.h"

#include <benchmark/benchmark.h>
#include <filesystem>
using namespace game;

namespace {
// Each benchmark builds one of these before its timed loop, so the year of play is prepared off
// the clock and each starts from the same store. The directory has a fixed name and is wiped at
// both ends, so only one Player may live at a time.
struct Player {
    std::string home = (std::filesystem::temp_directory_path() / "flight-bench-backend").string();
    std::unique_ptr<LocalBackend> backend;
    Player() {
        // What a run that was broken off left behind goes first. The home has to be set before the
        // backend is made, as that is where its backend.db lies.
        std::filesystem::remove_all(home);
        Files::SetHome(home);
        backend = std::make_unique<LocalBackend>();
        backend->LogIn({.identity = {IdentityKind::Custom, "bench"}, .createAccount = true});
        Call("InitPilot", InitPilotRequest{});
        // A year of play: 700 routes, and each airport and airplane known.
        HostPlayer player = backend->Player();
        player.Give(CurrencyType::HC, 1'000'000);
        for (int i = 0; i < 700; ++i) player.AirRoutes->push_back({"A320SBSPSBGL", "A320", "SBSP", "SBGL", player.now});
        for (auto& license : player.titles.licenseData)
            player.Patents->push_back({license->LicenseID, license->AirplaneID, 0, LicenseExamStatus::Completed, player.now});
        for (auto& airplane : player.titles.airplanesData) player.StatisticsOf(player.StatAircrafts, airplane->AirplaneID).Landing = 100;
        // These are made-up airports, AP0 to AP199. Fly lands at AP7, so its flights add to
        // statistics that are already there.
        for (int i = 0; i < 200; ++i) player.StatisticsOf(player.StatAirports, "AP" + std::to_string(i)).Landing = 10;
        player.Save();
    }
    // The backend goes first, while its directory still exists; the members' own order of
    // destruction would come too late for that, after the body has removed the files.
    ~Player() { backend.reset(); std::filesystem::remove_all(home); }
    // The request is turned into Json, wrapped as APIRequestData, and that is turned into Json
    // again. This happens inside the timed loops, so the figures include it.
    template<class R> void Call(const std::string& function, const R& request) {
        backend->Run({.FunctionName = function, .FunctionParameter = Json(APIRequestData{{}, Json(request)})});
    }
};

void Exchange(benchmark::State& state) {
    Player player;
    for (auto _ : state) player.Call("Currency.Exchange", ExchangeRequest{"PM", "PP", 1});
}
BENCHMARK(Exchange)->Name("A server function, with its transaction on disk < 500 us")->Unit(benchmark::kMicrosecond);

void Fly(benchmark::State& state) {
    Player player;
    // Written once, outside the loop, since the request carries the slots as text. Flight "F" and
    // slot 1 must be the same here and in the three calls below.
    const std::string slots = ToJson(
        std::vector{SlotActivity{.SlotID = 1, .ActivityType = RW_FlightActivityType::LANDING, .FlightID = "F", .AirplaneID = "S340"}});
    for (auto _ : state) {
        player.Call("AssignActivities", AssignRequest{slots});
        player.Call("StartFlightActivity", StartFlightRequest{.FlightID = "F", .SlotID = 1, .ArrivalAirport = "AP7"});
        player.Call("EndFlightActivity", EndFlightRequest{.FlightID = "F", .SlotID = 1, .PPReward = 5});
        // An hour passes on the backend's clock after each flight, without waiting for it: 48
        // iterations are two days of play.
        player.backend->SkipTime(3600);
    }
    // Taken after the last flight, so it holds the year of play and all flights of this run.
    state.counters["MB"] = double(std::filesystem::file_size(player.home + "/backend.db")) / 1e6;
}
BENCHMARK(Fly)->Name("A flight after a year of play: assigned, begun, ended < 2500 us")->Unit(benchmark::kMicrosecond);

void LogIn(benchmark::State& state) {
    Player player;
    for (auto _ : state) {
        // No createAccount here: the account is the one that Player's constructor made. The
        // datasets are new in each iteration, so that reading them is paid for each time.
        auto login = player.backend->LogIn({.identity = {IdentityKind::Custom, "bench"}, .titleDataKeys = Datasets::Keys()});
        Datasets datasets;
        datasets.Init(*login.titleData, false);
        benchmark::DoNotOptimize(datasets.hubData.size());
    }
}
BENCHMARK(LogIn)->Name("A login, with the title data read < 4 ms")->Unit(benchmark::kMillisecond);

void Rank(benchmark::State& state) {
    Player player;
    constexpr int64_t start = 1'800'000'000, week = 7 * 86400;
    const EventRivals rivals(player.backend->titles.pilots, "bench", start, start + week, int(state.range(0)), 1150);
    int64_t now = start;
    // Each ranking is 3,607 seconds after the one before and wraps within the week of 604,800
    // seconds: the 167th is at 602,369, the 168th at 1,176. As the two numbers have no common
    // divisor, no moment returns before 604,800 rankings.
    for (auto _ : state) benchmark::DoNotOptimize(rivals.Ranked(now = start + (now - start + 3607) % week, 500).data());
}
BENCHMARK(Rank)->Arg(49)->Arg(10'000)->Name("The ranking of an event < 5000 us, with so many rivals")->Unit(benchmark::kMicrosecond);

// All that is asked for when an event's page opens, with so many in its ranking: to stay under 5 ms each.
struct AboutEvent {
    // One request serves all the functions asked below, so each is sent all three fields.
    int64_t EventId = 0, EventAssignmentId = 0;
    int Limit = 10;
    FIELDS(EventId, EventAssignmentId, Limit)
};
void AskForEvent(benchmark::State& state, const char* function) {
    Player player;
    const auto& calendar = EventCalendar::Of(player.backend->titles);
    // The calendar is held by reference, so this changes the very object that Of returned. It is
    // done before the player enters.
    const_cast<EventCalendar&>(calendar).BucketSize = 10'000;
    const auto running = calendar.Running(player.backend->Now());
    // The first event without entry conditions, as this player may not meet any. The code relies
    // on one running at the backend's present time.
    const int64_t event = std::ranges::find_if(running, [](auto& each) { return each.EntryConditions.empty(); })->Id;
    // The player is entered before the clock starts. So the benchmark "details", which calls the
    // same function, times a repeated entry and not the first one.
    player.Call("Events.Assignment.Enter", EventRequest{event});
    for (auto _ : state) player.Call(function, AboutEvent{event, event});
}
BENCHMARK_CAPTURE(AskForEvent, list, "Events.GetPlayerEvents")->Name("An event's page asks < 5000 us for the list")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(AskForEvent, details, "Events.Assignment.Enter")->Name("An event's page asks < 5000 us for the details")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(AskForEvent, best, "Events.Assignment.GetLeaderboard")->Name("An event's page asks < 5000 us for the best")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(AskForEvent, around, "Events.Assignment.GetLeaderboardAroundPlayer")->Name("An event's page asks < 5000 us for who is near")->Unit(benchmark::kMicrosecond);

void Open(benchmark::State& state) {
    Player player;
    // The temporary is destroyed at once, so closing is timed with opening. Player's own backend
    // stays open on the same directory meanwhile.
    for (auto _ : state) LocalBackend();
}
BENCHMARK(Open)->Name("The embedded backend opened < 6 ms")->Unit(benchmark::kMillisecond);
}  // namespace
