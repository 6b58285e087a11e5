// What the UI framework may cost: showing a page of 200 widgets under one frame (16 ms) after its first load, and 1,000 playing
// animators under 1 ms a frame.
#include "ui/animators/scale_animator.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

#include <benchmark/benchmark.h>

namespace game {

// Gives each benchmark a world with a UI context. The world is declared first, so it stands before
// the context is asked for and goes last, after the reference to the UI manager.
struct Stage {
    World world;
    Ref<UIManager> ui;
    Stage() {
        ApplicationContext::MakeSureOfCurrent();
        ApplicationContext::current()->SetContextReferences(Instantiate("UI/AppContextReferences"));
        ui = ApplicationContext::current()->ui();
        world.Step(1.0f / 60);
    }
};

static void ShowPageOf200Widgets(benchmark::State& state) {
    Stage stage;
    std::string rows;
    // Text and template are made once, before the clock runs; the rounds only make pages from
    // them.
    for (int i = 0; i < 200; ++i)
        rows += R"({"template": "UI/Blocks/ButtonBlue", "components": [{"type": "Caption", "text": "Gate )" + std::to_string(i) + "\"}]},";
    LoadTemplate("UI/Big", R"({"name": "Big", "components": [{"type": "RectTransform", "size": [1800, 1000]},
        {"type": "GridLayout", "cellSize": [170, 48]}, {"type": "UIContent"}], "children": [)" + rows + "]}");
    for (auto _ : state) {
        // Each round pushes the same template again, so duplicates have to be accepted.
        stage.ui->PushNewPageFromTemplate("Big", Duplicates::Accept);
        stage.world.Step(1.0f / 60);
        state.PauseTiming();
        for (int i = 0; i < 30; ++i) stage.world.Step(1.0f / 60);        // until the old one has gone
        state.ResumeTiming();
    }
}
BENCHMARK(ShowPageOf200Widgets)->Name("a page of 200 widgets loaded and shown < 4 ms")->Unit(benchmark::kMillisecond);

static void Play1000Animators(benchmark::State& state) {
    Stage stage;
    for (int i = 0; i < 1000; ++i) {
        Node& n = Node::Make("Pulse", stage.ui->GetParent(true, 1)->node);
        auto& rect = n.Add<RectTransform>();
        auto& pulse = n.Add<ScaleAnimator>();
        // This node comes from code and not from a template, so its animator gets the rectangle by
        // hand.
        pulse.m_rectTransf = &rect;
        pulse.Set(Vec3(0.9f), Vec3(1), 1);
        // The timed loop only steps the world and starts nothing again: it relies on this loop
        // type to keep the animators at work.
        pulse.StartAnimationFromBeginning(UISceneAnimator::LoopType::PING_PONG);
    }
    for (auto _ : state) stage.world.Step(1.0f / 60);
}
BENCHMARK(Play1000Animators)->Name("1,000 animators playing < 0.1 ms")->Unit(benchmark::kMillisecond);

}  // namespace game
