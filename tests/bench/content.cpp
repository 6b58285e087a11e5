/*
 * Times the reading of the game's own content: the meshes of one airliner, and a large picture of
 * the ground, first decoded and then packed. The meshes are read from their files inside the timed
 * loop, so the disk or its cache counts there. The picture's file is read once beforehand, so only
 * the work on it is timed.
 */
#include "engine/draw/mesh.h"
#include "engine/draw/texture.h"
#include "engine/files/files.h"

#include <benchmark/benchmark.h>

using namespace engine;

// What is read while one flies: in the background, but a phone has few processors for that.
static void ReadAirliner(benchmark::State& state) {
    std::vector<std::string> files;
    const std::string folder = Files::Program() + "/content/Models/Airliner";
    for (auto& name : Files::List(folder)) if (name.ends_with(".mesh")) files.push_back(folder + '/' + name);
    for (auto _ : state) for (auto& file : files) {
        Mesh mesh;
        // A file that cannot be read is passed on as empty text, leaving it to ReadPacked to
        // refuse it; the error then names the file.
        if (!mesh.ReadPacked(Files::Read(file).value_or(""))) return state.SkipWithError(file.c_str());
    }
}
BENCHMARK(ReadAirliner)->Name("All meshes of an airliner read < 7 ms")->Unit(benchmark::kMillisecond);

static void ReadPicture(benchmark::State& state) {
    const std::string file = Files::Read(Resources::File("World/Ground/europe", "jpg")).value_or("");
    for (auto _ : state) if (!Texture::Decode(file)) return state.SkipWithError("no picture");
}
BENCHMARK(ReadPicture)->Name("A picture of 2,048 x 2,048 read < 60 ms")->Unit(benchmark::kMillisecond);
static void PackPicture(benchmark::State& state) {
    const auto picture = Texture::Decode(Files::Read(Resources::File("World/Ground/europe", "jpg")).value_or(""));
    for (auto _ : state) benchmark::DoNotOptimize(PackedPicture(*picture, true));
}
BENCHMARK(PackPicture)->Name("And packed for the card < 170 ms")->Unit(benchmark::kMillisecond);
