#include "engine/files/files.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"

#include <benchmark/benchmark.h>
#include <filesystem>
using namespace engine;

// One second of music, decoded and mixed. To stay under 10 ms, 1 % of a core.
static void SecondOfMusic(benchmark::State& state) {
    auto folder = std::filesystem::temp_directory_path() / "flight-bench";
    std::filesystem::create_directories(folder);
    std::string make = "sox -V1 -n -r 48000 -c 2 -b 16 -t wav - synth 30 pluck A2 synth 30 sine mix 440 | opusenc --quiet --bitrate 96 - " +
        (folder / "music.opus").string();
    if (std::system(make.c_str()) != 0) return state.SkipWithError("sox and opusenc are missing");
    Resources::AddFolder(folder.string());
    Speakers::overheard = [](const float*, size_t) {};                   // else nothing is decoded
    World world;
    auto& source = Node::Make("radio").Add<AudioSource>();
    source.node->Add<AudioListener>();
    source.clip = Resources::Load<AudioClip>("music");
    source.loop = true;
    source.Play();
    Time::unscaledDt = 1.0f / 60;
    for (int i = 0; i < 120; ++i) Speakers::Step();   // the first pieces ahead
    for (auto _ : state) for (int i = 0; i < 60; ++i) Speakers::Step();
    Speakers::overheard = nullptr;
    std::filesystem::remove_all(folder);
}
BENCHMARK(SecondOfMusic)->Name("a second of music < 10 ms")->Unit(benchmark::kMillisecond);

// A second of an airport: 100 loops around the listener. Ours is the work on the main thread; the mixing goes on beside the game.
static void SecondOfAirport(benchmark::State& state) {
    World world;
    Node::Make("ears").Add<AudioListener>();
    auto clip = Resources::Load<AudioClip>("Audio/TyresSkid");
    if (!clip) return state.SkipWithError("there is no content");
    std::vector<Node*> planes;
    for (int i = 0; i < 100; ++i) {
        auto& source = Node::Make("plane").Add<AudioSource>();
        source.clip = clip;
        source.loop = source.placed = true;
        source.Play();
        planes.push_back(source.node);
    }
    int frame = 0;
    for (auto _ : state) {
        for (int i = 0; i < 60; ++i) {
            ++frame;
            for (size_t p = 0; p < planes.size(); ++p)
                planes[p]->SetPosition({std::sin(float(frame) * 0.01f + float(p)) * 200, 0, float(p) * 5});
            world.Step(1.0f / 60);
        }
    }
}
BENCHMARK(SecondOfAirport)->Name("a second of 100 placed sounds, mixed < 30 ms")->Unit(benchmark::kMillisecond);
