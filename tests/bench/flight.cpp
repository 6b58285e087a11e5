// What a whole flight may cost: under 2 s from the key "Start" until one flies, under 4 ms of the main thread a frame, and as much memory
// in the last flight as in those before.
#include "aircraft/aircraft.h"
#include "app/master.h"
#include "engine/core/spent.h"
#include "engine/draw/renderer.h"
#include "engine/engine.h"
#include "flight/levels/flight_preparation.h"
#include "flight/levels/level.h"
#include "devtools/test_flight.h"
#include "../engine/background_work.h"
#include "idle_card.h"

#include <benchmark/benchmark.h>

#include <ctime>
#include <cxxabi.h>
#include <fstream>
#include <malloc.h>
#include <thread>
#include <unistd.h>
using namespace game;

namespace {
using Machine = std::chrono::steady_clock;
double Since(Machine::time_point begun) { return std::chrono::duration<double, std::milli>(Machine::now() - begun).count(); }
double Worked() {                                      // by this thread, milliseconds
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1000 + double(now.tv_nsec) / 1e6;
}
double Megabytes() {
    malloc_trim(0);
    long all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return double(resident) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

// After each round, with SHOW: the whole, and what is in use of the heap. Where only the first grows, it is holes between what is used.
void Show(double megabytes) {
    if (std::getenv("SHOW"))
        std::fprintf(stderr, "%.0f MB, %.0f in use\n", megabytes, double(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6);
}

// ROUNDS=5 for a careful look: what other programs do hardly shows then.
int Rounds() { return std::getenv("ROUNDS") ? std::atoi(std::getenv("ROUNDS")) : 1; }

struct Flights {
    World world;
    double longest = 0;                                // frame while a flight loads, milliseconds of the main thread
    explicit Flights(bool idle = true) {
        setenv("ALSOFT_DRIVERS", "null", 1);           // nobody hears it, but it is mixed at its own pace, as on a player's machine
        Speakers::wanted = true;
        if (idle) OpenIdleWindow(); else unsetenv("GALLIUM_NOOP"), Window::Open({64, 36, true});
        Node::Make("Clock").Add("TimeManager");
        world.Step(Time::step);
    }
    ~Flights() {
        Renderer::unseen = false;
        Master::GameState = eGameState::MENU;
        Time::scale = 1;
        ClearTemplates();
    }
    void ReadBriefing(const char* words) {
        TestFlight flight;
        flight.Read(words);
        auto ready = FlightPreparation::Begin(flight.MakeActivity());
        for (const auto begun = Machine::now(); !ready.Finished() && Since(begun) < 20'000;
             std::this_thread::sleep_for(std::chrono::milliseconds(10)))
            world.Step(Time::step);
    }
    bool Start(const char* words) {
        TestFlight flight;
        if (!flight.Read(words).empty()) return false;
        const Ref<Level> before = Level::ActiveLevel;
        const auto begun = Machine::now();
        flight.Begin();
        while (Since(begun) < 60'000) {
            const auto frame = Machine::now();
            const double worked = Worked();
            world.Step(Time::step);
            longest = std::max(longest, Worked() - worked);
            if (Level::ActiveLevel && Level::ActiveLevel != before && Level::ActiveLevel->Started) return true;
            std::this_thread::sleep_until(frame + std::chrono::milliseconds(16));            // as with a screen
        }
        return false;
    }
};

void Loading(benchmark::State& state) {
    Flights flights;
    constexpr auto words = "EGLL LFPG A320 departure 12:00 clear";
    std::vector<double> times;
    for (auto _ : state) {
        flights.ReadBriefing(words);
        const auto begun = Machine::now();
        if (!flights.Start(words)) return state.SkipWithError("the flight never began");
        times.push_back(Since(begun));
        state.SetIterationTime(times.back() / 1000);
        for (int i = 0; i < 60; ++i) flights.world.Step(Time::step);
    }
    state.counters["longest frame ms"] = flights.longest;
    state.counters["first ms"] = times.front();
    state.counters["longest of the others ms"] = *std::max_element(times.begin() + 1, times.end());
}
BENCHMARK(Loading)->Name("a flight loads < 2000 ms")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

// With a card that draws: the idle one never frees what it was given.
void OneAfterAnother(benchmark::State& state) {
    Flights flights(false);
    std::vector<double> memory;
    for (auto _ : state) {
        for (auto* words :
            {"EGLL LFPG A320 departure 12:00 clear", "KJFK EGLL A380 landing 19:30 rain", "OMDB LIRF B787 takeoff 8:00 clouds"}) {
            if (!flights.Start(words)) return state.SkipWithError("the flight never began");
            for (int i = 0; i < 200; ++i) flights.world.Step(Time::step);
        }
        memory.push_back(Megabytes());
        Show(memory.back());
    }
    state.counters["MB"] = memory.back();
    state.counters["MB more since the second round < 20"] = memory.back() - memory[1];
}
BENCHMARK(OneAfterAnother)->Name("three flights, again and again")->Unit(benchmark::kSecond)->Iterations(3 * Rounds());

// An hour at 800 km/h, whatever the pilot does: new land, new weather, other airplanes, the replay. In frames of a fifteenth of a second,
// of which one a second is drawn.
void AnHour(benchmark::State& state) {
    Flights flights(false);
    if (!flights.Start("EGLL LIRF A320 landing 12:00 clouds")) return state.SkipWithError("the flight never began");
    std::vector<double> memory;
    for (auto _ : state) {
        for (int i = 0; i < 15 * 600; ++i) {
            auto& plane = *Level::ActiveLevel->ActiveAircraft;
            const float north = Level::ActiveLevel->StartLatitude > 45 ? -1 : 1;
            plane.SetPosition({plane.node->Position().x, 6000, plane.node->Position().z + north * 222 / 15.0f});
            Renderer::unseen = i % 15;
            flights.world.Step(1 / 15.0f);
        }
        memory.push_back(Megabytes());
        Show(memory.back());
    }
    state.counters["MB"] = memory.back();
    state.counters["MB more since the first ten minutes < 40"] = memory.back() - memory[0];
}
BENCHMARK(AnHour)->Name("ten minutes of an hour")->Unit(benchmark::kSecond)->Iterations(1 + Rounds());

// What a frame's drawing costs is told apart: it hangs on the card, and pages and places have figures of their own for it.
struct Drawing {
    double begins = 0, took = 0;                       // milliseconds
    void Watch(const Ref<Node>& clock) {
        World::Get().BeforeDraw.Add(clock.Get(), [this] { begins = Worked(); });
        [](Drawing* self, Ref<Node> clock) -> Task<> {
            while (clock) co_await EndOfFrame(), self->took = Worked() - self->begins;
        }(this, clock);
    }
};

// With SHOW: where the long frames come from. `name` of a class may be as the compiler knows it.
struct LongFrames {
    std::vector<std::vector<Spent::Part>> frames;
    void Tell(const std::vector<double>& took, double median) const {
        for (size_t i = 0; i < took.size(); ++i) {
            if (took[i] < 1.6 * median) continue;
            auto parts = frames[i];
            std::ranges::sort(parts, std::greater(), &Spent::Part::ms);
            if (parts.size() > 12) parts.resize(12);
            std::fprintf(stderr, "%zu: %.0f us", i, took[i] * 1000);
            for (auto& part : parts)
                std::fprintf(stderr, "  %s.%s %.0f", NameOf(part.who).c_str(), std::string(part.what).c_str(), part.ms * 1000);
            std::fputc('\n', stderr);
        }
    }
    static std::string NameOf(std::string_view name) {
        int status = 0;
        std::unique_ptr<char, void (*)(void*)> readable(
            abi::__cxa_demangle(std::string(name).c_str(), nullptr, nullptr, &status), std::free);
        return readable ? readable.get() : std::string(name);
    }
};

// Half a minute of the same flight, in each round with the same chance. A busy machine makes a frame longer, never shorter: so of the
// longest frame in each second the least counts, and so of the next ones. What always happens shows, also when it comes a few frames later.
// `metres` a second it is carried to the north, 3,000 m high, and back again.
void Frames(benchmark::State& state, const char* words, float metres) {
    constexpr size_t second = 60;
    std::vector<double> frames(30 * second, 1e9), drawn = frames, last = frames;           // of all rounds; of this one
    LongFrames longOnes{std::vector<std::vector<Spent::Part>>(std::getenv("SHOW") ? frames.size() : 0)};
    for (auto _ : state) {
        Random::Shared() = Random(7);
        Drawing drawing;
        Flights flights;
        if (!flights.Start(words)) return state.SkipWithError("the flight never began");
        drawing.Watch(&Node::Make("Drawing"));
        auto shown = Machine::now();
        for (double& now : last) {
            if (Master::GameState != eGameState::PLAYING) { now = 0; continue; }                 // nobody flies it: it may end early
            auto& plane = *Level::ActiveLevel->ActiveAircraft;
            if (metres > 0)
                plane.SetPosition(
                    {plane.node->Position().x, 3000, plane.node->Position().z + (&now - last.data() < 900 ? metres : -metres) / 60});
            const size_t i = size_t(&now - last.data());
            std::vector<Spent::Part> parts;
            parts.reserve(2000);
            Spent::parts = longOnes.frames.empty() ? nullptr : &parts;
            const double began = Worked();
            flights.world.Step(1 / 60.0f);
            now = Worked() - began - drawing.took;
            if (std::exchange(Spent::parts, nullptr)) longOnes.frames[i] = std::move(parts);
            double& draws = drawn[i];
            draws = std::min(draws, drawing.took);
            detail::WaitForBackground();               // what it brings comes in the same frame each time
            // as with a screen: a core that rested is slower at first
            std::this_thread::sleep_until(shown = std::max(shown + std::chrono::microseconds(16'667), Machine::now()));
        }
        auto sorted = last;
        for (auto begins = sorted.begin(); begins != sorted.end(); begins += second) std::sort(begins, begins + second, std::greater());
        std::ranges::transform(frames, sorted, frames.begin(), [](double a, double b) { return std::min(a, b); });
    }
    constexpr int settles = 120;                       // the loading page fades, all sounds begin, the first trees grow
    state.counters["longest of the first ms"] = *std::max_element(frames.begin(), frames.begin() + settles);
    if (!longOnes.frames.empty()) {
        auto sorted = frames;
        std::ranges::sort(sorted);
        longOnes.Tell(last, sorted[sorted.size() / 2]);
    }
    frames.erase(frames.begin(), frames.begin() + settles);
    std::erase(frames, 0);
    std::ranges::sort(frames);
    const double median = frames[frames.size() / 2];
    state.counters["median ms < 4"] = median;
    state.counters["99% ms"] = frames[frames.size() * 99 / 100];
    state.counters["longest ms"] = frames.back();
    std::ranges::sort(drawn);
    state.counters["drawing ms"] = drawn[drawn.size() / 2];
    state.counters["over twice the median"] = double(std::ranges::count_if(frames, [&](double took) { return took > 2 * median; }));
}
#define FLIGHT(name, ...) \
    BENCHMARK_CAPTURE(Frames, name, __VA_ARGS__)->Name("a frame of a flight: " name)->Unit(benchmark::kMillisecond)->Iterations(Rounds())
FLIGHT("at the gate", "EGLL LFPG A320 departure 12:00 clear", 0);
FLIGHT("under way", "EGLL LFPG A320 flight 12:00 clouds", 0);
FLIGHT("landing in a storm", "EGLL LFPG A320 landing 19:30 storm", 0);
FLIGHT("from a busy hub", "KORD KJFK B737 departure 17:00 rain", 0);
FLIGHT("over new land, and to a hub", "EGLL LIRF A320 landing 12:00 clouds", 2000);
}  // namespace
