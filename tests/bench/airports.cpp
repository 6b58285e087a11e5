// What an airport's traffic costs: a way over the largest one, and thirty airplanes that taxi there.
#include "../flight/ground/airport_test.h"

#include <benchmark/benchmark.h>
using namespace game;

namespace {
std::string Largest() {
    RW_Main::Init();
    std::string largest;
    size_t most = 0;
    for (auto& airport : RW_Main::ManagedAirports)
        if (const size_t points = LiveAirport::Plan(airport->Ident).points.size(); points > most) {
            most = points;
            largest = airport->Ident;
        }
    return largest;
}

void FindsTheWay(benchmark::State& state) {
    World world;
    LiveAirport airport(Largest());
    const std::string runway = airport.plan.runways.back().ways[0].ident;
    size_t gate = 0;
    for (auto _ : state) {
        const auto& from = *airport.ways->TaxiGates[gate++ % (airport.ways->TaxiGates.size() - 2)];
        benchmark::DoNotOptimize(airport.ways->GetTakeoffPath(runway, from.Position));
    }
    state.counters["points"] = double(airport.plan.points.size());
}
BENCHMARK(FindsTheWay)->Name("a way over the largest airport < 2 us")->Unit(benchmark::kMicrosecond);

void Taxi(benchmark::State& state) {
    World world;
    LiveAirport airport(Largest());
    std::vector<Ref<AircraftAgent>> all;
    auto fill = [&] {
        std::erase(all, nullptr);
        for (int i = 0; i < 500 && all.size() < 34; ++i) {
            AircraftAgent& agent = airport.Airplane();
            const auto status = i % 4 ? AircraftAgent::Status::TAKEOFF : AircraftAgent::Status::LANDING;
            const std::string& runway = airport.plan.runways[size_t(i) % airport.plan.runways.size()].ways[0].ident;
            if (agent.StartAINavFromRandomPoint(
                    airport.Flight(RW_FlightState::TAXI_START, runway), status, [&agent](TaxiwayPointRef) { agent.node->Destroy(); }))
                all.push_back(&agent);
            else agent.node->DestroyNow();
        }
        std::erase(Level::ActiveLevel->OtherAirplanes, nullptr);         // as the game does
    };
    double mean = 0;
    int step = 0;
    for (auto _ : state) {
        if (step++ % 60 == 0) {                        // who has arrived is replaced
            state.PauseTiming();
            fill();
            state.ResumeTiming();
        }
        mean += double(all.size());
        world.Step(Time::step);
    }
    state.counters["airplanes"] = mean / double(state.iterations());
}
BENCHMARK(Taxi)->Name("thirty airplanes taxi for one physics step < 40 us")->Unit(benchmark::kMicrosecond)->Iterations(6000);
}  // namespace
