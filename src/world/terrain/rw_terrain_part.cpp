/*
 * Runs one tile of the grid around the airplane. LoadTerrain puts it in a cell and works out which
 * part of the Earth that is; RefreshTerrainElements then stands up the airports inside, from a
 * model or built by rule in Stand. Init has to come first, as the others use its nodes and the
 * manager. Record enters an airport in the world manager's shared lists and Unload takes it out
 * again. Unload also raises m_cell, by which a Stand that still waits sees that its tile has moved
 * on.
 */
#include "world/terrain/rw_terrain_part.h"

#include "app/master.h"
#include "app/quality.h"
#include "world/airfields/airfield.h"
#include "world/rw_main.h"
#include "world/scenery/clouds.h"
#include "world/terrain/rw_terrain_manager.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(RW_TerrainPart)

void RW_TerrainPart::Init(RW_TerrainManager& manager) {
    TerrainManager = &manager;
    if (!CloudsTransform) CloudsTransform = &Node::Make("Clouds", node);
    if (!Elements) Elements = &Node::Make("Elements", node);
}

void RW_TerrainPart::InitTerrain() {
    Clouds::ScatterOverLand(*CloudsTransform, Vec2(-Size / 2), Vec2(Size));
}

void RW_TerrainPart::LoadTerrain(int offsetx, int offsety) {
    Unload();                                          // else the airport that he has left would hang in the air
    PartOffsetX = offsetx;
    PartOffsetY = offsety;
    xx = offsetx + TerrainManager->OffsetX;
    yy = offsety + TerrainManager->OffsetY;
    node->SetLocalPosition(Vec3(float(offsetx), 0, float(offsety)) * Size);
    const RW_Coordinate& middle = TerrainManager->CenterCoordinate;
    auto corner = [&](float side) {
        // Corners are half a tile from the cell's middle: for offset 1 they lie 15000 and 45000 m
        // from the centre coordinate.
        return middle.AddMeters(float(offsetx) * Size + side * Size / 2, float(offsety) * Size + side * Size / 2);
    };
    Area = RW_Coordinate::GetArea(corner(-1), corner(1));
    StartPoint = RW_Coordinate(Area.min.x, Area.min.y);
    lx1 = WorldMap::CalculatePixelFromLongitude(Area.min.x);
    lx2 = WorldMap::CalculatePixelFromLongitude(Area.max.x);
    ly1 = WorldMap::CalculatePixelFromLatitude(Area.min.y);
    ly2 = WorldMap::CalculatePixelFromLatitude(Area.max.y);
}

bool RW_TerrainPart::Covers(const RW_Coordinate& place) const {
    // Brings the longitude to within half a turn of the area's middle, as the area may run on
    // beyond 180. With the middle at 180.1, -179.95 becomes 180.05.
    const float longitude = place.Longitude + 360 * std::round((Area.Center().x - place.Longitude) / 360);
    return Area.Contains({longitude, place.Latitude});
}

