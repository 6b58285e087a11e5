/*
 * Starts the game once, brings it to its menu and measures there: pages that open and rest, lists
 * and maps in motion, bundles being fetched, and events. The benchmarks share that one Menu, and
 * with it whatever an earlier one has changed; hence the calls of Leave around the measurements
 * and the state that is put back at their ends. Time passes only where the world is stepped,
 * mostly through Rest. The common beginning "in the menu: " makes the runner put them all into one
 * process, so that the long start is paid for once.
 */
#include "../backend/all_hubs.h"
#include "../backend/past_tutorial.h"
#include "app/master.h"
#include "app/remote_config_helper.h"
#include "assets/async_asset_bundles_manager.h"
#include "career/player_data.h"
#include "engine/ui_kit.h"
#include "features/clubs/clubs_manager.h"
#include "features/events/live_ops_event_manager.h"
#include "features/flight_pass/flight_pass_manager.h"
#include "features/skins/skin_views.h"
#include "pages/flight_pass/flight_pass_views.h"
#include "pages/hangar/licenses_content.h"
#include "pages/hub/world_map_content.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "ui/widgets/tabs.h"
#include "world/rw_main.h"
#include "idle_card.h"

#include <benchmark/benchmark.h>
#include <climits>
#include <filesystem>
#include <regex>
#include <unistd.h>
using namespace game;

// A player in his menu. All times are those of the game's own thread while it has the processor, with a graphics card that does nothing:
// a busy machine makes them little longer. Google's column for that is "CPU".
struct Menu {
    std::filesystem::path home = std::filesystem::temp_directory_path() / "flight-bench-pages";
    // Optional, because the world may be made only after the home directory is emptied and set, in
    // the constructor's body.
    std::optional<World> world;
    Menu() {
        std::filesystem::remove_all(home);
        Files::SetHome(home.string());
        world.emplace();
        OpenIdleWindow();
        Master::Init();
        RemoteConfigHelper::Apply(Files::ReadText(Files::Content() + "/host/file/Torvane/remoteConfig/prod/cfg_google.txt").value_or(""));
        // Has to follow the config, which supplies this version: what the player has stored then
        // equals what is asked for.
        Preferences::SetString("PRIVACY_VER", RemoteConfigHelper::PrivacyRemoteVersion());
        LocalBackend backend;
        MakePlayerPastTutorial(backend);
        // The player is changed before the first scene loads, so that the game starts with him as
        // he is to be.
        GrowOld(backend);
        Scenes::Load("First");
        // Ends as soon as the home page is there, or after 5000 frames, which with their sleeps
        // are at least 5 seconds. It gives up silently, so benchmarks that need the menu ask
        // Home() again.
        for (int i = 0; i < 5000 && !Home(); ++i) world->Step(Time::step), usleep(1000);
        for (int i = 0; i < 300; ++i) world->Step(Time::step), usleep(5000);         // what is read beside the game gets its time
    }
    // He has all airplanes, also of the charter fleet, and from each hub ways to the twenty next ones.
    static void GrowOld(LocalBackend& backend) {
        HostPlayer player = backend.Player();
        for (auto& license : player.titles.licenseData)
            player.Patents->push_back({license->LicenseID, license->AirplaneID, 0, LicenseExamStatus::Completed, player.now});
        for (auto& [id, airplane] : player.titles.charterFleet.airplanes) {
            (*player.CharterFleetAirplanes)[id] = {false, id, player.now, airplane.energyState.fuelCap};
            (*player.Charter)[id].Licenses[airplane.licenseData[0].licenseId].Status = CharterExamStatus::Purchased;
        }
        OpenAllHubs(player);
        // A day from the player's own clock, so that it doesn't run out during the benchmarks.
        player.PremiumAccount->End = player.now + 86400;
        player.Save();
    }
    // Made by whoever asks first, before its timed loop, so the start is in no result. It is never
    // deleted: no destructor runs at exit, when other statics may be gone already.
    static Menu& Get() { static auto* menu = new Menu; return *menu; }   // one for all: a game starts once
    // Can be asked from the first frame on: it checks the context, its UI and the player's data in
    // turn before it looks for the page, and gives null while one of them is missing.
    static Ref<UIContent> Home() {
        auto context = ApplicationContext::current();
        return context && context->ui() && PlayerData::Current() ? context->ui()->GetContentByName("HomeContent") : nullptr;
    }
    void Rest(int frames) { while (frames--) world->Step(Time::step); }
};

