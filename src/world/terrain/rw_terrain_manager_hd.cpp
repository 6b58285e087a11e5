/*
 * Shows the ground around a hub airport, with the scene's x and z as metres east and north of the
 * zone's UTM origin. Prepare picks the zone, starts loading the airport's models and, if need be,
 * a build by rule in the background; Build then stands it all up inactive, and Complete switches
 * it on. Build and Unload both raise m_visit, and a coroutine that finds another number after a
 * wait gives up. m_stands tells the world manager, through Prepared, that it may switch over.
 */
#include "world/terrain/rw_terrain_manager_hd.h"

#include "app/master.h"
#include "assets/asset_loaders.h"
#include "engine/core/spare_time.h"
#include "world/airfields/airfield.h"
#include "world/airfields/taxi_network.h"
#include "world/places/wgs1984.h"
#include "world/rw_main.h"
#include "world/scenery/clouds.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(RW_TerrainManagerHD, GroundManager)

void RW_TerrainManagerHD::OnCreate() {
    GroundManager::OnCreate();
    // Nodes that were assigned beforehand are kept; a missing one is made below this node.
    for (auto [place, name] : {std::pair(&HDTerrain, "HDTerrain"), {&HDElements, "HDElements"}, {&CloudsTransform, "Clouds"}})
        if (!*place) *place = &Node::Make(name, node);
}

void RW_TerrainManagerHD::Prepare(const RW_Coordinate& around) {
    node->SetActive(true);
    auto world = RW_WorldManager::instance;
    m_zone = nullptr;
    // The first zone that takes the place in wins. Failing that, the world manager's zone is used,
    // so one of the two has to exist: m_zone is dereferenced right after.
    for (auto& zone : RW_Main::ZoneHDs) if (zone->CheckIn(around)) { m_zone = zone; break; }
    if (!m_zone) m_zone = world->CurrentZoneHD;
    TerrainHDName = m_zone->ID;
    Latitude = m_zone->ZoneCoord.Latitude;
    Longitude = m_zone->ZoneCoord.Longitude;
    airport = m_zone->Airport;
    const float angle = Radians(Latitude);
    // Metres per degree at this latitude, for the flat conversion in
    // CoordsFromWorldPositionFixedForMap. At 60 degrees cos(120) and cos(240) are both -0.5, which
    // gives about 111412 m to the north and 55566 m to the east.
    m_per_deg_lat = 111132.95f - 559.822f * std::cos(2 * angle) + 1.175f * std::cos(4 * angle);
    m_per_deg_lon = 111132.95f * std::cos(angle);

    // Cleared before the loader starts, since it may fill both templates at once, and the test of
    // m_elements below counts on that.
    m_terrain = m_elements = nullptr;
    m_made = {}, m_making.reset();
    // The manager comes in as a parameter, not as a capture: parameters live in the coroutine's
    // own frame, while captures would go with the temporary lambda at the first wait.
    m_loading = [](Ref<RW_TerrainManagerHD> self, std::string name) -> Task<> {          // the game's own models are there at once
        auto models = co_await self->AirportLoader()->LoadAirport(name);
        if (self && models) {
            self->m_terrain = models->TerrainTemplate;
            self->m_elements = models->ElementsTemplate;
        }
    }(this, TerrainHDName);
    // Built by rule only if no model has arrived by now. If one arrives later, Build still prefers
    // it.
    if (auto known = Airfields::Find(TerrainHDName); known && !m_elements) {
        // Holds a copy of the zone, so the background work doesn't depend on m_zone, which the
        // next Prepare changes.
        auto place = [zone = *m_zone](double latitude, double longitude) {
            float northing = 0, easting = 0;
            WGS1984::LatLongZonetoUTM(float(latitude), float(longitude), zone.m_UTMZoneInt, northing, easting);
            return Vec2(easting - zone.UTMEasting, northing - zone.UTMNorthing);
        };
        // Kept as a function so that FinishElements can run the same work at once instead of
        // waiting for the background.
        m_make = [known, place] {
            auto field = Airfield::Build(*known, place);
            return Made{field, TaxiNetwork::Template(field->plan, field->elevation)};
        };
        m_making = InBackground(m_make);
    }
    auto shown = world->Manager();
    // Spread over frames only while another manager's world is loaded and shown.
    Build(shown && shown->Loaded && shown != this);
    Begin(MakeFrame(), around);
}

