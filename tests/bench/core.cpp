// What a frame asks of the core, in quantities that no frame of the game reaches.
#include "engine/core/json.h"
#include "engine/core/spare_time.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

#include <benchmark/benchmark.h>
using namespace engine;

namespace {
// The memory of what was destroyed comes back little by little, in the spare time of some frames: here at once.
void GiveBack(World& world) {
    // The share is global, so it is put back afterwards: the steps that are measured must run with
    // the usual one. Callers stop the clock before they come here.
    SpareTime::share = 1;
    world.Step(0);
    SpareTime::share = SpareTime::Usual;
}

// Counts in three ways, one for each path under test: OnUpdate through the world's step, Count as
// an event's handler, and Wait as a routine.
struct Counter : Component {
    int count = 0;
    void OnUpdate() override { ++count; }
    void Count(int n) { count += n; }
    // Never ends by itself, so the 2,000 routines started below are all still waiting in each
    // frame that is timed.
    Routine Wait() { for (;;) { co_await NextFrame(); ++count; } }
    FIELDS(count)
};
COMPONENT(Counter)

void UpdateComponents(benchmark::State& state) {
    World world;
    for (int i = 0; i < 20'000; ++i) Node::Make("n").Add<Counter>();
    // One step ahead of the loop, so that what new components need only once is not timed.
    world.Step(0);
    for (auto _ : state) world.Step(0);
}
BENCHMARK(UpdateComponents)->Name("20,000 components updated < 160 us")->Unit(benchmark::kMicrosecond);

void RaiseEvents(benchmark::State& state) {
    World world;
    Event<int> event;
    for (int i = 0; i < 3; ++i) event.Add(&Node::Make("n").Add<Counter>(), &Counter::Count);
    for (auto _ : state) for (int i = 0; i < 10'000; ++i) event(i);
}
BENCHMARK(RaiseEvents)->Name("10,000 events raised to 3 handlers < 280 us")->Unit(benchmark::kMicrosecond);

void ReadReferences(benchmark::State& state) {
    World world;
    std::vector<Ref<Counter>> refs;
    for (int i = 0; i < 1'000; ++i) refs.push_back(&Node::Make("n").Add<Counter>());
    for (auto _ : state) {
        int sum = 0;
        // 100 passes over 1,000 references. Each is tested and then followed, so both are in the
        // figure.
        for (int i = 0; i < 100; ++i) for (auto& ref : refs) if (ref) sum += ref->count;
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(ReadReferences)->Name("100,000 references read < 230 us")->Unit(benchmark::kMicrosecond);

void ResumeRoutines(benchmark::State& state) {
    World world;
    auto& counter = Node::Make("n").Add<Counter>();
    for (int i = 0; i < 2'000; ++i) counter.StartRoutine(counter.Wait());
    // The counter is itself updated too, so a step adds 2,001 to its count: one for OnUpdate and
    // one for each routine.
    for (auto _ : state) world.Step(0);
}
BENCHMARK(ResumeRoutines)->Name("2,000 routines resumed < 200 us")->Unit(benchmark::kMicrosecond);

// ---- templates and records ------------------------------------------------------------------------------------------------
struct Row : Component {
    Ref<Node> title, button;
    std::string text;
    std::vector<int> values;
    FIELDS(title, button, text, values)
};
COMPONENT(Row)

void InstantiateRows(benchmark::State& state) {
    World world;
    // The root has a Row, Title a Counter, Button a Counter and a second Row: 3 nodes and 4
    // components. It is loaded once, so the loop times the instantiating without the loading.
    LoadTemplate(
        "Row", R"({"components": [{"type": "Row", "title": "@Title", "button": "@Button", "text": "A row of a list", "values": [1, 2, 3]}],
                            "children": [{"name": "Title", "components": [{"type": "Counter"}]}, {"name": "Button", "components": [{"type": "Counter"}, {"type": "Row"}]}]})");
    for (auto _ : state) {
        Node& list = Node::Make("list");
        for (int i = 0; i < 1'000; ++i) Instantiate<Row>("Row", &list);
        // Clearing up is not timed, but it is done in each round so that memory does not pile up
        // over the iterations.
        state.PauseTiming();
        list.Destroy();
        GiveBack(world);
        state.ResumeTiming();
    }
    ClearTemplates();
}
BENCHMARK(InstantiateRows)->Name("1,000 rows of 3 nodes and 4 components instantiated < 2000 us")->Unit(benchmark::kMicrosecond);

void DestroyRows(benchmark::State& state) {
    World world;
    for (auto _ : state) {
        state.PauseTiming();
        Node& list = Node::Make("list");
        // Each round needs a new list, as clearing uses it up: 5,000 rows with a button each make
        // 10,000 nodes and 5,000 components.
        for (int i = 0; i < 5'000; ++i) Node::Make("button", &Node::Make("row", &list)).Add<Counter>();
        world.Step(0);
        state.ResumeTiming();
        list.Clear();
        // Timed together with Clear, so that whatever it leaves to the next frame is counted as
        // well.
        world.Step(0);
        state.PauseTiming();
        list.Destroy();
        GiveBack(world);
        // The clock must run again when the round ends: the pause at the top of the loop, and the
        // library's own stop after the last round, expect it running.
        state.ResumeTiming();
    }
}
BENCHMARK(DestroyRows)->Name("5,000 rows cleared from a list < 4000 us")->Unit(benchmark::kMicrosecond);

struct Leg { std::string from, to; int minutes = 0; float distance = 0; bool night = false; FIELDS(from, to, minutes, distance, night) };
std::string Legs() {
    std::vector<Leg> legs;
    // The values vary so that numbers, fractions and both truth values are written: leg 3 has 3
    // minutes, a distance of about 1.11 and night set.
    for (int i = 0; i < 20'000; ++i) legs.push_back({"LIRF", "EDDM", i, float(i) * 0.37f, i % 3 == 0});
    return ToJson(legs);
}
void ReadRecords(benchmark::State& state) {
    const std::string text = Legs();
    for (auto _ : state) {
        std::vector<Leg> legs;
        FromJson(text, legs);
        benchmark::DoNotOptimize(legs);
    }
    // Lets the library show bytes per second beside the time.
    state.SetBytesProcessed(int64_t(state.iterations() * text.size()));
}
BENCHMARK(ReadRecords)->Name("20,000 records read < 20000 us")->Unit(benchmark::kMicrosecond);

void WriteRecords(benchmark::State& state) {
    std::vector<Leg> legs;
    FromJson(Legs(), legs);
    for (auto _ : state) benchmark::DoNotOptimize(ToJson(legs));
}
BENCHMARK(WriteRecords)->Name("20,000 records written < 10000 us")->Unit(benchmark::kMicrosecond);
}  // namespace
