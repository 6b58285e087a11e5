#include "engine/text/format.h"
#include "engine/text/layout.h"

#include <benchmark/benchmark.h>
#include <limits>

namespace engine {
namespace {

void FormatCounter(benchmark::State& state) {
    const char* patterns[] = {"{0:N0}", "{0:00}:{1:00}", "{0:0.0} kn", "{0} of {1}"};
    for (auto _ : state) for (int i = 0; i < 10'000; ++i) benchmark::DoNotOptimize(Format(patterns[i & 3], i * 1.1f, i));
}
BENCHMARK(FormatCounter)->Name("10,000 formats < 10 ms")->Unit(benchmark::kMillisecond);

constexpr Vec2 Room{400, std::numeric_limits<float>::infinity()};

// Texts that were never seen before, as when a page opens.
void LayoutCold(benchmark::State& state) {
    int number = 0;
    for (auto _ : state)
        for (int i = 0; i < 1'000; ++i) benchmark::DoNotOptimize(LayOut("Boarding closes " + std::to_string(++number), {}, Room));
}
BENCHMARK(LayoutCold)->Name("1,000 new labels < 30 ms")->Unit(benchmark::kMillisecond);

void LayoutWarm(benchmark::State& state) {
    std::vector<std::string> texts;
    for (int i = 0; i < 1'000; ++i) texts.push_back("Boarding closes " + std::to_string(i));
    TextStyle style;
    for (auto _ : state) for (auto& text : texts) benchmark::DoNotOptimize(LayOut(text, style, Room));
}
BENCHMARK(LayoutWarm)->Name("1,000 labels again < 0.3 ms")->Unit(benchmark::kMillisecond);

void LayoutWrapped(benchmark::State& state) {
    int number = 0;
    for (auto _ : state)
        for (int i = 0; i < 100; ++i)
            benchmark::DoNotOptimize(
                LayOut("Die Generalüberholung der Triebwerke dauert 6 Stunden. Der Flugbetrieb läuft weiter. " + std::to_string(++number),
                    {}, Room));
}
BENCHMARK(LayoutWrapped)->Name("100 new texts of four lines < 6 ms")->Unit(benchmark::kMillisecond);

void Pictures(benchmark::State& state) {
    auto layout = LayOut("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz", {}, Vec2(std::numeric_limits<float>::infinity()));
    for (auto _ : state) for (auto& g : layout->glyphs) benchmark::DoNotOptimize(Rasterize(g.face, g.index, 32));
}
BENCHMARK(Pictures)->Name("52 pictures of glyphs < 0.6 ms")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
