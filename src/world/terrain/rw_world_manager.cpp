/*
 * Decides which ground manager shows the world around CurrentCoord and asks that one to convert
 * between places on Earth and in the scene. LoadWorld chooses by latitude and hub zone and loads a
 * block of four map quadrants, Enter swaps the managers, and LoadWorldEnded puts the airplane
 * where its place now lies. In flight OnFixedUpdate calls Change, which has the next manager
 * prepared beside the current one and calls LoadWorld again when it is ready. m_next, m_leaving
 * and m_quiet carry such a change from step to step. Things in the air stand below Airs and move
 * along whenever the scene does.
 */
#include "world/terrain/rw_world_manager.h"

#include "assets/asset_loaders.h"
#include "engine/core/spare_time.h"
#include "engine/draw/sky.h"
#include "world/ground.h"
#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"
#include "world/terrain/rw_terrain_manager.h"
#include "world/terrain/rw_terrain_manager_hd.h"
#include "world/terrain/rw_terrain_manager_polar.h"

namespace game {

COMPONENT(RW_WorldManager)

void RW_WorldManager::OnCreate() {
    // The first one stays the instance; a second does no setup at all.
    if (instance) return;
    instance = this;
    RW_Main::Init();
    Starting();
}
// Asks the field, not AirplaneLoader, which would make a loader just to empty it.
void RW_WorldManager::OnDestroy() { if (m_airplaneLoader) m_airplaneLoader->UnloadAllAirplanes(); }

// Gives null for a mode without a manager, so callers test the result before they use it.
Ref<GroundManager> RW_WorldManager::Manager(RW_TerrainMode mode) const {
    switch (mode) {
        case RW_TerrainMode::Standard: return TerrainManager;
        case RW_TerrainMode::Polar: return TerrainManagerPolar;
        case RW_TerrainMode::HD: return TerrainManagerHD;
        default: return {};
    }
}
Ref<GroundManager> RW_WorldManager::Manager() const { return Manager(TerrainMode); }
bool RW_WorldManager::IsLoading() const { auto manager = Manager(); return manager && manager->IsLoading; }
bool IsLoaded(const std::string& icao) {
    const auto world = RW_WorldManager::instance;
    // Compares idents, not pointers: two objects for the same airport count as one.
    return world && std::ranges::any_of(world->LoadedAirports, [&](auto& loaded) { return loaded->Ident == icao; });
}
bool IsLoaded(const std::shared_ptr<RW_Airport>& airport) { return airport && IsLoaded(airport->Ident); }
Vec3 PlaceOf(const RW_FlightPoint& point) { return RW_WorldManager::instance->WorldPositionFromCoords(point, point.Altitude); }
Ref<RW_ILS> RunwayAt(const std::shared_ptr<RW_Airport>& airport, const std::string& runway) {
    if (!airport) return {};
    // A managed airport's runway is looked up whether or not the airport is loaded; that of
    // another only while it stands in the scene.
    if (airport->IsManaged) return RW_ILS::OfRunway(airport->Ident, runway);
    return IsLoaded(airport) ? airport->GetruntimeILS() : Ref<RW_ILS>();
}
Ref<RW_ILS> RunwayToTakeOff(const RW_Flight& flight) { return RunwayAt(flight.departureAirport(), flight.AssignedTakeoffRunway()); }
Ref<RW_ILS> RunwayToLand(const RW_Flight& flight) { return RunwayAt(flight.arrivalAirport(), flight.AssignedLandingRunway()); }

// ---- Loading ----------------------------------------------------------------------------------------------------------------------------
void RW_WorldManager::LoadWorld(float Latitude, float Longitude) {
    // The coordinate takes the longitude first, this function the latitude.
    CurrentCoord = std::make_shared<RW_Coordinate>(Longitude, Latitude);
    LoadWorld();
}

void RW_WorldManager::LoadWorld() {
    m_next = nullptr;                                  // who skips the cruise leaves no hub any more
    LoadedAirports.clear(), Elements.clear();
    // Beyond 75 degrees there is no block of the map: its lists are emptied and the pole becomes
    // the map's centre.
    if (CurrentCoord->Latitude < -75 || CurrentCoord->Latitude > 75) {
        Airports.clear(), Waypoints.clear(), Weathers.clear(), WorldParts.clear();
        CurrentWorldPart = nullptr;
        MapCenterLatitude = CurrentCoord->Latitude > 0 ? 90 : -90;
        MapCenterLongitude = LatitudeMapExt = 0;
        CurrentZoneHD = nullptr;
        return Enter(RW_TerrainMode::Polar);
    }
    PoleHeading = 0;
    QuadroX = -1;                                      // also where the block is the same: its airports are to be loaded anew
    BuildBlock();
    // Found before Enter, because the hub's manager compares its prepared zone with this one when
    // it loads.
    CurrentZoneHD = FindZone();
    Enter(CurrentZoneHD ? RW_TerrainMode::HD : RW_TerrainMode::Standard);
}

// The airplane lies in the middle half of the block, but for the edges of the map.
void RW_WorldManager::BuildBlock() {
    const double px = WorldMap::CalculatePixelFromLongitude(CurrentCoord->Longitude),
                 py = WorldMap::CalculatePixelFromLatitude(CurrentCoord->Latitude);
    int x = int(std::floor(px / 256)), y = std::min(int(std::floor(py / 256)), 40);
    // In the lower half of a quadrant the block starts one earlier. Pixel 1000 is 232 into
    // quadrant 3, so the block begins at 768; pixel 800 is only 32 into it, so the block begins at
    // 512 and the airplane lies at 288 of 512.
    if (std::floor(px - x * 256) <= 127) --x;
    if (std::floor(py - y * 256) <= 127) --y;
    // The block is two quadrants wide, so 62 is the last start that still has quadrant 63 beside
    // it.
    x = std::clamp(x, 0, 62);
    y = std::clamp(y, 0, 40);
    // Nothing to do for the same block, unless LoadWorld has set QuadroX to -1 to force a fresh
    // load.
    if (x == QuadroX && y == QuadroY) return;
    QuadroX = x;
    QuadroY = y;
    Airports.clear(), Waypoints.clear(), Weathers.clear(), WorldParts.clear();
    CurrentWorldPart = nullptr;
    // Dropped here and put together again when World is next asked for it.
    m_world = nullptr;
    PxAbsQuadroStartX = x * 256;
    PxAbsQuadroStartY = y * 256;
    auto place = [&](int pixels) {
        return RW_Coordinate(float(WorldMap::CalculateLongitudeFromPixel(PxAbsQuadroStartX + pixels)),
            float(WorldMap::CalculateLatitudeFromPixel(PxAbsQuadroStartY + pixels)));
    };
    MapCenterLongitude = place(256).Longitude;
    MapCenterLatitude = place(256).Latitude;
    BottomLeftCoordinate = place(0);
    TopRightCoordinate = place(512);
    // In metres: 111120 is 60 nautical miles of 1852 m, one degree of latitude.
    LatitudeMapExt = (TopRightCoordinate.Latitude - BottomLeftCoordinate.Latitude) * 111120;
    for (auto [i, j] : {std::pair(0, 0), {0, 1}, {1, 0}, {1, 1}}) WorldParts.push_back(RW_WorldPart::Load(x + i, y + j));
}
const std::shared_ptr<Texture>& RW_WorldManager::World() {
    if (m_world || WorldParts.empty()) return m_world;
    std::vector<uint32_t> pixels(512 * 512);
    for (auto& part : WorldParts) {
        auto quadrant = WorldMap::LoadQuadrant(part->QuadroX, part->QuadroY);
        // A quadrant of another size is left out, and its quarter of the picture stays zero.
        if (quadrant->Width() != 256 || quadrant->Height() != 256) continue;
        // Where the quadrant starts in the picture: one to the east of the block's first gets x =
        // 256, so its row 3 begins at pixel (y + 3) * 512 + 256.
        const int x = (part->QuadroX - QuadroX) * 256, y = (part->QuadroY - QuadroY) * 256;
        for (int row = 0; row < 256; ++row) std::copy_n(quadrant->Pixels().begin() + row * 256, 256, pixels.begin() + (y + row) * 512 + x);
    }
    m_world = Texture::Make(512, 512, false);
    m_world->SetPixels(pixels);
    return m_world;
}

std::shared_ptr<RW_ZoneHD> RW_WorldManager::FindZone() const {
    // Where zones overlap, the first in the list wins.
    for (auto& zone : RW_Main::ZoneHDs) if (zone->CheckIn(*CurrentCoord)) return zone;
    return nullptr;
}

void RW_WorldManager::Enter(RW_TerrainMode mode) {
    if (auto old = Manager()) {
        // Noted while the old manager can still answer; LoadWorldEnded turns the airplane by the
        // difference to the new north.
        m_north = old->North(*CurrentCoord);
        // A hub is unloaded even if a hub follows, since both use the same manager. Another
        // manager that stays in charge is not unloaded here.
        if (old != Manager(mode) || mode == RW_TerrainMode::HD) old->Unload();
    }
    // Set before LoadWorld, because Manager and the conversions go by it from then on.
    TerrainMode = mode;
    if (auto now = Manager()) now->LoadWorld(m_quiet || LoadingMenuView.empty() || !ShowLoading ? Ref<IUpdateProgress>() : ShowLoading());
}

// Everything that moves goes to where its place on Earth lies now.
void RW_WorldManager::LoadWorldEnded() {
    auto flight = WorldFlight::Active;
    if (auto aircraft = flight ? flight->Aircraft() : Ref<Node>()) {
        const Vec3 delta = WorldPositionFromCoords(*CurrentCoord) - aircraft->Position();
        // Moves sideways only, so the airplane keeps its height.
        MoveWorldAirsDelta(Vec3(delta.x, 0, delta.z));
        // Only for a change in flight, where the new axes must not show.
        if (m_quiet) Turn(*aircraft, Manager()->North(*CurrentCoord) - m_north);
    }
    // Goes over a copy of the list, as a child may leave Airs or bring in others when it gets the
    // message.
    if (Airs) for (Node* child : std::vector(Airs->Children())) child->SendBelow("LoadWorldEnded");
    if (flight) flight->LoadWorldEnded(), flight->ResetTraffic();
    OnLoadWorldEnded();
}

// The scene's axes lie otherwise now: airplane and cameras turn with them, so that all looks as before.
void RW_WorldManager::Turn(Node& aircraft, float angle) {
    const Quat turn = glm::angleAxis(angle, Vec3(0, 1, 0));
    const Vec3 middle = aircraft.Position();
    aircraft.SetRotation(turn * aircraft.Rotation());
    if (auto body = aircraft.Get<Body>()) {
        // Velocity and spin are vectors in the scene, so they turn with the airplane; else it
        // would slide sideways after the change.
        body->velocity = turn * body->velocity;
        body->angularVelocity = turn * body->angularVelocity;
    }
    if (auto cameras = WorldFlight::Active->CameraGroup()) {
        // The cameras go round the airplane: their offset from it is turned, and its length stays.
        cameras->SetPosition(middle + turn * (cameras->Position() - middle));
        cameras->SetRotation(turn * cameras->Rotation());
    }
}

// ---- Each step --------------------------------------------------------------------------------------------------------------------------
void RW_WorldManager::OnFixedUpdate() {
    if (!CurrentCoord) return;
    // While a world is loading no further change is begun.
    if (!IsLoading() && TerrainMode != RW_TerrainMode::None) Change();
    if (auto sky = Sky::Current()) {
        sky->latitude = CurrentCoord->Latitude;
        sky->longitude = CurrentCoord->Longitude;
    }
}

void RW_WorldManager::Change() {
    // The limits differ by direction, so that flying along one doesn't switch back and forth: the
    // polar ground is entered above 75 degrees but kept down to 74. At 74.5 whichever is shown
    // stays.
    const float far = std::abs(CurrentCoord->Latitude);
    auto wanted = TerrainMode;
    if (TerrainMode == RW_TerrainMode::HD) {
        // A hub is left by CheckOut, not as soon as CheckIn fails. Once the next ground is being
        // prepared, turning back no longer stops the departure.
        if (!m_next && CurrentZoneHD && !CurrentZoneHD->CheckOut(*CurrentCoord)) return;       // who has begun to leave does
        wanted = far > 75 ? RW_TerrainMode::Polar : FindZone() ? RW_TerrainMode::HD : RW_TerrainMode::Standard;
    } else if (far > 75 || (far > 74 && Polar())) wanted = RW_TerrainMode::Polar;
    else wanted = FindZone() ? RW_TerrainMode::HD : RW_TerrainMode::Standard;
    // Back to what is shown already: a change that was being prepared is called off. A hub goes on
    // from here, as it may be another hub's zone that is wanted.
    if (wanted == TerrainMode && wanted != RW_TerrainMode::HD) { m_next = nullptr; return; }
    auto next = Manager(wanted);
    if (!next) return;
    // From one hub's surroundings to another's there is no time to prepare: both want the same node.
    if (next != Manager()) {
        // Begins the preparation once; m_next keeps the following steps from starting it over. The
        // old ground and the traffic begin to leave at the same time.
        if (m_next != next) {
            next->Prepare(*CurrentCoord), m_next = next;
            m_leaving = {Manager()->Leave()};
            if (auto flight = WorldFlight::Active) m_leaving.push_back(flight->LeaveTraffic());
        }
        // Tested anew in each step, with the old ground still in use, until the new one is ready
        // and the leaving is done.
        if (!next->Prepared() || std::ranges::any_of(m_leaving, [](auto& task) { return !task.Finished(); })) return;
    }
    // Set around the load so that Enter shows no loading view and LoadWorldEnded turns the
    // airplane to the new axes.
    m_quiet = true;
    LoadWorld();
    m_quiet = false;
}

// ---- Places -----------------------------------------------------------------------------------------------------------------------------
Vec3 RW_WorldManager::WorldPositionFromCoords(float Latitude, float Longitude) const {
    return WorldPositionFromCoords(Latitude, Longitude, 0);
}
Vec3 RW_WorldManager::WorldPositionFromCoords(float Latitude, float Longitude, float Altitude) const {
    auto manager = Manager();
    return manager ? manager->WorldPositionFromCoords(Latitude, Longitude, Altitude) : Vec3(0);
}
std::optional<RW_Coordinate> RW_WorldManager::CoordsFromWorldPosition(Vec3 position) const {
    auto manager = Manager();
    // Empty without a manager, unlike the way to the scene, which then gives zero.
    return manager ? std::optional(manager->CoordsFromWorldPosition(position)) : std::nullopt;
}
float RW_WorldManager::LatitudeHeight() const {
    // Zero for a hub, whose world does not move, and also as long as no part is the current one.
    return Polar() ? 25000 : TerrainMode == RW_TerrainMode::Standard && CurrentWorldPart ? CurrentWorldPart->LatitudeHeight : 0;
}
float RW_WorldManager::LongitudeWidth() const {
    return Polar() ? 25000 : TerrainMode == RW_TerrainMode::Standard && CurrentWorldPart ? CurrentWorldPart->LongitudeWidth : 0;
}
void RW_WorldManager::RefreshTerrainsSizeAndTextureSet() {
    auto current = std::find_if(WorldParts.begin(), WorldParts.end(), [](auto& part) { return part->IsCurrent(); });
    CurrentWorldPart = current == WorldParts.end() ? nullptr : *current;
}

void RW_WorldManager::MoveWorldAirsDelta(Vec3 delta) {
    // Airplane, cameras and flight get the same shift as the children of Airs below, so their
    // distances from each other stay as they were.
    if (auto flight = WorldFlight::Active) {
        if (auto aircraft = flight->Aircraft()) aircraft->SetPosition(aircraft->Position() + delta);
        if (auto cameras = flight->CameraGroup()) cameras->SetPosition(cameras->Position() + delta);
        flight->WorldMoved(delta);
    }
    if (!Airs) return;
    for (Node* child : std::vector(Airs->Children())) {
        child->SetPosition(child->Position() + delta);
        child->SendBelow("AirDeltaMoved");
    }
}

// ---- Things in the air ------------------------------------------------------------------------------------------------------------------
Node& RW_WorldManager::AddAirElement(Vec3 position, const std::string& ID, const std::string& resourceName) {
    Node& element = Instantiate(resourceName, Airs.Get());
    element.SetPosition(position);
    element.name = ID;
    InstantiatedElements.push_back(&element);
    return element;
}
Node& RW_WorldManager::AddAirElement(
    const RW_Coordinate& coordinate, float altitude, const std::string& ID, const std::string& resourceName) {
    return AddAirElement(WorldPositionFromCoords(coordinate, altitude), ID, resourceName);
}
void RW_WorldManager::AddAirElement(const std::shared_ptr<RW_Waypoint>& element, const std::string& resourceName, bool, float altitude) {
    // Listed even if the scene already has a node of that name; only the second node is spared.
    Elements.push_back(element);
    for (auto& there : InstantiatedElements) if (there && there->name == element->Ident) return;
    const Vec3 at = WorldPositionFromCoords(*element);
    // The height given is above the ground; where no ground is found, it counts from zero.
    altitude += Ground::At(at).value_or(0);
    AddAirElement({at.x, altitude, at.z}, element->Ident, resourceName);
}
Task<Ref<Node>> RW_WorldManager::AddAirElementAsync(
    RW_Coordinate coordinate, float altitude, std::string flightId, std::string aircraftId, bool beside) {
    auto loader = AirplaneLoader();
    if (!loader) co_return nullptr;
    // The parameters are taken by value because they are needed again after this wait, when the
    // caller's own may be gone.
    auto airplane = co_await loader->LoadOtherAirplane(aircraftId, beside);
    while (beside && !SpareTime::Left()) co_await NextFrame();
    if (!Alive()) co_return nullptr;
    if (!airplane) {
        LogError(Format("There is no other template for airplane {0}, Date: {1}", aircraftId, DateTime::Now()));
        co_return nullptr;
    }
    Node& element = Instantiate(*airplane, Airs.Get());
    // the world may have moved meanwhile
    element.SetPosition(WorldPositionFromCoords(coordinate, altitude));
    element.name = flightId;
    InstantiatedElements.push_back(&element);
    co_return &element;
}
void RW_WorldManager::RemoveElement(std::string_view name) {
    // An empty name would otherwise match and destroy the elements that have none.
    if (name.empty()) return;
    auto same = [&](const Ref<Node>& e) {
        return e && e->name.size() == name.size() && std::equal(name.begin(), name.end(), e->name.begin(), [](char a, char b) {
            // Made unsigned first, since tolower is undefined for negative values, which letters
            // beyond ASCII can have as char.
            return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b));
        });
    };
    for (auto& element : InstantiatedElements) if (same(element)) element->Destroy();
    // Also clears out entries that are null, among them nodes destroyed elsewhere.
    std::erase_if(InstantiatedElements, [&](auto& e) { return !e || same(e); });
}
void RW_WorldManager::RemoveElement(const Ref<Node>& element) {
    if (!element) return;
    std::erase(InstantiatedElements, element);
    element->Destroy();
}
IAirplaneLoader* RW_WorldManager::AirplaneLoader() {
    if (!m_airplaneLoader) m_airplaneLoader = AssetLoaderFactory::GetAirplaneLoader(*node);
    return m_airplaneLoader.Get();
}

bool RW_WorldManager::isOverSea(Vec3 pos) {
    if (!instance) return false;
    // At a hub a ray goes from 100 m above the point to 100 m below it, and water hit first
    // settles it. Any other result goes on to the test of the land below.
    if (instance->TerrainMode == RW_TerrainMode::HD)
        if (auto hit = Physics::Raycast(pos + Vec3(0, 100, 0), {0, -1, 0}, 200, OnLayers(Layer::Water, Layer::Land), Physics::WithTriggers);
            hit && hit->collider->node->layer == Layer::Water)
            return true;
    auto manager = instance->Manager();
    auto square = manager ? manager->GetLand().View()->Find({pos.x, pos.z}) : nullptr;
    // The point is taken relative to the square's own corner. Sea needs more than half of the
    // fourth share, and without a square the answer is no.
    return square && square->shape->Kinds(Vec2(pos.x, pos.z) - square->from).w > 0.5f;
}

}  // namespace game
