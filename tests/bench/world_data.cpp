// The world's database: how quickly it is there, how quickly its flights move. And a picture of all of it, build/world-map.png, to look at.
#include "world/map/map_move.h"
#include "world/rw_main.h"
#include "world/schedule/flight_stats_file_manager.h"
#include "world/schedule/timetable.h"
#include "world/terrain/earth.h"
#include "world/terrain/world_map.h"

#include <benchmark/benchmark.h>
#include <filesystem>

using namespace game;

namespace {
struct Home {                                          // the player's folder, empty at first
    std::string folder = (std::filesystem::temp_directory_path() / "flight-bench").string();
    Home() { Files::SetHome(folder); }
    ~Home() { std::filesystem::remove_all(folder); }
};

void Load(World& world) {
    bool loaded = false;
    RW_Main::InitializationSuccess.Once(nullptr, [&] { loaded = true; });
    RW_Main::initialized = false;
    RW_Main::InitAsync();
    while (!loaded) world.Step(0.001f);
}

// As after a new start of the program: nothing is in memory, and the day's schedules are there or not.
void LoadWorld(benchmark::State& state) {
    Home home;
    for (auto _ : state) {
        state.PauseTiming();
        if (state.range(0)) std::filesystem::remove_all(home.folder);
        auto world = std::make_unique<World>();
        for (std::shared_ptr<Asset> asset :
            {std::shared_ptr<Asset>(RW_Main::MapStaticData), std::shared_ptr<Asset>(RW_Main::AirportStaticData),
                std::shared_ptr<Asset>(RW_Main::AircraftStaticData), std::shared_ptr<Asset>(RW_Main::AirlineStaticData)})
            if (asset) Resources::Release(asset);
        for (auto& airport : RW_Main::ManagedAirports) if (airport->AirportDetail) Resources::Release(airport->AirportDetail);
        state.ResumeTiming();
        Load(*world);
        state.PauseTiming();
        world.reset();
        state.ResumeTiming();
    }
    state.counters["flights"] = double(RW_Main::LoadedFlights.size());
}
BENCHMARK(LoadWorld)
    ->Name("The world's database loaded < 250 ms, 1 with schedules fetched first")
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond);

void RefreshFlights(benchmark::State& state) {
    World world;
    RW_Main::initialized = false;
    RW_Main::Init();
    for (auto& [hash, flight] : RW_Main::LoadedFlights) flight->Initialize();
    for (auto _ : state) for (auto& [hash, flight] : RW_Main::LoadedFlights) flight->RefreshFlightStatus();
    state.counters["flights"] = double(RW_Main::LoadedFlights.size());
}
BENCHMARK(RefreshFlights)->Name("All flights of the day brought up to date < 2500 us")->Unit(benchmark::kMicrosecond);

void WriteSchedule(benchmark::State& state) {
    const auto now = DateTime::Of(2024, 3, 7, 12, 0, 0, DateTime::Utc);
    for (auto _ : state) benchmark::DoNotOptimize(Timetable::Get().UnderWay(now, now.AddSeconds(6 * 3600)));
}
BENCHMARK(WriteSchedule)->Name("Schedule of six hours written")->Unit(benchmark::kMillisecond);

// ---- The picture -----------------------------------------------------------------------------------------------------------------------
class Chart {
public:
    static constexpr int Width = 3200, Height = 2100;

