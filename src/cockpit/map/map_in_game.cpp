#include "cockpit/map/map_in_game.h"

#include "assets/asset_loaders.h"
#include "cockpit/flown.h"
#include "cockpit/map/waypoint_render.h"
#include "engine/ui_kit.h"
#include "flight/guidance/taxiway_path_ribbon.h"
#include "flight/levels/level_live_base.h"
#include "world/rw_main.h"
#include "world/terrain/rw_terrain_manager_hd.h"
#include "world/terrain/rw_world_manager.h"
#include "world/terrain/rw_world_part.h"

namespace game {

COMPONENT(MapInGame, UpdateEveryBase)
COMPONENT(MapPanel)
COMPONENT(GUI_ExternalCamera)
COMPONENT(GUI_LockMapInput)

static constexpr int kIcons = 7000;                    // at most
static constexpr float kIcon = 0.0008f, kAirport = 0.0009f;              // half as wide, in parts of the surface
static constexpr float kAnyZoom = 1000, kNear = 60;    // of the camera
static constexpr uint32_t kGround = 1 << 15;

static RW_WorldManager* World() { return RW_WorldManager::instance.Get(); }

void MapInGame::OnCreate() { instance = this; }

// ---- The surface ---------------------------------------------------------------------------------------------------------------------------------------
RW_Coordinate MapInGame::CurrentCoordFixedForMap() const {
    const auto* world = World();
    if (!world || !world->CurrentCoord) return {};
    const auto plane = FlownAircraft();
    if (world->TerrainMode == RW_TerrainMode::HD && world->TerrainManagerHD && plane) return world->TerrainManagerHD->CoordsFromWorldPositionFixedForMap(plane->node->Position());
    return *world->CurrentCoord;
}
Vec3 MapInGame::OnSurface(const RW_Coordinate& at) const { return Vec3(mapMove->MapPosition(at.Latitude, at.Longitude) / mapMove->scaleFactor, 0); }

// The picture of the whole world serves here, too: these are the two by two squares that lie around the airplane.
void MapInGame::ShowSurface() {
    if (!surface || surface->materials.empty()) return;
    if (lastPolar && MapPolarMaterial) { surface->materials = {MapPolarMaterial}; return; }
    if (!MapMercatorMaterial) return;
    surface->materials = {MapMercatorMaterial};
    surface->OwnMaterials()[0]->vectors["_Area"] = {float(lastQuadroX) / 64 + 1 / 96.f, float(lastQuadroY) / 42, 1 / 96.f, 2 / 42.f};
}

void MapInGame::initializeMap(bool firstZoom) {
    const auto* world = World();
    if (!world || !world->CurrentCoord || !mapMove || !mapManager) return;
    lastQuadroX = mapMove->QuadroX = mapMove->Quadro4X = world->QuadroX, lastQuadroY = mapMove->QuadroY = mapMove->Quadro4Y = world->QuadroY;
    lastPolar = mapMove->Polar = world->TerrainMode == RW_TerrainMode::Polar;
    mapMove->InitializeCameraSize();
    ShowSurface();
    const bool hasChart = checkChart();
    if (firstZoom) mapManager->FirstMoved = false;
    mapManager->ZoomImmediate(CurrentCoordFixedForMap(), !firstZoom ? mapManager->ActualZoom() : hasChart ? DefaultZoomChart : DefaultZoomMap);
    LoadMapPins();
}

void MapInGame::UpdateEvery() {
    const auto* world = World();
    if (!world || !world->CurrentCoord || !mapManager) return;
    checkChart();
    if (currentCoordinate) currentCoordinate->SetText(CurrentCoordFixedForMap().GetFormattedText());
    if (world->QuadroX != lastQuadroX || world->QuadroY != lastQuadroY || (world->TerrainMode == RW_TerrainMode::Polar) != lastPolar) initializeMap(false);
    const auto target = FlownState() ? FlownState()->MissionTarget : nullptr;
    if (!target || (lastMissionPinSelection && lastMissionPinSelection->Id == target->uid)) return;
    evidencePinAsMissionPinSelection(Find(target->uid, target->Ident));
}

// ---- Pins ----------------------------------------------------------------------------------------------------------------------------------------------
MapPinRef MapInGame::AddPin(const std::string& id, const RW_Coordinate& at, const char* view, float zoomFrom, const std::string& description) {
    auto pin = std::make_shared<MapPin>();
    pin->SetCoordinate({at.Longitude, at.Latitude});
    pin->Id = pin->Title = id, pin->Description = description, pin->ResourceName = view, pin->ZoomFrom = zoomFrom;
    mapManager->Pins.push_back(pin);
    return pin;
}
MapPinRef MapInGame::Find(const std::string& uid, const std::string& ident) const {
    for (auto& pin : mapManager->Pins) if (!pin->Id.empty() && (pin->Id == uid || pin->Id == ident)) return pin;
    return {};
}

void MapInGame::LoadMapPins() {
    RW_Main::Init();
    const auto& world = *World();
    const std::string chosen = lastCustomPinSelection ? lastCustomPinSelection->Id : "";
    mapManager->ClearPins();
    lastCustomPinSelection = lastMissionPinSelection = nullptr;
    pinFixedGroupManager = std::make_unique<PinFixedGroupManager>();

    auto me = AddPin("me", CurrentCoordFixedForMap(), "PinAirplane", kAnyZoom);
    me->Angle = FlownState() ? FlownState()->AircraftEulerAngles.y : 0;
    me->ShowAlways = true;
    auto marker = [&](const char* id, const char* view) {
        auto pin = AddPin(id, {}, view, 400);
        pin->Title.clear();
        return pin;
    };
    CustomPinSelection = marker("PINSELECTION", "PinSelection"), MissionPinSelection = marker("MISSIONTARGET", "PinMissionTarget");

    AirportRender->Clear();
    WaypointRender->Clear();
    if (!lastPolar) {
        if (RW_Main::MapStaticData)
            for (auto& city : RW_Main::MapStaticData->Cities) AddPin(MapPin::CITY_ID_PREFIX + city.Name, {city.Longitude, city.Latitude}, "PinCity", city.ZoomFrom * 1000)->Title = city.Name;
        for (auto& airport : world.Airports) {
            auto pin = AddPin(airport->Ident, *airport, "PinAirport", kNear, airport->Name);
            pin->Angle = airport->Orientation;
            pin->Waypoint = airport;
            pinFixedGroupManager->Add(pin);
            AirportRender->AddQuad(OnSurface(*airport), {-kAirport, 0, 0}, {0, kAirport, 0});
        }
        std::vector<std::shared_ptr<RW_Waypoint>> waypoints;
        for (auto& part : world.WorldParts) if (part) for (auto& waypoint : part->GetWaypoints()) waypoints.push_back(waypoint);
        int icons = kIcons;
        AddFlightPlan(waypoints, icons);
        for (auto& waypoint : waypoints) {
            auto pin = AddPin(waypoint->Ident, *waypoint, "PinWaypoint", 12, waypoint->Description());
            pin->Waypoint = waypoint;
            pinFixedGroupManager->Add(pin);
            if (icons-- > 0) WaypointRender->AddWayPoint(waypoint->IconId(), OnSurface(*waypoint), kIcon, kIcon);
        }
    }
    AirportRender->BuildMesh();
    WaypointRender->BuildMesh();
    mapManager->Refresh();
    if (auto again = chosen.empty() ? nullptr : Find(chosen, chosen)) evidencePinAsCustomPinSelection(again);
    const auto target = FlownState() ? FlownState()->MissionTarget : nullptr;
    if (target) evidencePinAsMissionPinSelection(Find(target->uid, target->Ident));
}

void MapInGame::AddFlightPlan(std::vector<std::shared_ptr<RW_Waypoint>>& waypoints, int& icons) {
    if (!RW_Main::Flight) return;
    const Rect area = RW_Coordinate::GetArea(RW_Coordinate::OfQuadro(lastQuadroX, lastQuadroY), RW_Coordinate::OfQuadro(lastQuadroX + 2, lastQuadroY + 2));
    for (const RW_FlightPoint& point : RW_Main::Flight->FlightPath) {
        if (!(point.Longitude >= area.min.x && point.Longitude < area.max.x && point.Latitude >= area.min.y && point.Latitude < area.max.y)) continue;
        std::erase_if(waypoints, [&](auto& waypoint) { return waypoint->Ident == point.Ident; });
        auto pin = AddPin(point.Ident, point, "PinFlightWaypoint", kAnyZoom, HeightLabel(point) + point.Description());
        pin->Waypoint = std::make_shared<RW_FlightPoint>(point);
        pinFixedGroupManager->Add(pin);
        if (icons-- > 0) WaypointRender->AddWayPoint(2, OnSurface(point), kIcon, kIcon);
    }
}
// How high above the ground the flight passes there.
std::string MapInGame::HeightLabel(const RW_FlightPoint& point) {
    float height = point.Altitude - (point.Airport ? point.Airport->Elevation : 0);
    const Vec3 from = World()->WorldPositionFromCoords(point, point.Altitude);
    if (auto ground = Physics::Raycast(from, {0, -1, 0}, 25'000, kGround)) height = from.y - std::max(ground->point.y, 0.f);
    return height > 0 ? Format("{0:0,000} ft\n", Round(Feet(height) / 100) * 100) : "";
}

// ---- Targets ---------------------------------------------------------------------------------------------------------------------------------------------
void MapInGame::MapSelect(Vec2 place) {
    auto pin = pinFixedGroupManager ? pinFixedGroupManager->nearAt(place, mapManager->MapHeightExtension / 20) : nullptr;
    if (pin) MapSelectionChanged(pin);
}
void MapInGame::MapSelectionChanged(const MapPinRef& pin) {
    evidencePinAsCustomPinSelection(pin);
    const auto state = FlownState();
    if (!pin->Waypoint || !state) return;
    state->CustomTarget = std::make_shared<RW_FlightPoint>(*pin->Waypoint);
    if (!state->missionTargetSelected && RW_NavigationManager::instance) RW_NavigationManager::instance->SetWaypoint(pin->Waypoint);
}
// From now on it can be read from any height.
void MapInGame::ShowWidely(const MapPinRef& pin, const MapPinRef& marker) {
    pin->ZoomFrom = kAnyZoom, pin->ZoomTo = 0;
    mapManager->HidePin(pin);
    mapManager->RefreshPin(marker, {pin->Longitude, pin->Latitude});
}
void MapInGame::evidencePinAsCustomPinSelection(const MapPinRef& pin) {
    if (lastCustomPinSelection) mapManager->HidePin(lastCustomPinSelection);
    lastCustomPinSelection = pin;
    ShowWidely(pin, CustomPinSelection);
    mapManager->Map_EndMove();
}
void MapInGame::evidencePinAsMissionPinSelection(const MapPinRef& pin) {
    if (pin == lastMissionPinSelection) return;
    if (lastMissionPinSelection && lastMissionPinSelection != lastCustomPinSelection) mapManager->HidePin(lastMissionPinSelection);
    lastMissionPinSelection = pin;
    if (pin) ShowWidely(pin, MissionPinSelection);
    mapManager->Map_EndMove();
}

// ---- The airport's chart -----------------------------------------------------------------------------------------------------------------------------------
static void ShowMesh(const Ref<Node>& node, bool on) { if (node) node->SetActive(on); }

bool MapInGame::checkChart() {
    checkChartTaxiway();
    const auto plane = FlownAircraft();
    if (!plane || plane->AtterratoIn.empty()) {
        if (chartLoaded) UnloadChart();
        return false;
    }
    if (!chartLoaded && !std::exchange(chartLoading, true)) LoadChart();
    return chartLoaded;
}
Task<> MapInGame::LoadChart() {
    if (World()->TerrainMode != RW_TerrainMode::HD || !World()->CurrentZoneHD || !chart) co_return;
    if (!_airplaneLoader) _airplaneLoader = AssetLoaderFactory::GetAirportLoader(*node).Get();
    const auto zone = World()->CurrentZoneHD;
    auto assets = co_await _airplaneLoader->LoadAirport(zone->ID);
    if (!assets || !assets->ChartTemplate) co_return;
    chartGo = &Instantiate(*assets->ChartTemplate, chart.Get());
    const float latitude = zone->ZoneCoord.Latitude, turn = Radians(latitude);
    const float degree = 111132.95f - 559.822f * std::cos(2 * turn) + 1.175f * std::cos(4 * turn);      // of latitude, metres
    const float scale = mapMove->scaleFactor / (World()->LatitudeMapExt / 111120 * degree);
    chartGo->SetLocalPosition({mapMove->GetMapXFromLongitude(zone->ZoneCoord.Longitude), mapMove->GetMapYFromLatitude(latitude), 0});
    chartGo->SetLocalScale(Vec3(scale));
    mapMove->MaxCameraSize = 10, mapMove->MinCameraSize_runtime = 1;
    ShowMesh(AirportRender->node, false), ShowMesh(WaypointRender->node, false);
    chartLoaded = true;
    checkChartTaxiway();
}
void MapInGame::checkChartTaxiway() {
    if (!chartLoaded || chartTaxiwayLoaded || !chartGo) return;
    const auto* live = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
    const auto ribbon = live && live->taxiwayPathRibbon ? live->taxiwayPathRibbon->node->Get<MeshRenderer>() : Ref<MeshRenderer>();
    auto path = chartGo->FindBelow("ChartPath");
    if (!ribbon || !ribbon->mesh || !path) return;
    auto& renderer = path->GetOrAdd<MeshRenderer>();
    renderer.mesh = ribbon->mesh;
    renderer.visible = chartTaxiwayLoaded = true;
}
void MapInGame::UnloadChart() {
    if (chartGo) chartGo->Destroy();
    chartLoaded = chartLoading = chartTaxiwayLoaded = false;
    mapMove->InitializeCameraSize();
    mapManager->Zoom(CurrentCoordFixedForMap(), DefaultZoomMap);
    ShowMesh(AirportRender->node, true), ShowMesh(WaypointRender->node, true);
}

// ---- Its panel -------------------------------------------------------------------------------------------------------------------------------------------------
void MapPanel::OnEnable() {
    if (!Level::ActiveLevel || Level::ActiveLevel->CurrentPanelIndex() == Level::NoPanel || Master::GameState != eGameState::PLAYING) return;
    if (!m_map) m_map = &Instantiate("Cockpit/MapInGame");
    m_map->SetActive(true);
    if (auto map = m_map->Get<MapInGame>()) map->initializeMap(true);
}
void MapPanel::OnDisable() { if (m_map) m_map->SetActive(false); }

void GUI_ExternalCamera::OnEnable() {
    Screen::changed.Add(this, &GUI_ExternalCamera::Fit);
    Fit();
    if (Level::ActiveLevel) Level::ActiveLevel->SetCamerasOverWidget();
}
void GUI_ExternalCamera::OnDisable() {
    Screen::changed.Remove(this, &GUI_ExternalCamera::Fit);
    if (Level::ActiveLevel) Level::ActiveLevel->SetCamerasUnderWidget();
}
void GUI_ExternalCamera::Fit() {
    auto level = Level::ActiveLevel;
    if (!level || !level->MainCameraComponent || !node->Rectangle()) return;
    Canvas::UpdateAll();
    Vec3 corners[4];
    node->Rectangle()->WorldCorners(corners);
    const Vec2 screen(Screen::width, Screen::height);
    level->cameraMapLcdRect = {Vec2(corners[0]) / screen, Vec2(corners[2]) / screen};
    level->setCameraRect(false);
}

}  // namespace game
