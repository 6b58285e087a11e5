// What hangs in the air: all of it together to stay below 0.5 ms a frame on a desktop.
#include "engine/draw/particles.h"
#include "engine/draw/trail.h"
#include "engine/scene/world.h"
#include "idle_card.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {
// The world comes first, as the camera's node is made in it. Each benchmark then needs only
// world.Step, which both moves the effects and draws them.
struct Stage {
    World world;
    Stage() {
        OpenIdleWindow(1280, 720);
        Node::Make("Camera").Add<Camera>();
    }
};

void FlyParticles(benchmark::State& state) {
    Stage stage;
    auto smoke = std::make_shared<Material>();
    smoke->shader = "particle";
    smoke->transparent = true;
    for (int i = 0; i < 10; ++i) {
        auto& p = Node::Make("Smoke").Add<ParticleSystem>();
        p.node->SetPosition({i, 0, 50});
        p.material = smoke;
        p.most = 500;
        // No particle dies during the run: at 1/60 s a step that would take 60 million steps. So
        // the number stays at 10 times 500.
        p.lifetime = 1e6f;
        p.startSpeed = 0.01f;
        p.drag = 1;
        p.swirl = 0.01f;
        p.sizeOverLife = Curve::EaseInOut(0, 0, 1, 5);
        p.colorOverLife.alphaKeys = {{0, 0}, {1, 0.1f}, {0.5f, 0.5f}, {0, 1}};
        // Comes after "most" is set, which has to leave room for all 500.
        p.Emit(500);
    }
    for (auto _ : state) stage.world.Step(1.0f / 60);
}
BENCHMARK(FlyParticles)->Name("5,000 particles flying and drawn < 400 us")->Unit(benchmark::kMicrosecond);

void DrawTrails(benchmark::State& state) {
    Stage stage;
    auto white = std::make_shared<Material>();
    white->shader = "trail";
    white->transparent = true;
    std::vector<Node*> tips;
    for (int i = 0; i < 20; ++i) {
        auto& t = Node::Make("Tip").Add<TrailRenderer>();
        t.material = white;
        tips.push_back(t.node);
    }
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        // Each tip moves one unit a frame, so its trail has to follow, and jumps back from 299 to
        // 0 so that it stays within reach of the camera.
        for (size_t i = 0; i < tips.size(); ++i) tips[i]->SetPosition({frame % 300, i, 50});
        stage.world.Step(1.0f / 60);
    }
}
BENCHMARK(DrawTrails)->Name("20 trails following and drawn < 40 us")->Unit(benchmark::kMicrosecond);
}  // namespace
