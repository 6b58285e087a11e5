// The player's airplane with all that it carries: frames with one physics step or with ten, and a circuit with each type, whose figures
// stand behind its time.
// On one core of an AMD EPYC a frame with one step takes 2.2 us on the runway and 1.5 us in the air, while others use the machine, too. Of
// ten steps in a frame each takes 0.9 and 0.55 us: the rest is what follows once a frame, such as sounds, trails, and all that turns.
#include "../aircraft/pilot.h"
#include "aircraft/types/aircraft_figures.h"

#include <benchmark/benchmark.h>
using namespace game;

namespace {
void Steps(benchmark::State& state, bool flies, int steps) {
    World world;
    TestAirfield field;
    for (int i = 0; i < 300; ++i) TestAirfield::Box("house", {200 + float(i % 10) * 60, 10, float(i / 10) * 100}, {40, 20, 40});
    if (flies) field.PlaceInTheAir("A320", {0, 2000, 0}, 120), field.Hold(0, 120); else field.Place("A320", {0, 0, 100});
    world.Step(Time::step);
    Aircraft& a = *field.a;
    for (auto _ : state) {
        if (!flies && (field.At().z > 3000 || a.RigidBody->velocity.z < 30)) {
            a.SetPosition({0, field.high, 100});
            a.node->SetRotation(Quat(1, 0, 0, 0));
            a.RigidBody->velocity = {0, 0, 50};
        }
        world.Step(float(steps) * Time::step);
    }
}
#define STEPS(name, flies, steps) \
    BENCHMARK_CAPTURE(Steps, name, flies, steps)->Name("an A320 with all its systems " name)->Unit(benchmark::kMicrosecond)
STEPS("rolls for one physics step < 5 us", false, 1);
STEPS("rolls for ten physics steps < 20 us", false, 10);
STEPS("flies for one physics step < 5 us", true, 1);
STEPS("flies for ten physics steps < 15 us", true, 10);

void Circuit(benchmark::State& state, const std::string& type) {
    for (auto _ : state) {
        World world;
        TestAirfield field;
        field.Place(type, {0, 0, 100});
        Pilot pilot(field, false);
        while (pilot.Fly()) world.Step(Time::step);
        state.counters["take-off m"] = pilot.liftOffAt - 100;
        state.counters["at m/s"] = pilot.liftOffSpeed;
        state.counters["touchdown m/s"] = pilot.touchdownSpeed;
        state.counters["sinks m/s"] = -field.a->VerticalLandingSpeed;
        state.counters["landing m"] = pilot.stoppedAt - pilot.touchdownAt;
    }
}
const bool all = [] {
    std::map<std::string, AircraftFigures> types;
    Resources::Read("AircraftFigures", types);
    for (auto& [type, figures] : types)
        benchmark::RegisterBenchmark(("a circuit: with the " + type + " < 150 ms").c_str(), Circuit, type)->Unit(benchmark::kMillisecond)->Iterations(1);
    return true;
}();
}  // namespace
