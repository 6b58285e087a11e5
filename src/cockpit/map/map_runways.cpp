#include "cockpit/map/map_runways.h"

#include "engine/draw/camera.h"
#include "world/airfields/airfields.h"
#include "world/map/map_move.h"
#include "world/props/runway_generator.h"
#include "world/rw_main.h"
#include "world/scenery/mesh_builders.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(MapRunways, UpdateEveryBase)

static constexpr float kAway = 0.01f;                  // degrees
static constexpr float kApproach = 10 * NauticalMile, kWide = 90;        // metres

static float MetresToTheEast(const RW_Coordinate& middle, double longitude) {
    return float(longitude - middle.Longitude) * 111'132.95f * std::cos(Radians(middle.Latitude));
}
static Vec3 Metres(const RW_Coordinate& middle, const Airfields::End& end) {
    return {MetresToTheEast(middle, end.longitude), 0, float(end.latitude - middle.Latitude) * 111'132.95f};
}

void MapRunways::UpdateEvery() {
    const auto& world = RW_WorldManager::instance;
    if (!m_mapMove || !world || !RW_Main::Flight) return;
    const auto& chart = world->TerrainMode == RW_TerrainMode::HD ? world->CurrentZoneHD : nullptr;

    const std::shared_ptr<RW_Airport> ends[] = {RW_Main::Flight->departureAirport(), RW_Main::Flight->arrivalAirport()};
    for (size_t i = 0; i < std::size(ends); ++i) {
        Field& field = m_fields[i];
        if (std::exchange(field.airport, ends[i]) != ends[i]) Build(field);
        if (!field.strips) continue;
        field.strips->Get<MeshRenderer>()->visible = !chart || chart->ID != field.airport->Ident;
        Place(field);                                  // the map shows another part of the world from time to time
    }
}

// A strip covers the middle half of what it is told to: so it is told twice the length.
void MapRunways::Build(Field& field) {
    if (field.strips) field.strips->Destroy();
    field.strips = nullptr;
    const auto* known = field.airport ? Airfields::Find(field.airport->Ident) : nullptr;
    if (!known) return;

    field.strips = &Node::Make(field.airport->Ident, node);
    Node& ways = Node::Make("Ways", field.strips.Get());
    auto& drawn = ways.Add<MeshRenderer>();
    drawn.materials = {m_approachMaterial};
    drawn.castsShadow = false;
    auto& lines = ways.Add<RLineRender>();
    lines.lookAt = Vec3(0, 1, 0);

    World_airport plan;
    for (auto& runway : known->runways) {
        const Vec3 from = Metres(*field.airport, runway.ends[0]), to = Metres(*field.airport, runway.ends[1]);
        const Vec3 way = glm::normalize(to - from) * kApproach;
        lines.AddLine(from, from - way, kWide, false);
        lines.AddLine(to, to + way, kWide, false);
        World_runway strip;
        strip.LEIdent = runway.ends[0].ident;
        strip.HEIdent = runway.ends[1].ident;
        strip.Lenght = 2 * glm::distance(from, to);
        strip.Heading = Degrees(std::atan2(to.x - from.x, to.z - from.z));
        strip.Offset = (from + to) / 2.f;
        plan.Runways.push_back(strip);
    }

    lines.BuildMesh();

    field.strips->layer = ways.layer = node->layer;
    auto& shown = field.strips->Add<MeshRenderer>();
    shown.materials = {m_material};
    shown.castsShadow = false;
    auto& generator = field.strips->Add<RunwayGenerator>();
    generator.RunwaysMeshes = {&shown};
    generator.BuildRunway(plan.Runways);
}

// In metres, flat on the map; around a pole north is not always up.
void MapRunways::Place(const Field& field) {
    const RW_Airport& middle = *field.airport;
    const Vec2 at = m_mapMove->MapPosition(middle.Latitude, middle.Longitude);
    const Vec2 east = m_mapMove->MapPosition(middle.Latitude, middle.Longitude + kAway) - at;
    const float scale = glm::length(east) / MetresToTheEast(middle, middle.Longitude + double(kAway));
    field.strips->SetLocalPosition({at, 0});
    field.strips->SetLocalRotation(glm::angleAxis(std::atan2(east.y, east.x), Vec3(0, 0, 1)) * FromEuler({-90, 0, 0}));
    field.strips->SetLocalScale(Vec3(scale));
}

}  // namespace game
