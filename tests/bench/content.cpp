#include "engine/draw/mesh.h"
#include "engine/files/files.h"

#include <benchmark/benchmark.h>

using namespace engine;

// What is read while one flies: in the background, but a phone has few processors for that.
static void ReadAirport(benchmark::State& state) {
    std::vector<std::string> files;
    for (auto* part : {"Buildings", "Ground", "Lights", "Signs"}) files.push_back(Resources::File(std::string("Airports/KDFW/") + part, "mesh"));
    for (auto _ : state) for (auto& file : files) {
        Mesh mesh;
        if (!mesh.ReadPacked(Files::Read(file).value_or(""))) return state.SkipWithError(file.c_str());
    }
}
BENCHMARK(ReadAirport)->Name("The meshes of the largest airport read")->Unit(benchmark::kMillisecond);

static void ReadPicture(benchmark::State& state) {
    const std::string file = Files::Read(Resources::File("World/Ground/europe", "png")).value_or("");
    for (auto _ : state) if (!Texture::Decode(file)) return state.SkipWithError("no picture");
}
BENCHMARK(ReadPicture)->Name("A picture of 2,048 x 2,048 read")->Unit(benchmark::kMillisecond);
