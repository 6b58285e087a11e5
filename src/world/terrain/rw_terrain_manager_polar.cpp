/*
 * Shows the ground around a pole, where a place is given by its distance and direction from the
 * pole's point in the scene. Prepare lays the starting place at the origin with the pole on the z
 * axis, and the conversions both ways work from m_poloPosition. When the airplane gets more than
 * half a square from the middle, Shift moves pole, land, clouds and whatever flies back by one
 * square. IsLoading then holds off the next shift until the land is ready.
 */
#include "world/terrain/rw_terrain_manager_polar.h"

#include "app/master.h"
#include "world/scenery/clouds.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(RW_TerrainManagerPolar, GroundManager)

void RW_TerrainManagerPolar::Prepare(const RW_Coordinate& around) {
    node->SetActive(true);
    LongitudeWidth = LatitudeHeight = Land::Size;
    m_pole = around.Latitude > 0 ? 90 : -90;
    // Signed: from 80 degrees north the pole lies 10 * 111656 = 1116560 m up the z axis, from 80
    // south as far down it.
    m_poloPosition = {0, 0, (m_pole - around.Latitude) * Degree};
    m_polarStartLongitude = around.Longitude;
    Begin(MakeFrame(), around);
}

// As many as over the nine squares elsewhere. The wind and whoever flies on find them again and again.
void RW_TerrainManagerPolar::Complete() {
    if (!m_clouds) m_clouds = &Node::Make("Clouds", node);
    constexpr float wide = 3 * Land::Size;
    Clouds::ScatterOverLand(*m_clouds, Vec2(-wide / 2), Vec2(wide));
}

Land::Frame RW_TerrainManagerPolar::MakeFrame() const {
    Land::Frame frame;
    frame.toMap = [this](Vec2 place) {
        const RW_Coordinate at = CoordsFromWorldPosition({place.x, 0, place.y});
        const double middle = WorldMap::CalculatePixelFromLongitude(m_polarStartLongitude);
        return Vec2(float(WorldMap::Near(WorldMap::CalculatePixelFromLongitude(at.Longitude), middle)),
            float(WorldMap::CalculatePixelFromLatitude(at.Latitude)));
    };
    frame.textureSet = 2;
    return frame;
}

// ---- Places -----------------------------------------------------------------------------------------------------------------------------
float RW_TerrainManagerPolar::Heading(Vec3 from) const {
    const float angle = std::atan2(m_poloPosition.x - from.x, m_poloPosition.z - from.z);
    // In the south half a turn is added, so that the angle is that of the way from the pole and
    // the longitude comes out by the same formula.
    return m_pole > 0 ? angle : angle + Pi;
}
Vec3 RW_TerrainManagerPolar::WorldPositionFromCoords(float Latitude, float Longitude, float Altitude) const {
    // The distance is negative in the south, which lets one formula serve both poles. At 89 north
    // and 90 degrees east of the start the angle is -90, so the place lies 111656 m to the pole's
    // east.
    const float far = (m_pole - Latitude) * Degree, angle = Radians(m_polarStartLongitude - Longitude);
    return {m_poloPosition.x - far * std::sin(angle), Altitude, m_poloPosition.z - far * std::cos(angle)};
}
RW_Coordinate RW_TerrainManagerPolar::CoordsFromWorldPosition(Vec3 position) const {
    const float far = glm::distance(Vec2(position.x, position.z), Vec2(m_poloPosition.x, m_poloPosition.z)) / Degree;
    float longitude = m_polarStartLongitude - Degrees(Heading(position));
    // Takes out whole turns: 190 becomes -170.
    longitude -= 360 * std::round(longitude / 360);
    return {longitude, m_pole > 0 ? m_pole - far : m_pole + far};
}

// ---- Flying on --------------------------------------------------------------------------------------------------------------------------
void RW_TerrainManagerPolar::OnFixedUpdate() {
    auto flight = WorldFlight::Active;
    auto aircraft = flight ? flight->Aircraft() : Ref<Node>();
    auto world = RW_WorldManager::instance;
    if (Master::Replay || !Loaded || !aircraft || !world) return;
    const Vec3 at = aircraft->Position();
    *world->CurrentCoord = CoordsFromWorldPosition(at);
    world->PoleHeading = Degrees(Heading(at));
    // The position goes on being reported while the land catches up, but a second shift has to
    // wait.
    if (IsLoading) return;
    // One axis at a time, north and south first. Who crosses a corner is shifted along the other
    // axis once the land is ready again.
    const float edge = LatitudeHeight / 2;
    if (at.z > edge) Shift(0, 1);
    else if (at.z < -edge) Shift(0, -1);
    else if (at.x > edge) Shift(1, 0);
    else if (at.x < -edge) Shift(-1, 0);
    else return;
    flight->ResetReplay();
}
void RW_TerrainManagerPolar::Shift(int east, int north) {
    IsLoading = true;
    m_shifted = Time::now;
    // The world moves against the flight: 10 m beyond the northern edge becomes 10 m inside the
    // southern one.
    const Vec3 by = Vec3(float(-east), 0, float(-north)) * LatitudeHeight;
    m_poloPosition += by;
    m_land->MoveBy(-east, -north);
    // Made after the pole has moved, because the frame's toMap works from m_poloPosition.
    auto frame = MakeFrame();
    frame.pattern = LandPattern::current;
    m_land->SetFrame(std::move(frame));
    if (m_clouds) m_clouds->SetPosition(m_clouds->Position() + by);
    RW_WorldManager::instance->MoveWorldAirsDelta(by);
}
void RW_TerrainManagerPolar::OnUpdate() {
    GroundManager::OnUpdate();
    if (!Loaded) return;
    m_land->Follow(0, 0);
    if (IsLoading && m_land->Ready()) IsLoading = false;
}

}  // namespace game