static Ref<UIContent> Show(const std::string& page) {
    auto content = ApplicationContext::current()->ui()->GetOrLoadContentForCurrentPageFromTemplate(page);
    content->Show();
    return content;
}
// The 60 frames let what was hidden finish its closing, so that this isn't charged to whatever is
// measured next.
static void Leave(Menu& menu) {
    ApplicationContext::current()->ui()->HideAllContents();
    menu.Rest(60);
}
// The processor time of the calling thread: 2 s and 500,000 ns make 2000.5. Neither sleeping nor
// the work of other threads adds to it, so it can be read around code that waits.
static double SpentMs() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}
// Answers and pictures come in later frames. None of them may stop the game: the longest, in ms.
static double LongestFrame(Menu& menu, int frames) {
    // The maximum and not the mean, since one long frame is what a player sees: frames of 3, 12
    // and 4 ms give 12, where a mean of 6.3 would hide the halt.
    double longest = 0;
    while (frames--) {
        const double begun = SpentMs();
        menu.Rest(1);
        longest = std::max(longest, SpentMs() - begun);
        usleep(2000);                                  // what is read beside the game gets its time
    }
    return longest;
}

// ---- Each page: to open in 50 ms, and to rest in 0.3 ms a frame -------------------------------------------------------------------------
static bool IsContent(const ComponentClass* type) {
    while (type && *type->type != typeid(UIContent)) type = ComponentClass::Find(*type->baseType);
    return type;
}
// By their files: a template that was read already would open too quickly.
static std::vector<std::string> Pages() {
    std::vector<std::string> names;
    for (auto& path : Resources::List("UI")) {
        // Cuts off "UI/", so "UI/ShopContent" becomes "ShopContent", the form that Show takes. A
        // file that can't be read gives an empty text, which matches nothing below and is passed
        // over.
        const std::string name = path.substr(3), text = Files::ReadText(Files::Content() + "/UI/" + name + ".json").value_or("");
        const std::regex type(R"re("type": "(\w+)")re");
        std::smatch first;
        auto has = [&](const char* part) { return name.find(part) != name.npos; };
        // A slash that is left means a subfolder, as in "Events/Place": such templates are parts
        // and not pages.
        if (has("/") || has("Board") || has("Test") || has("Debug") || has("Cheat")) continue;
        if (name == "InitContent") continue;           // it loads the whole game
        // Only the first type named in the text decides; contents further down in the file don't
        // make it a page.
        if (std::regex_search(text, first, type) && IsContent(ComponentClass::Find(first.str(1)))) names.push_back(name);
    }
    return names;
}
struct PageTime { std::string name; double opens, later, rests; };       // ms; later: the longest frame after the first

