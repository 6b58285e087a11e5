// Pictures of the hubs' map, to look at after a change of its look:
//     PLACES=places.txt build/dev/tests --gtest_also_run_disabled_tests --gtest_filter='MapGallery*'
// Each line of the file is one: its name, a place, how far one sees from there (half the height in view: 12 to 328), and the hour in UTC.
//     alps | 46.5 8.2 | 42 | 12
#include "../../engine/draw/picture.h"
#include "../database.h"
#include "app/quality.h"
#include "features/world_map/rw_flight_manager.h"

#include <chrono>
#include <ctime>
#include <fstream>
#include <thread>

using namespace game;

struct MapGallery : Database { Unseen window{1280, 720}; };

TEST_F(MapGallery, DISABLED_OfPlaces) {
    const char* file = std::getenv("PLACES");
    ASSERT_TRUE(file) << "PLACES names no file";
    std::ifstream in(file);
    QualityController::Init();
    Node& root = Instantiate("UI/HubMap");
    auto& flights = *root.Get<RW_FlightManager>();
    auto& map = *root.Get<MapManager>();
    RW_Main::Flights.clear();
    for (auto& [id, flight] : RW_Main::LoadedFlights) RW_Main::Flights.push_back(flight);
    flights.Init({});
    flights.Show();
    auto wait = [this](int frames) {
        Renderer::unseen = true;
        for (int i = 0; i < frames; ++i) Frames(1), std::this_thread::sleep_for(std::chrono::milliseconds(3));
        Renderer::unseen = false;
    };
    wait(1200);
    for (std::string line; std::getline(in, line);) {
        char name[64];
        float latitude = 0, longitude = 0, size = 42, hour = 12;
        if (std::sscanf(line.c_str(), "%63[^ |] | %f %f | %f | %f", name, &latitude, &longitude, &size, &hour) < 4) continue;
        map.mapMove->Map1->Get<MeshRenderer>()->materials[0]->SetFloat("_HourOfDay", hour);
        map.ZoomImmediate(RW_Coordinate(longitude, latitude), size);
        wait(600);
        Frames(2);
        constexpr int many = 20;
        const std::clock_t begun = std::clock();
        for (int i = 0; i < many; ++i) Frames(1), Renderer::Get()->Picture();
        const double each = double(std::clock() - begun) / CLOCKS_PER_SEC / many * 1000;                 // of all cores: without a card they draw
        std::printf("%-24s %4d calls %6.1f ms\n", name, Renderer::Get()->counts.drawCalls, each);
        std::fflush(stdout);
        Files::Write(Files::Program() + "/gallery/" + name + ".png", Renderer::Get()->Picture()->EncodePng());
    }
}
