/*
 * Times what the renderer does on the processor for a page of 2,000 widgets. Page makes one Paint
 * and one batch for each widget, and Draw hands all batches to the renderer as one frame. The
 * three benchmarks differ in what happens between frames: nothing, a new place for each widget, or
 * each Paint marked as changed. Compared with the still page, they show what moving and changing
 * cost.
 */
#include "engine/draw/paint.h"
#include "engine/draw/renderer.h"
#include "idle_card.h"

#include <benchmark/benchmark.h>

using namespace engine;

// 2,000 widgets: half of them keys with lip, shadow and edge, half of them texts of a dozen letters.
namespace {
struct Page {
    // Made in full size at once: the batches point into this vector, so it must not grow, nor the
    // page be copied.
    std::vector<Paint> paints = std::vector<Paint>(2000);
    std::vector<Renderer::Batch> batches;
    Vec2 size{1920, 1080};

    Page() {
        OpenIdleWindow();
        TextLayout text;
        for (uint32_t i = 0; i < 12; ++i) text.glyphs.push_back({40 + i, 0, 32, {float(i) * 18, -28}, 0, i, false});
        for (size_t i = 0; i < paints.size(); ++i) {
            BoxLook key{.top = Color("#2567D6"),
                .bottom = Color("#184DB2"),
                .radius = 24,
                .lip = 8,
                .lipColor = Color("#0E2F75"),
                .topEdge = 2,
                .shadow = {0, 18},
                .shadowBlur = 26,
                .shadowColor = Color("#03081680")};
            // Texts and boxes take turns, so the kind of widget changes from each batch to the
            // next.
            if (i % 2) paints[i].Text(text, {0, 0}, Color());
            else paints[i].Box({{0, 0}, {200, 88}}, key);
            batches.push_back({&paints[i], Mat4(1), Color(), {{0, 0}, size}});
            Move(i, float(i));
        }
    }
    void Move(size_t i, float by) {
        // The remainders keep each widget's origin on the page: 50 gives x = 1,850 - 1,700 = 150
        // and y = 650. While all are moving, each widget takes the place that the next one had a
        // frame before.
        batches[i].transform[3] = {std::fmod(by * 37, 1700.0f), std::fmod(by * 13, 1000.0f), 0, 1};
    }
    void Draw() {
        Renderer::Get()->Begin();
        Renderer::Get()->Draw2D(batches, size, {{0, 0}, {1920, 1080}});
    }
};
}  // namespace

static void DrawStill(benchmark::State& state) {
    Page page;
    for (auto _ : state) page.Draw();
}
static void DrawAllMoving(benchmark::State& state) {
    Page page;
    float time = 0;
    for (auto _ : state) {
        time += 1;
        for (size_t i = 0; i < page.batches.size(); ++i) page.Move(i, float(i) + time);
        page.Draw();
    }
}
static void DrawAllChanged(benchmark::State& state) {
    Page page;
    for (auto _ : state) {
        for (Paint& p : page.paints) p.Changed();
        page.Draw();
    }
}
BENCHMARK(DrawStill)->Name("2,000 still widgets drawn < 120 us")->Unit(benchmark::kMicrosecond);
BENCHMARK(DrawAllMoving)->Name("2,000 moving widgets drawn < 180 us")->Unit(benchmark::kMicrosecond);
BENCHMARK(DrawAllChanged)->Name("2,000 changed widgets drawn < 2000 us")->Unit(benchmark::kMicrosecond);
