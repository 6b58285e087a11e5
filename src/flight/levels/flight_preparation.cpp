#include "flight/levels/flight_preparation.h"

#include "app/quality.h"
#include "assets/asset_loaders.h"
#include "engine/draw/renderer.h"
#include "flight/overlay/flight_pages.h"
#include "world/flights/rw_flight_activity.h"
#include "world/map/map_around.h"
#include "world/rw_main.h"
#include "world/terrain/earth.h"
#include "world/terrain/land.h"
#include "world/terrain/rw_world_manager.h"
#include "world/terrain/rw_world_part.h"

namespace game {

Task<> FlightPreparation::Begin(std::shared_ptr<RW_FlightActivity> activity) {
    static int latest = 0;
    const int own = ++latest;
    const auto at = activity ? activity->ActivtyAirport() : nullptr;
    if (!at || !activity->Flight) co_return;
    auto earth = InBackground([] { Earth::Get(); });
    const std::string airplane = activity->Flight->AircraftID();
    std::vector<std::string> templates{"World/Scene", "Menu/Manager", "Levels/" + activity->LevelName};
    for (auto* role : {"Aircraft", "Shadow", "Cockpit", "Instrument"}) templates.push_back(AirplaneResourcesLoader::Path(airplane, role));
    for (int panel = 0; panel < 6; ++panel) templates.push_back("AircraftPanels/Shared/Controls_Panel" + std::to_string(panel));
    for (auto& name : templates) {
        co_await PrepareTemplate(name);
        if (own != latest) co_return;
    }
    for (auto* card = Renderer::Get(); card && card->CompileNext();) co_await NextFrame();
    const int ground = RW_WorldPart::TextureSetAt(*at);
    while (own == latest && !GroundSet::Of(ground, false)) co_await NextFrame();
    co_await earth;
}

Task<> FlightPreparation::Rest() {
    if (!Renderer::Get()) co_return;                   // nobody sees whether a frame takes longer
    for (auto* name : {"Scene/Tractor", "Cockpit/MapInGame", "UI/ToastMessageContent", "UI/UIPopup", "UI/PauseContent", "UI/RewindContent",
             "UI/BackgroundButtonContent", "rworld/prefabs/TaxiwayPointTarget", "Scene/ParkTarget", "UI/InFlight/Parking",
             "Templates/ParticleSmoke", "Effects/Wreckage", "UI/ReplayContent"})
        co_await PrepareTemplate(name);
    if (const auto activity = RW_Main::Activity) co_await PrepareTemplate(std::string("UI/") + MissionEndContentFactory::PageOf(*activity));
    co_await PrepareTemplate(QualityController::Current().CloudResource());
    if (const auto world = RW_WorldManager::instance) co_await MapAround::Read(world->QuadroX, world->QuadroY);
}

}  // namespace game