    Chart() : m_pixels(size_t(Width * Height)) {
        auto& earth = Earth::Get();
        for (int y = 0; y < Height; ++y) for (int x = 0; x < Width; ++x) {
            const float longitude = move.LongitudeFromMapX((float(x) + 0.5f) / Width * move.scaleFactor * MapMove::WorldAspect);
            const float latitude = move.LatitudeFromMapY((float(y) + 0.5f) / Height * move.scaleFactor);
            const auto spot = earth.At(WorldMap::CalculatePixelFromLongitude(longitude), WorldMap::CalculatePixelFromLatitude(latitude));
            m_pixels[size_t(y * Width + x)] = spot.water > 0.5f ? Color(0.04f, 0.08f, 0.17f)
                                                                : Color(0.10f, 0.16f, 0.24f) * (1 + spot.height / 2000);
        }
    }
    void Dot(const RW_Coordinate& place, float radius, Color colour) { Dot(At(place), radius, colour); }
    void Line(const RW_Coordinate& from, const RW_Coordinate& to, Color colour) {
        Vec2 a = At(from), b = At(to);
        if (std::abs(a.x - b.x) > Width / 2) b.x += std::copysign(float(Width), a.x - b.x);
        const int steps = int(glm::distance(a, b)) + 1;
        for (int i = 0; i <= steps; ++i) {
            Vec2 p = Lerp(a, b, float(i) / float(steps));
            Blend(int(p.x + Width) % Width, int(p.y), colour);
        }
    }
    void Save(const std::string& file) {
        std::vector<uint32_t> bytes;
        for (auto& pixel : m_pixels) bytes.push_back(Color(std::min(pixel.r, 1.f), std::min(pixel.g, 1.f), std::min(pixel.b, 1.f)).Bytes());
        auto picture = Texture::Make(Width, Height);
        picture->SetPixels(bytes);
        Files::Write(std::filesystem::absolute(file).string(), picture->EncodePng());
    }

private:
    Vec2 At(const RW_Coordinate& place) const {
        return {(move.GetMapXFromLongitude(place.Longitude) / (move.scaleFactor * MapMove::WorldAspect) + 0.5f) * Width,
                (move.GetMapYFromLatitude(place.Latitude) / move.scaleFactor + 0.5f) * Height};
    }
    void Dot(Vec2 at, float radius, Color colour) {
        for (int y = int(at.y - radius); y <= int(at.y + radius + 1); ++y)
            for (int x = int(at.x - radius); x <= int(at.x + radius + 1); ++x)
                Blend((x + Width) % Width, y, colour.WithAlpha(colour.a * Clamp01(radius + 0.5f - glm::distance(at, Vec2(x, y)))));
    }
    void Blend(int x, int y, Color colour) {
        if (y < 0 || y >= Height || x < 0 || x >= Width) return;
        auto& pixel = m_pixels[size_t(y * Width + x)];
        pixel = pixel * (1 - colour.a) + colour * colour.a;
    }
    World m_world;
    MapMove& move = Node::Make("Map").Add<MapMove>();
    std::vector<Color> m_pixels;
};

void PaintMap(benchmark::State& state) {
    for (auto _ : state) {
        Chart chart;
        Time::utc = DateTime::Of(2024, 3, 7, 15, 0, 0, DateTime::Utc);
        RW_Main::initialized = false;
        RW_Main::Init();
        int flying = 0;
        for (auto& [hash, flight] : RW_Main::LoadedFlights) {
            flight->Initialize();
            if (flight->status != RW_FlightState::INFLIGHT) continue;
            ++flying;
            for (size_t i = 1; i < flight->FlightPath.size(); ++i)
                chart.Line(flight->FlightPath[i - 1], flight->FlightPath[i], Color(0.35f, 0.6f, 1, 0.06f));
        }
        for (auto& [hash, flight] : RW_Main::LoadedFlights)
            if (flight->status == RW_FlightState::INFLIGHT) chart.Dot(*flight, 2.2f, Color(1, 0.8f, 0.3f, 0.9f));
        for (auto& airport : RW_Main::AirportStaticData->Airports)
            if (airport->IsImplemented)
                chart.Dot(*airport, airport->IsManaged ? 7.f : 4.5f, airport->IsManaged ? Color(0.3f, 1, 0.6f) : Color(1, 0.45f, 0.6f));
        chart.Save("build/world-map.png");
        state.counters["in the air"] = flying;
    }
}
BENCHMARK(PaintMap)->Name("Picture of the world's flights")->Iterations(1)->Unit(benchmark::kMillisecond);
}  // namespace
