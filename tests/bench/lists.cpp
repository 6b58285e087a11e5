/*
 * Measures a recycling list in three states: at rest, thrown to and fro, and set up anew. Each
 * benchmark builds a LongList, which opens the idle window and joins canvas, pattern row, adapter
 * and layout; the timed loops then only move or set up that list and step the world. The number
 * after "< " in a benchmark's name is compared with its result as it stands, so it has to be in
 * the benchmark's own unit.
 */
#include "engine/ui_kit.h"
#include "layouts/adapters/list_adapters.h"
#include "layouts/dynamic_layout.h"
#include "idle_card.h"

#include <benchmark/benchmark.h>

using namespace game;

// 500 keys with a text, in a list as high as the screen.
namespace {
struct BenchRow : Component, ISetupable<int> {
    void Setup(const int& number) override { node->Get<Caption>()->SetText("Flight " + std::to_string(number)); }
};
COMPONENT(BenchRow)

struct LongList {
    World world;
    RectTransform* rows;
    Ref<DynamicLayout> list;
    std::shared_ptr<UniformListAdapter<int>> adapter;
    explicit LongList(int count) {
        OpenIdleWindow();
        Node& canvas = Node::Make("Canvas");
        canvas.Add<Canvas>();
        canvas.Add<Raycaster>();
        Node& row = Instantiate("UI/Blocks/ButtonQuiet", &canvas);
        row.Add<BenchRow>();
        // The row is only the pattern that the adapter gets; inactive, it takes no part in the
        // timed frames itself.
        row.SetActive(false);
        Node& view = Instantiate("UI/Blocks/RecycleList", &canvas);
        view.Rectangle()->SetSizeDelta({1064, 1000});
        list = view.GetBelow<DynamicLayout>();
        rows = list->node->Rectangle();
        std::vector<int> numbers(static_cast<size_t>(count));
        for (int i = 0; i < count; ++i) numbers[size_t(i)] = i;
        adapter = std::make_shared<UniformListAdapter<int>>(row, numbers);
        list->Setup(adapter);
        // Four frames before the clock runs, so that the first layout isn't in the results.
        for (int i = 0; i < 4; ++i) world.Step(0.02f);
    }
    ~LongList() { ClearTemplates(); }
};
}  // namespace

// A fast throw: 60 units a frame, so that a row comes in every second one.
static void ListScrolls(benchmark::State& state) {
    LongList page(int(state.range(0)));
    float by = 60;
    for (auto _ : state) {
        const float at = page.rows->AnchoredPosition().y + by;
        // The turn takes effect one frame later: coming from 0 with -60, the list is still put at
        // -60, and the next frame brings it back to 0. The 1000 is the height given to the view
        // above.
        if (at < 0 || at > page.rows->Size().y - 1000) by = -by;
        page.rows->SetAnchoredPosition({0, at});
        page.world.Step(0.016f);
    }
}
static void ListRests(benchmark::State& state) {
    LongList page(500);
    for (auto _ : state) page.world.Step(0.016f);
}
static void ListSetUp(benchmark::State& state) {
    LongList page(500);
    for (auto _ : state) {
        page.list->Setup(page.adapter);
        // Timed too, so that what Setup leaves for the next frame counts.
        page.world.Step(0.016f);
    }
}
BENCHMARK(ListRests)->Name("a frame of a list of 500 rows at rest < 4 us")->Unit(benchmark::kMicrosecond);
BENCHMARK(ListScrolls)->Name("a frame of a list that scrolls < 300 us, rows")->Arg(500)->Arg(10'000)->Unit(benchmark::kMicrosecond);
BENCHMARK(ListSetUp)->Name("500 rows set up anew < 150 us")->Unit(benchmark::kMicrosecond);