// Measures one page in three phases: Show with the first frame, the longest of the 100 frames
// after it, and then the frames at rest. The page before is left first, outside of the times.
static PageTime TimeOf(Menu& menu, const std::string& name) {
    Leave(menu);
    PageTime time{name};
    const double begun = SpentMs();
    Show(name);
    // Belongs to the opening: what Show puts off until the next frame is counted as well.
    menu.Rest(1);
    time.opens = SpentMs() - begun;
    time.later = LongestFrame(menu, 100);

    // The quickest of ten rounds: whoever else works on this machine only adds to it.
    time.rests = 1e9;
    // Each round is the mean of 20 frames. Rounds of 5 and 4 ms give 0.25 and 0.2 ms a frame, and
    // 0.2 is kept.
    for (int round = 0; round < 10; ++round) {
        const double before = SpentMs();
        menu.Rest(20);
        time.rests = std::min(time.rests, (SpentMs() - before) / 20);
    }
    return time;
}
static void EachPage(benchmark::State& state) {
    Menu& menu = Menu::Get();
    if (!Menu::Home()) return state.SkipWithError("the game did not reach its menu");
    std::vector<PageTime> times;
    for (auto _ : state) for (auto& name : Pages()) times.push_back(TimeOf(menu, name));
    Leave(menu);
    // Sorts by the share of its allowance that a page uses up, the worst first. One that opens in
    // 25 ms (0.5) but rests at 0.27 ms (0.9) counts as 0.9, and stands before one whose worst is
    // an opening in 40 ms (0.8).
    std::ranges::sort(times, std::greater(), [](auto& page) { return std::max({page.opens / 50, page.later / 50, page.rests / 0.3}); });
    for (auto& [name, opens, later, rests] : times)
        std::puts(Format("opens {0,6:0.0} ms, later {1,6:0.0} ms, rests {2,6:0.000} ms  {3}", opens, later, rests, name).c_str());
    // The limits stand in the counters' names, where the runner reads them; the benchmark's own
    // name has none, since its total time says nothing about a single page. The later frames are
    // only printed.
    state.counters["slowest opens ms < 50"] = std::ranges::max(times, {}, &PageTime::opens).opens;
    state.counters["slowest rests ms < 0.3"] = std::ranges::max(times, {}, &PageTime::rests).rests;
}
// One round only: in a second one the templates would have been read already.
BENCHMARK(EachPage)->Name("in the menu: each page opens and rests")->Iterations(1)->Unit(benchmark::kMillisecond);

