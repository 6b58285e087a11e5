/*
 * Times tweens and animation clips without a window or a canvas. The tweens are stepped alone,
 * with the clock set by hand, while the clips are timed within whole steps of the world.
 */
#include "engine/motion/clip_player.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

#include <benchmark/benchmark.h>
using namespace engine;

// To stay far below 1 ms.
static void ThousandTweens(benchmark::State& state) {
    World world;
    for (int i = 0; i < 1000; ++i) {
        Node& n = Node::Make("n");
        // The eases take turns, 250 tweens for each of the four, so that no single curve decides
        // the result.
        Tweens::Position(&n, {1, 2, 3}, 1).SetLoops(-1, Tween::ThereAndBack).SetEase(Ease(i % 4));
    }
    // World::Step isn't called here, so the time and the frame number are moved on by hand.
    Time::unscaledDt = 0.016f;
    for (auto _ : state) {
        ++Time::frame;
        Tweens::Step();
    }
}
BENCHMARK(ThousandTweens)->Name("1,000 tweens < 120 us")->Unit(benchmark::kMicrosecond);

// Five airliners that fold their gears: 20 clips, all of whose hinges move.
static void TwentyClips(benchmark::State& state) {
    World world;
    for (int i = 0; i < 5; ++i) {
        auto& player = Instantiate("Models/A320").Add<ClipPlayer>();
        player.clips = Resources::Load<ClipSet>("Models/Clips");
        // Leaves before the timed loop; the runner lists the message among its complaints.
        if (!player.clips) return state.SkipWithError("there is no content");
        for (const char* clip : {"gear_f", "gear_r", "gear_l", "flaps04"}) player.Blend(clip, 1e-9f);
    }
    for (auto _ : state) world.Step(1.0f / 60);
    ClearTemplates();
}
BENCHMARK(TwentyClips)->Name("20 clips playing on five airliners < 7 us")->Unit(benchmark::kMicrosecond);
