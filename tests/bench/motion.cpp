#include "engine/motion/tween.h"
#include "engine/scene/world.h"

#include <benchmark/benchmark.h>
using namespace engine;

// To stay far below 1 ms.
static void ThousandTweens(benchmark::State& state) {
    World world;
    for (int i = 0; i < 1000; ++i) {
        Node& n = Node::Make("n");
        Tweens::Position(&n, {1, 2, 3}, 1).SetLoops(-1, Tween::ThereAndBack).SetEase(Ease(i % 4));
    }
    Time::unscaledDt = 0.016f;
    for (auto _ : state) {
        ++Time::frame;
        Tweens::Step();
    }
}
BENCHMARK(ThousandTweens)->Name("1,000 tweens")->Unit(benchmark::kMicrosecond);