Land::Frame RW_TerrainManagerHD::MakeFrame() const {
    Land::Frame frame;
    // Reads Longitude and m_zone whenever it is called, not when the frame is made. Prepare
    // therefore sets both before it calls Begin.
    frame.toMap = [this](Vec2 place) {
        const RW_Coordinate at = CoordsFromWorldPosition({place.x, 0, place.y});
        const double middle = WorldMap::CalculatePixelFromLongitude(Longitude);
        return Vec2(float(WorldMap::Near(WorldMap::CalculatePixelFromLongitude(at.Longitude), middle)),
            float(WorldMap::CalculatePixelFromLatitude(at.Latitude)));
    };
    frame.levels = Airfields::Levels();
    frame.textureSet = RW_WorldManager::instance->CurrentTextureSet();
    return frame;
}

void RW_TerrainManagerHD::LoadWorld(Ref<IUpdateProgress> updateProgress) {
    auto world = RW_WorldManager::instance;
    // What was prepared counts only for its own zone. The airplane may have come to another one
    // since Prepare, so the two are compared before the base class goes on.
    if (m_prepared && m_zone != world->CurrentZoneHD) m_prepared = false;
    GroundManager::LoadWorld(updateProgress);
}

// ---- What stands there ------------------------------------------------------------------------------------------------------------------
Task<bool> RW_TerrainManagerHD::MayGoOn(bool beside, int visit) const {
    while (beside && !SpareTime::Left()) co_await NextFrame();
    // Compared after the wait, since another Build or an Unload may have run in those frames.
    // Without `beside` there is no wait, just this check.
    co_return Alive() && visit == m_visit;
}
Task<> RW_TerrainManagerHD::Build(bool beside) {
    // Raising the number first makes an older Build that still waits drop out at its next check.
    const int visit = ++m_visit;
    for (auto& place : {HDTerrain, HDElements, CloudsTransform}) place->Clear(), place->SetActive(false);
    m_stands = false;
    m_sleeps = beside;
    m_field = nullptr;
    // Waits for the models as well as for the build by rule, because only then is it known which
    // of them is to stand. In a hurry it takes what is there.
    while (!Hurries() && ((m_making && !m_making->Finished()) || !m_loading.Finished())) {
        co_await NextFrame();
        if (!co_await MayGoOn(beside, visit)) co_return;
    }
    // With no result m_made stays as it is. FinishElements needs this: it fills m_made itself and
    // drops the task before it calls Build.
    if (auto made = m_making ? m_making->Result() : nullptr) m_made = *made;
    m_making.reset();
    const Made made = m_made;                          // also if the airport is left while it is built
    if (m_terrain) Instantiate(*m_terrain, HDTerrain.Get());
    if (m_elements) {
        Node& elements = Instantiate(*m_elements, HDElements.Get());
        if (!elements.Children().empty()) m_field = elements.Children().front();
    } else if (made.field) {
        const Ref<Node> field = co_await made.field->StandUp(&Node::Make("Elements", HDElements.Get()), true, beside);
        if (!co_await MayGoOn(beside, visit)) co_return;
        // Set only after the check: a newer Build has already put m_field to null and must not be
        // handed a node of this one.
        m_field = field;
        // where the loader doesn't take them for the airport's own at the next visit
        const std::string name = "Ways/" + TerrainHDName;
        if (beside) co_await LoadTemplateBeside(name, made.ways); else LoadTemplate(name, made.ways);
        if (!co_await MayGoOn(beside, visit)) co_return;
        Instantiate(name, HDTerrain.Get());
    } else LogWarning("There is nothing to show of the airport " + TerrainHDName);
    if (!co_await MayGoOn(beside, visit)) co_return;
    if (m_field) {
        RW_Main::LoadAdditionalObjecs(TerrainHDName, *m_field);
        Airfield::Furnish(*m_field, 60, 30);
    }
    if (!co_await MayGoOn(beside, visit)) co_return;
    Clouds::Scatter(*CloudsTransform, 200, 400, Vec2(-40000), Vec2(80000));
    // Comes last, as Prepared depends on it: the switch in flight has to wait until the furnishing
    // and the clouds are there too.
    m_stands = true;
}
void RW_TerrainManagerHD::FinishElements() {
    if (m_stands) return;
    // Does the background's work here and now and lets go of the task. The Build that follows
    // starts from the beginning and outdates the one still waiting.
    if (m_making) m_made = m_make(), m_making.reset();
    Build(false);
}
void RW_TerrainManagerHD::Complete() {
    auto world = RW_WorldManager::instance;
    if (airport) world->Airports.push_back(airport), world->LoadedAirports.push_back(airport);
    HDElements->SetActive(true);
    if (m_field) m_field->SetActive(true);
    // What was built beside a flight is switched on bit by bit in Wake; otherwise ground and
    // clouds appear at once.
    if (m_sleeps) Wake(); else HDTerrain->SetActive(true), CloudsTransform->SetActive(true);
}
// Who comes in flight is still 40 km away: not all of it has to be there in the same frame.
Task<> RW_TerrainManagerHD::Wake() {
    // Takes the number without raising it, for this still belongs to the visit that Build began.
    // An Unload in between ends it.
    const int visit = m_visit;
    for (auto& place : {HDTerrain, CloudsTransform}) {
        co_await NextFrame();
        if (!co_await MayGoOn(false, visit)) co_return;
        place->SetActive(true);
    }
    co_await Airfield::WakeSolids(m_field);
}

