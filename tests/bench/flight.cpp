// What a whole flight may cost: under 2 s from the key "Start" until one flies, under 4 ms of the main thread a frame, and as much memory in
// the last flight as in the second.
#include "app/master.h"
#include "engine/engine.h"
#include "flight/levels/level.h"
#include "flight/levels/test_flight.h"
#include "idle_card.h"

#include <benchmark/benchmark.h>

#include <ctime>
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

struct Flights {
    World world;
    Flights() {
        OpenIdleWindow();
        Node::Make("Clock").Add("TimeManager");
        world.Step(Time::step);
    }
    ~Flights() {
        Master::GameState = eGameState::MENU;
        Time::scale = 1;
        ClearTemplates();
    }
    bool Start(const char* words) {
        TestFlight flight;
        if (!flight.Read(words).empty()) return false;
        const Ref<Level> before = Level::ActiveLevel;
        const auto begun = Machine::now();
        flight.Begin();
        while (Since(begun) < 60'000) {
            const auto frame = Machine::now();
            world.Step(Time::step);
            if (Level::ActiveLevel && Level::ActiveLevel != before && Level::ActiveLevel->Started) return true;
            std::this_thread::sleep_until(frame + std::chrono::milliseconds(16));            // as with a screen
        }
        return false;
    }
};

void Loading(benchmark::State& state) {
    Flights flights;
    std::vector<double> times, memory;
    for (auto _ : state) {
        const auto begun = Machine::now();
        if (!flights.Start("EGLL LFPG A320 departure 12:00 clear")) return state.SkipWithError("the flight never began");
        times.push_back(Since(begun));
        state.SetIterationTime(times.back() / 1000);
        for (int i = 0; i < 300; ++i) flights.world.Step(Time::step);
        memory.push_back(Megabytes());
    }
    state.counters["first ms"] = times.front();
    state.counters["MB"] = memory.back();
    state.counters["MB more than after the third"] = memory.back() - memory[std::min<size_t>(2, memory.size() - 1)];
    if (std::getenv("SHOW")) for (size_t i = 0; i < times.size(); ++i) std::fprintf(stderr, "%.0f ms %.0f MB\n", times[i], memory[i]);
}
BENCHMARK(Loading)->Name("a flight loads")->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);

void Frames(benchmark::State& state, const char* words) {
    Flights flights;
    if (!flights.Start(words)) return state.SkipWithError("the flight never began");
    for (int i = 0; i < 120; ++i) flights.world.Step(1 / 60.0f);
    const double before = Megabytes();
    std::vector<double> frames;
    for (auto _ : state) {
        const double began = Worked();
        flights.world.Step(1 / 60.0f);
        frames.push_back(Worked() - began);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));       // the land is made beside the game
    }
    std::ranges::sort(frames);
    state.counters["median ms"] = frames[frames.size() / 2];
    state.counters["99% ms"] = frames[frames.size() * 99 / 100];
    state.counters["longest ms"] = frames.back();
    state.counters["MB more"] = Megabytes() - before;
}
#define FLIGHT(name, words) BENCHMARK_CAPTURE(Frames, name, words)->Name("a frame of a flight: " name)->Unit(benchmark::kMillisecond)->Iterations(3600)
FLIGHT("at the gate", "EGLL LFPG A320 departure 12:00 clear");
FLIGHT("under way", "EGLL LFPG A320 flight 12:00 clouds");
FLIGHT("landing in a storm", "EGLL LFPG A320 landing 19:30 storm");
}  // namespace
