#include "engine/ui_kit.h"
#include "idle_card.h"

#include <benchmark/benchmark.h>

using namespace engine;

// 1,000 keys of the shared blocks, each a box with a text: 2,000 widgets on screen.
namespace {
struct KeyPage {
    World world;
    std::vector<RectTransform*> keys;

    explicit KeyPage(int count = 1000) {
        OpenIdleWindow();
        Node& canvas = Node::Make("Canvas");
        canvas.Add<Canvas>();
        canvas.Add<Raycaster>();
        for (int i = 0; i < count; ++i) {
            Node& key = Instantiate("UI/Blocks/ButtonYellow", &canvas);
            key.Get<Caption>()->SetText("Gate " + std::to_string(i));
            keys.push_back(key.Rectangle());
            keys.back()->SetAnchoredPosition({float(i % 40) * 40 - 800, float(i / 40) * 40 - 500});
        }
        world.Step(0.02f);
        world.Step(0.02f);
    }
    ~KeyPage() { ClearTemplates(); }
    void Frame() {
        UI::LayOut();
        Renderer::Get()->Begin();
        UI::Draw();
    }
};
}  // namespace

static void UIStill(benchmark::State& state) {
    KeyPage page;
    for (auto _ : state) page.Frame();
    if (UI::counts.laidOut || UI::counts.rebuilt) state.SkipWithError("a still page must not be worked on");
}
static void UIAllMoving(benchmark::State& state) {
    KeyPage page;
    float by = 0.25f;
    for (auto _ : state) {
        for (auto* key : page.keys) key->SetAnchoredPosition(key->AnchoredPosition() + by);
        by = -by;
        page.Frame();
    }
    if (UI::counts.laidOut || UI::counts.rebuilt) state.SkipWithError("moving is not building");
}
static void UIAllResized(benchmark::State& state) {
    KeyPage page;
    float by = 1;
    for (auto _ : state) {
        for (auto* key : page.keys) key->SetSizeDelta(key->SizeDelta() + Vec2(by, 0));
        by = -by;
        page.Frame();
    }
}
static void UIOneTimerTicks(benchmark::State& state) {
    KeyPage page;
    int second = 0;
    for (auto _ : state) {
        page.keys[0]->node->Get<Caption>()->SetText(TimerText::Write(++second % 3600));
        UI::LayOut();
        UI::Sheets();                                 // the card that does nothing takes no part of a picture
    }
}
// A page of 200 widgets comes and goes.
static void UIShowPage(benchmark::State& state) {
    KeyPage page(0);
    for (auto _ : state) {
        Node& shown = Node::Make("Page", page.world.Roots().front());
        for (int i = 0; i < 100; ++i) Instantiate("UI/Blocks/ButtonBlue", &shown).Get<Caption>()->SetText("Gate " + std::to_string(i));
        page.world.Step(0.02f);
        shown.Destroy();
    }
}
static void UITouch(benchmark::State& state) {
    KeyPage page;
    for (auto _ : state) benchmark::DoNotOptimize(EventSystem::Raycast({960, 540}));
}
BENCHMARK(UIStill)->Name("a frame of 2,000 still widgets < 120 us")->Unit(benchmark::kMicrosecond);
BENCHMARK(UIAllMoving)->Name("2,000 widgets moved < 2000 us")->Unit(benchmark::kMicrosecond);
BENCHMARK(UIAllResized)->Name("2,000 widgets resized < 8000 us")->Unit(benchmark::kMicrosecond);
BENCHMARK(UIOneTimerTicks)->Name("one timer of 2,000 widgets ticks < 1500 us")->Unit(benchmark::kMicrosecond);
BENCHMARK(UIShowPage)->Name("a page laid out < 3000 us")->Unit(benchmark::kMicrosecond);
BENCHMARK(UITouch)->Name("a finger looked up < 100 us")->Unit(benchmark::kMicrosecond);