// ---- What scrolls: to stay under 1 ms a frame ----------------------------------------------------------------------------------------
// To and fro, as fast as a finger throws it: 60 units a frame.
static void Scroll(benchmark::State& state, Menu& menu, const Ref<ScrollRect>& scroll) {
    auto content = scroll->content;
    // Index of the coordinate that moves. Where a list scrolls both ways, the horizontal one is
    // taken.
    const int axis = scroll->horizontal ? 0 : 1;
    // The way is what the content has beyond its view, at least 1 so that the division below
    // holds. Its sign is the direction of scrolling: content goes up, y growing, or to the left, x
    // falling.
    const float from = content->AnchoredPosition()[axis],
                way = std::max(content->Size()[axis] - scroll->node->Rectangle()->Size()[axis], 1.f) * (axis ? 1 : -1);
    // Both are shares of the way: content of 3060 units in a view of 1060 has a way of 2000, and
    // 60 units are 0.03 of it.
    float at = 0, by = 60 / std::abs(way);
    for (auto _ : state) {
        // Turns before the end is passed: from 0.99 with 0.03 it goes back to 0.96. If the way is
        // shorter than 60, the step is greater than 1, and the clamp makes the list jump between
        // its ends.
        if (at + by < 0 || at + by > 1) by = -by;
        at = Clamp01(at + by);
        Vec2 place = content->AnchoredPosition();
        place[axis] = from + way * at;
        content->SetAnchoredPosition(place);
        menu.Rest(1);
    }
    // Without a "< " in its name this counter has no limit. It is there to be read beside the
    // time, which depends on how much is drawn.
    state.counters["graphics in sight"] = UI::counts.drawn;
}
static void ScrollsPage(benchmark::State& state, const char* page) {
    Menu& menu = Menu::Get();
    if (!Menu::Home()) return state.SkipWithError("the game did not reach its menu");
    Leave(menu);
    auto scroll = Show(page)->node->GetBelow<ScrollRect>();
    // Lets the page finish opening, so that only scrolling is timed.
    menu.Rest(100);
    Scroll(state, menu, scroll);
    Leave(menu);
}
// A club of 200 with a chat of 500 lines: to stay under 1 ms, too.
static void JoinClub(Menu& menu) {
    ClubsManager::EnsureInitialized();
    // Steps frames until the condition holds, for at most 3000 of them, and doesn't tell whether
    // it was reached. The sleep gives answers time to come.
    auto until = [&](auto reached) { for (int i = 0; i < 3000 && !reached(); ++i) menu.Rest(1), usleep(500); };
    until(ClubsManager::Enabled);
    // The game is shared, so a club joined for an earlier benchmark is still there and is used
    // again.
    if (!ClubsManager::GetClub()) {
        // The answers come while frames pass: the search's answer picks the first open club and
        // asks to join it, and the answer to that hands the club to the manager. The wait below
        // drives both.
        ClubsManager::HTTP()->Search({.maxPoints = INT_MAX, .onlyCanJoin = true}, {nullptr, [](const SearchResponse& found) {
            auto open = std::ranges::find(found.clubs, ClubStatus::OPEN, [](auto& each) { return each.club.status; });
            ClubsManager::API()->Join(
                {open->club.id}, {nullptr, [](const JoinResponse& joined) { ClubsManager::UpdateClub(joined.club); }});
        }}, {});
        until([] { return !ClubsManager::Messages().empty(); });         // it has told everything
    }
    auto& members = ClubsManager::GetClub()->members;
    // Fills up the club's own list, so a second call adds nobody. The ids are the negative sizes:
    // with 20 members the next ones get -20 and -21, so no two of the added are alike.
    while (members.size() < 200)
        members.push_back({.id = -int(members.size()), .nickname = "Pilot of the club", .rank = 3, .level = 24, .points = 20});
}
static void ScrollsClub(benchmark::State& state, const char* view) {
    Menu& menu = Menu::Get();
    if (!Menu::Home()) return state.SkipWithError("the game did not reach its menu");
    Leave(menu);
    JoinClub(menu);
    auto page = Show("ClubsContent");
    menu.Rest(100);
    page->node->Find(std::string("Choices/") + view)->Get<Button>()->Click();
    menu.Rest(2);
    // Every third line is short, 167 of the 500, and the others are long, so that the chat has
    // rows of different heights. Twenty authors take turns.
    for (int i = 0; i < 500; ++i) {
        const PlayerMessage written{{i % 20, "Pilot of the club"},
            i % 3 ? "Half an hour, then I have to sleep. One more landing, and perhaps another one, if the wind stays as it is." : "Hello!",
            i};
        ClubsManager::Notifications().Handle<Message>({i, Json(written), i, EMessageType::PlayerMessage});
    }
    menu.Rest(100);
    // Only active nodes are searched, so that the scroll of a view that wasn't chosen isn't taken.
    Scroll(state, menu, page->node->Find("View")->GetBelow<ScrollRect>(Node::ActiveOnly));
    Leave(menu);
}
// More than any season has: to stay under 1 ms, as the paints.
static void ScrollsALongSeason(benchmark::State& state) {
    Menu& menu = Menu::Get();
    if (!Menu::Home()) return state.SkipWithError("the game did not reach its menu");
    Leave(menu);
    FlightPassSeasonData season;
    // The season ends a day after the player's present time, so it is running. The points are
    // those that level 90 asks for, which puts levels on both sides of the player's place.
    auto& data = season.FlightPassData.emplace(FlightPassData{
        .to = PlayerData::Current()->Now() + 86400, .currentXp = 900, .seasonName = "season_first_light", .seasonNumber = 1});
    for (int level = 1; level <= 200; ++level)
        data.levels.push_back({.levelId = level,
            .requiredXp = level * 10,
            .number = level,
            .rewards = {{RewardType::HC, 5}, {RewardType::PP, 5}},
            .isPremium = level % 9 > 5});
    // Goes in as JSON, the way an answer does, and before the page is shown, which then finds the
    // long season in the manager.
    FlightPassManager::Instance().TryProcessResponse(ToJson(season));
    auto page = Show("FlightPassMainScreen");
    menu.Rest(100);
    Scroll(state, menu, page->node->GetBelow<FlightPassContainer>()->node->Get<ScrollRect>());
    Leave(menu);
}
static void ScrollsManyPaints(benchmark::State& state) {
    Menu& menu = Menu::Get();
    if (!Menu::Home()) return state.SkipWithError("the game did not reach its menu");
    Leave(menu);
    Show("LicensesContent")->node->Get<LicensesContent>()->SetData("S340");
    auto page = ApplicationContext::current()->ui()->GetContentByName("LicensesContent");
    page->node->Get<TabManager>()->SelectTabByIndex(2);
    menu.Rest(60);
    auto paints = page->node->GetBelow<SkinSelectorView>();
    auto rows = paints->node->Find("Paints/Rows");
    // Held by value, since the list of children that it comes from grows while the row is copied
    // until there are 500.
    const auto one = rows->Children().front();
    while (rows->Children().size() < 500) Instantiate(*one, rows.Get());
    menu.Rest(100);
    Scroll(state, menu, rows->Parent()->Get<ScrollRect>());
    Leave(menu);
}
// The map while it is dragged and zoomed, with so many airplanes in sight; to stay under 2 ms.
static void MovesTheMap(benchmark::State& state, const char* name) {
    Menu& menu = Menu::Get();
    if (!Menu::Home()) return state.SkipWithError("the game did not reach its menu");
    Menu::Home()->Hide();
    auto page = Show(name);
    menu.Rest(100);
    auto& map = page->node->Get<WorldMapContentBase>()->Map();
    const auto flights = RW_Main::Flights;
    // Goes round the flights there are: with 40 of them, number 40 is a copy of the first again.
    // Without any, none is added, and the map moves empty.
    for (size_t i = 0; i < 2500 && !flights.empty(); ++i) {              // all in the air at once
        // A copy, so that the game's own flight keeps its dates and its state.
        auto flight = std::make_shared<RW_Flight>(*flights[i % flights.size()]);
        flight->SetID("bench" + std::to_string(i));
        // Took off ten minutes ago and lands in ten hours, so it stays in the air throughout. The
        // times at the terminals lie ten minutes outside of these.
        flight->departureDate = RW_Main::TimeUtc.AddSeconds(-600);
        flight->departureTerminalDate = flight->departureDate.AddSeconds(-600);
        flight->arrivalDate = RW_Main::TimeUtc.AddSeconds(36'000);
        flight->arrivalTerminalDate = flight->arrivalDate.AddSeconds(600);
        // The copy brings along the state of its original, so this is reset, and Initialize comes
        // after all dates are set.
        flight->status = RW_FlightState::UNSET;
        flight->Initialize();
        RW_Main::ActiveFlights.push_back(flight);
    }
    int frame = 0;
    for (auto _ : state) {
        // One round of the circle takes about 314 frames. The map swings by 30 to both sides and
        // between 20 and 40 in the other coordinate, while the zoom goes between 190 and 310 at a
        // third of that pace.
        const float turn = float(++frame) * 0.02f;
        map.ZoomImmediate(RW_Coordinate(30 * std::sin(turn), 30 + 10 * std::cos(turn)), 250 + 60 * std::sin(turn / 3));
        menu.Rest(1);
    }
    state.counters["airplanes"] = double(RW_Main::VisibleFlights.size());
    // Empties the whole list, also of what was in it before, so that the next map doesn't start
    // with these 2500.
    RW_Main::ActiveFlights.clear();
    page->Hide();
    menu.Rest(60);
}
BENCHMARK_CAPTURE(MovesTheMap, routes, "WorldMapContent")->Name("in the menu: the map of routes is moved < 2 ms")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(MovesTheMap, charter, "CharterFleetWorldMapContent")->Name("in the menu: the charter map is moved < 2 ms")->Unit(benchmark::kMillisecond);

// What fetches paints beside the game takes its part of a frame, too: to stay under 0.1 ms.
static void WorksOnBundles(benchmark::State& state) {
    Menu& menu = Menu::Get();
    auto manager = AssetBundlesControl::GetManager<AsyncAssetBundlesManager>(AsyncAssetBundlesManager::NameFor(BundleType::Skins));
    if (!manager || !manager->IsInitialized()) return state.SkipWithError("there are no bundles");
    auto& worker = manager->Worker();
    const auto names = worker.GetDeclaredBundleNames();
    manager->SetPause(true);                           // it works only where it is timed
    double worst = 0;
    size_t fetched = 0;
    bool clears = false;                               // for the next round; in the game only a developer does that
    for (auto _ : state) {
        // Chooses new work only when the last is done. With 12 bundles and none cached, all 12 are
        // requested; once all are cached, they are counted as fetched and cleared, and the next
        // idle round requests them again.
        if (!worker.IsWorking()) {
            clears = worker.GetCachedBundleNames().size() == names.size();
            if (clears) worker.RequestClearAllBundles(), fetched += names.size();
            else for (auto& name : names) worker.SetBundleAsDownloadable(name, true);
        }
        // Wall time, unlike the other benchmarks here; it is handed over by SetIterationTime,
        // which UseManualTime below calls for.
        const auto begun = std::chrono::steady_clock::now();
        worker.Work();
        const double took = std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
        // Clearing is the benchmark's own doing: it is kept out of the worst time and enters the
        // result as 0.
        if (!clears) worst = std::max(worst, took);
        state.SetIterationTime(clears ? 0 : took);
        menu.Rest(1), usleep(2000);                    // files come beside the game, and have their time
    }
    state.counters["worst ms"] = worst * 1000;
    state.counters["fetched"] = double(fetched);
    // The game goes on for the benchmarks that follow, so its manager has to work by itself again.
    manager->SetPause(false);
}
// The number of rounds is fixed because the timed part is tiny, and the library would add rounds
// until it had enough of it. With their sleeps, 1500 take at least 3 seconds.
BENCHMARK(WorksOnBundles)->Name("in the menu: paints are fetched < 0.1 ms")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1500);

