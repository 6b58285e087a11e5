// The player's airplane with all that it carries: one physics step, and a circuit with each type, whose figures stand behind its time.
#include "../aircraft/pilot.h"
#include "aircraft/types/aircraft_figures.h"

#include <benchmark/benchmark.h>
using namespace game;

namespace {
void OneStep(benchmark::State& state, bool flies) {
    World world;
    TestAirfield field;
    for (int i = 0; i < 300; ++i) TestAirfield::Box("house", {200 + float(i % 10) * 60, 10, float(i / 10) * 100}, {40, 20, 40});
    if (flies) field.PlaceInTheAir("A320", {0, 2000, 0}, 120), field.Hold(0, 120); else field.Place("A320", {0, 0, 100});
    world.Step(Time::step);
    Aircraft& a = *field.a;
    for (auto _ : state) {
        if (!flies && (field.At().z > 3000 || a.RigidBody->velocity.z < 30)) a.SetPosition({0, field.high, 100}), a.node->SetRotation(Quat(1, 0, 0, 0)), a.RigidBody->velocity = {0, 0, 50};
        world.Step(Time::step);
    }
}
BENCHMARK_CAPTURE(OneStep, rolls, false)->Name("an A320 with all its systems rolls for one physics step")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(OneStep, flies, true)->Name("an A320 with all its systems flies for one physics step")->Unit(benchmark::kMicrosecond);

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
        benchmark::RegisterBenchmark(("a circuit with the " + type).c_str(), Circuit, type)->Unit(benchmark::kMillisecond)->Iterations(1);
    return true;
}();
}  // namespace