// ---- Airports ---------------------------------------------------------------------------------------------------------------------------
void RW_TerrainPart::RefreshTerrainElements() {
    for (auto& airport : RW_WorldManager::instance->Airports) {
        if (!Covers(*airport)) continue;
        // One that somebody has modelled comes before those that are made by rule.
        if (auto model = FindTemplate("rworld/airports/" + airport->Ident)) {
            Node& instance = Instantiate(*model, Elements.Get());
            instance.SetPosition(TerrainManager->WorldPositionFromCoords(airport->Latitude, airport->Longitude));
            Record(airport, instance);
        } else if (Airfields::Find(airport->Ident)) Stand(airport);
    }
}
Task<> RW_TerrainPart::Stand(std::shared_ptr<RW_Airport> airport) {
    auto known = Airfields::Find(airport->Ident);
    const float east = 111132.95f * std::cos(Radians(airport->Latitude)), north = 111132.95f;
    // Flat metres around the airport, with whole turns taken out: from 179.99 to -179.99 is
    // -359.98, which becomes 0.02 degrees to the east.
    auto place = [=, middle = RW_Coordinate(*airport)](double latitude, double longitude) {
        const double turn = longitude - middle.Longitude;
        return Vec2(float(turn - 360 * std::round(turn / 360)) * east, float(latitude - middle.Latitude) * north);
    };
    const int cell = m_cell;
    // Looks idle but must stay: Builds tells from the number of holders that an airport is on its
    // way. The copy goes when the coroutine ends, by whichever return.
    const auto builds = m_builds;
    std::shared_ptr<const Airfield> field;
    // In a hurry it is built right here; otherwise in the background, with the meshes prepared
    // before anything stands.
    if (TerrainManager->Hurries()) field = Airfield::Build(*known, place);
    else {
        field = co_await InBackground([known, place] { return Airfield::Build(*known, place); });
        co_await Resources::Prepare(field->Meshes());
    }
    // The tile may have gone or moved to another cell during the wait. Nothing has been put into
    // the scene yet, so leaving is enough.
    if (!Alive() || cell != m_cell) co_return;
    Node& instance = Node::Make("Airport", Elements.Get());
    instance.SetPosition(TerrainManager->WorldPositionFromCoords(airport->Latitude, airport->Longitude));
    // Asked anew, since a hurry may have begun or ended while the airport was built.
    const bool beside = !TerrainManager->Hurries();
    const Ref<Node> stands = co_await field->StandUp(&instance, false, beside);
    // If the cell has changed, Unload has cleared Elements and the instance with it, so it must
    // not be touched here.
    if (!stands || !Alive() || cell != m_cell) co_return;
    Record(airport, instance);
    if (beside) co_await Airfield::WakeSolids(stands);
}
void RW_TerrainPart::Record(const std::shared_ptr<RW_Airport>& airport, Node& instance) {
    auto world = RW_WorldManager::instance;
    loadedAirports.push_back(airport);
    world->LoadedAirports.push_back(airport);
    world->InstantiatedElements.push_back(&instance);
    instance.name = "Airport";
    // An airport without children still counts as loaded; there is just nothing to furnish.
    if (instance.Children().empty()) return;
    Node& field = *instance.Children().front();
    field.name = airport->Ident;
    // Below quality level 2 Furnish gets doubled figures, 80 and 40 instead of 40 and 20, and the
    // buildings are taken away.
    const bool rich = QualityController::Current().qualitySettingsIndex >= 2;
    RW_Main::LoadAdditionalObjecs(airport->Ident, field);
    Airfield::Furnish(field, rich ? 40 : 80, rich ? 20 : 40);
    if (!rich) if (auto buildings = Master::FindGO(&field, "Buildings")) buildings->Destroy();
    // Switched on after the furnishing and the removal of buildings.
    field.SetActive(true);
}

void RW_TerrainPart::Unload() {
    DestroyTerrainElements();
    auto& loaded = RW_WorldManager::instance->LoadedAirports;
    // Takes out one entry for each airport recorded here, not all equal ones, since another holder
    // may have entered the same airport.
    for (auto& airport : loadedAirports)
        if (auto one = std::find(loaded.begin(), loaded.end(), airport); one != loaded.end()) loaded.erase(one);
    loadedAirports.clear();
    // Tells a Stand that is still waiting that its airport is no longer wanted here.
    ++m_cell;
    ValidData = false;
}
void RW_TerrainPart::DestroyTerrainElements() {
    // Done before Clear, while the children can still be listed; otherwise the shared list would
    // keep entries for nodes that are gone.
    for (Node* element : Elements->Children()) std::erase(RW_WorldManager::instance->InstantiatedElements, Ref<Node>(element));
    Elements->Clear();
}
void RW_TerrainPart::ReleaseSplatTexture() { GroundSet::Release(); }
ENGINE_AT_START((Master::ReleasingInGameResources.Add(nullptr, RW_TerrainPart::ReleaseSplatTexture), true))

}  // namespace game
