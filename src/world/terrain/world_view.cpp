#include "world/terrain/world_view.h"

#include "engine/draw/renderer.h"
#include "world/airfields/airfields.h"
#include "world/rw_main.h"
#include "world/scenery/downtowns.h"
#include "world/scenery/ground_cover.h"
#include "world/terrain/ground_manager.h"
#include "world/terrain/rw_world_manager.h"
#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(WorldView)

void WorldView::OnStart() {
    auto world = RW_WorldManager::instance;
    if (!world) return;
    auto known = Airfields::Find(airport);
    if (known) {
        latitude = float(known->latitude);
        longitude = float(known->longitude);
    }
    RW_Main::TimeUtc = DateTime::Of(year, month, day, 0, 0, 0, DateTime::Utc).AddSeconds(hour * 3600);
    node->SetLocalEuler({0, heading, 0});
    RW_WeatherSet::DynamicWeather = false;
    if (auto weather = RW_WeatherSet::instance) {
        auto report = std::make_shared<RW_Weather>("", latitude, longitude, "XXXX " + metar);
        if (metar.empty()) report->CloudsBase = 2000;
        if (known) report->CloudsBase += known->elevation;
        weather->LoadWeather(report, 0);
    }
    world->LoadingMenuView.clear();
    world->LoadWorld(latitude, longitude);
    while (world->IsLoading()) world->Manager()->Finish();
    Vec3 at = world->WorldPositionFromCoords(latitude, longitude, altitude);
    if (known) at = Vec3(at.x + offset.x, known->elevation + offset.y, at.z + offset.z);
    node->SetPosition(at);
    if (auto weather = RW_WeatherSet::instance) weather->CheckStartUnder(at.y);
    if (!Renderer::Get()) return;                      // nobody looks
    for (auto& towers : Node::FindAll<Downtowns>()) towers->Refresh();
    for (auto& cover : Node::FindAll<GroundCover>()) cover->Fill();
}
void WorldView::OnFixedUpdate() { node->SetPosition(node->Position() + node->Forward() * speed * Time::dt); }

}  // namespace game