// The world manager waits for this task to finish before it goes over to the next ground.
Task<> RW_TerrainManagerHD::Leave() { return Airfield::TakeSolids(m_field); }
void RW_TerrainManagerHD::Unload() {
    GroundManager::Unload();
    // Stops a Build or Wake that is still waiting, so that it puts nothing into the nodes emptied
    // below.
    ++m_visit;
    m_stands = false;
    Empty(HDTerrain), Empty(HDElements), Empty(CloudsTransform);
    if (auto world = RW_WorldManager::instance) {
        std::erase(world->LoadedAirports, airport);
        // Searched from the back, where Complete appends, and at most one entry goes. A reverse
        // iterator's base lies one behind its element, hence the next: in a list A, B, A the last
        // A is found with base 3, and next gives 2, its index.
        if (auto twice = std::find(world->Airports.rbegin(), world->Airports.rend(), airport); airport && twice != world->Airports.rend())
            world->Airports.erase(std::next(twice).base());
    }
    m_made = {}, m_making.reset();
}

// ---- Places -----------------------------------------------------------------------------------------------------------------------------
Vec3 RW_TerrainManagerHD::WorldPositionFromCoords(float latitude, float longitude, float Altitude) const {
    // Without a zone there is no origin to measure from, and the result is the scene's middle.
    if (!m_zone) return Vec3(0);
    float northing = 0, easting = 0;
    WGS1984::LatLongZonetoUTM(latitude, longitude, m_zone->m_UTMZoneInt, northing, easting);
    return {easting - m_zone->UTMEasting, Altitude, northing - m_zone->UTMNorthing};
}
RW_Coordinate RW_TerrainManagerHD::CoordsFromWorldPosition(Vec3 position) const {
    RW_Coordinate at;
    if (m_zone)
        WGS1984::UTMtoLL(position.z + m_zone->UTMNorthing, position.x + m_zone->UTMEasting, m_zone->UTMZone, at.Latitude, at.Longitude);
    return at;
}
RW_Coordinate RW_TerrainManagerHD::CoordsFromWorldPositionFixedForMap(Vec3 position) const {
    // Linear, so it is good near the airport only: at 60 degrees, 55566 m to the east add one
    // degree of longitude.
    return {Longitude + position.x / m_per_deg_lon, Latitude + position.z / m_per_deg_lat};
}

void RW_TerrainManagerHD::OnFixedUpdate() {
    auto flight = WorldFlight::Active;
    auto aircraft = flight ? flight->Aircraft() : Ref<Node>();
    // The world manager decides by CurrentCoord when to change the ground. In a replay it
    // therefore stays where it was.
    if (Master::Replay || !Loaded || !aircraft) return;
    *RW_WorldManager::instance->CurrentCoord = CoordsFromWorldPosition(aircraft->Position());
}
void RW_TerrainManagerHD::OnUpdate() {
    GroundManager::OnUpdate();
    auto eye = Camera::Main();
    if (!Loaded || !eye) return;
    // Follows the camera, not the airplane. Rounding changes the middle square once the eye is
    // half a square away from it.
    const Vec3 at = eye->node->Position() / Land::Size;
    m_land->Follow(RoundToInt(at.x), RoundToInt(at.z));
}

IAirportLoader* RW_TerrainManagerHD::AirportLoader() {
    // A loader that already sits on the node goes before the default one, which is added only if
    // there is none.
    if (!m_loader) m_loader = node->Get<IAirportLoader>();
    if (!m_loader) m_loader = Ref<IAirportLoader>(&node->Add<AirportResourcesLoader>());
    return m_loader.Get();
}

}  // namespace game
