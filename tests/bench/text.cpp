#include "engine/text/format.h"

#include <benchmark/benchmark.h>

namespace engine {
namespace {

void FormatCounter(benchmark::State& state) {
    const char* patterns[] = {"{0:N0}", "{0:00}:{1:00}", "{0:0.0} kn", "{0} of {1}"};
    for (auto _ : state) for (int i = 0; i < 10'000; ++i) benchmark::DoNotOptimize(Format(patterns[i & 3], i * 1.1f, i));
}
BENCHMARK(FormatCounter)->Name("10,000 formats")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