// An event, with its ranking and goals: the one that runs.
static bool IsEventOpen() { return ApplicationContext::current()->ui()->IsContentVisible("LiveOpsEventContent"); }
static void OpensEvent(benchmark::State& state) {
    Menu& menu = Menu::Get();
    auto& events = LiveOpsEventManager::Instance();
    if (!Menu::Home() || events.Events().empty()) return state.SkipWithError("there is no event");
    // Opened once outside of the clock, so that the loop times only openings that come after a
    // first one.
    events.ShowLastEvent();                            // the first time it is asked for
    menu.Rest(200);
    if (!IsEventOpen()) return state.SkipWithError("the event doesn't open");
    for (auto _ : state) {
        // Closing and its 60 frames are needed before each opening, but aren't part of it.
        state.PauseTiming();
        Leave(menu);
        state.ResumeTiming();
        events.ShowLastEvent();
        menu.Rest(1);
    }
    Leave(menu);
}
// The first time in a run, from a tap in the lobby: the slowest one.
static void OpensFirstEvent(benchmark::State& state) {
    Menu& menu = Menu::Get();
    auto& events = LiveOpsEventManager::Instance();
    if (!Menu::Home() || events.Events().empty()) return state.SkipWithError("there is no event");
    Leave(menu);
    for (auto _ : state) events.ShowLastEvent(), menu.Rest(1);
    state.counters["later frame ms"] = LongestFrame(menu, 100);
    Leave(menu);
}
// Registered ahead of the other benchmarks of events, since they run in that order and would open
// the event before it. A second round wouldn't be a first opening either.
BENCHMARK(OpensFirstEvent)->Name("in the menu: the first event opens < 50 ms")->Iterations(1)->Unit(benchmark::kMillisecond);
// There is not always one: here another event's goals are reached by spending.
static void OpensSpendingEvent(benchmark::State& state) {
    Menu& menu = Menu::Get();
    auto& events = LiveOpsEventManager::Instance();
    if (!Menu::Home() || events.Events().empty()) return state.SkipWithError("there is no event");
    events.CurrentEventModel = events.Events().front();
    events.ForceCurrentEventRefresh();
    menu.Rest(200);
    // The type is changed on a copy, so the event in the manager's list stays what it is.
    auto event = std::make_shared<EventModel>(*events.CurrentEventModel);
    event->Type = EventType::Spendings;
    events.CurrentEventModel = event;
    for (auto _ : state) {
        auto page = ApplicationContext::current()->ui()->GetOrLoadContentForCurrentPageFromTemplate("SpendingEvent");
        // The page has to implement IEventPage, or the cast throws. It gets its event before it is
        // shown.
        dynamic_cast<IEventPage&>(*page).Init(event);
        page->Show();
        menu.Rest(1);
    }
    state.counters["later frame ms"] = LongestFrame(menu, 100);
    // Takes the made-up event away again, so that later benchmarks don't meet it.
    events.CurrentEventModel = nullptr;
    Leave(menu);
}
BENCHMARK(OpensSpendingEvent)->Name("in the menu: an event of spending opens < 50 ms")->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(OpensEvent)->Name("in the menu: an event opens again < 50 ms")->Iterations(20)->Unit(benchmark::kMillisecond);
static void RestsOnEvent(benchmark::State& state) {
    Menu& menu = Menu::Get();
    Leave(menu);
    LiveOpsEventManager::Instance().ShowLastEvent();
    menu.Rest(200);
    if (!IsEventOpen()) return state.SkipWithError("the event doesn't open");
    for (auto _ : state) menu.Rest(1);
    Leave(menu);
}
BENCHMARK(RestsOnEvent)->Name("in the menu: an event rests < 0.3 ms")->Unit(benchmark::kMillisecond);
// Its whole ranking, with a hundred rivals: to stay under 1 ms, too.
static void ScrollsManyRivals(benchmark::State& state) {
    Menu& menu = Menu::Get();
    Leave(menu);
    LiveOpsEventManager::Instance().ShowLastEvent();
    menu.Rest(200);
    if (!IsEventOpen()) return state.SkipWithError("the event doesn't open");
    auto ranking = ApplicationContext::current()->ui()->GetContentByName("LiveOpsEventContent")->node->Find("Places");
    // Switched on by hand here and off again at the end, as the page is shared with what runs
    // later.
    ranking->SetActive(true);
    auto rows = ranking->Find("Places/Rows");
    while (rows->Children().size() < 100) Instantiate("UI/Events/Place", rows.Get());
    menu.Rest(100);
    Scroll(state, menu, rows->Parent()->Get<ScrollRect>());
    ranking->SetActive(false);
    Leave(menu);
}
BENCHMARK(ScrollsManyRivals)->Name("in the menu: 100 rivals scroll < 1 ms")->Unit(benchmark::kMillisecond);

// Its initializer runs before main, so these names are registered by the time the library lists or
// filters them. The value itself carries nothing.
[[maybe_unused]] static const bool known = [] {
    auto add = [](void (*does)(benchmark::State&, const char*), std::initializer_list<const char*> pages) {
        for (const char* page : pages)
            benchmark::RegisterBenchmark((Format("in the menu: {0} scrolls < 1 ms", page)).c_str(), [=](benchmark::State& state) {
                // Runs long after add has returned, so function and name are captured by value;
                // the name points to a literal, which lives as long as the program.
                does(state, page);
            })->Unit(benchmark::kMillisecond);
    };
    add(ScrollsPage, {"AirplanesContent", "ShopContent", "AchievementsContent"});
    add(ScrollsClub, {"Chat", "Info"});
    benchmark::RegisterBenchmark("in the menu: 200 levels of a season scroll < 1 ms", ScrollsALongSeason)->Unit(benchmark::kMillisecond);
    benchmark::RegisterBenchmark("in the menu: 500 paints scroll < 1 ms", ScrollsManyPaints)->Unit(benchmark::kMillisecond);
    return true;
}();
