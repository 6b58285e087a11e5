/*
 * Works out the place and size of one map quadrant from its column and row, then reads its ground
 * from the world's settings texture and appends its airports and weather stations to the world
 * manager's lists. The geometry must come first, since whatever lies in the quadrant is found by
 * its bounds. Waypoints wait until they are asked for.
 */
#include "world/terrain/rw_world_part.h"

#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"
#include "world/weather/rw_weather.h"

namespace game {

// A code outside 0 to 9 gives an empty string, never null.
const char* RW_WorldPart::GetWorldArea(int WorldAreaCode) {
    static constexpr const char* names[] = {
        "Artic", "Pacific Ocean", "Antartica", "Atlantic Ocean", "Indian Ocean", "America", "Europe", "Asia", "Australia", "Africa"};
    return WorldAreaCode >= 0 && WorldAreaCode < 10 ? names[WorldAreaCode] : "";
}

int RW_WorldPart::TextureSetAt(const RW_Coordinate& place) {
    auto settings = Resources::Load<Texture>("World/Earth/settings");
    const double x = WorldMap::CalculatePixelFromLongitude(place.Longitude), y = WorldMap::CalculatePixelFromLatitude(place.Latitude);
    return settings ? RoundToInt(settings->Pixel(int(x / 256), int(y / 256)).r * 256) : 1;
}
bool RW_WorldPart::IsCurrent() const {
    auto world = RW_WorldManager::instance;
    return world && world->CurrentCoord && QuadroCoords.Contains(world->CurrentCoord->Coordinate());
}

void RW_WorldPart::LoadWorldPart(int quadro_x, int quadro_y) {
    QuadroX = quadro_x;
    QuadroY = quadro_y;
    m_waypointLoaded = false;
    m_waypoints.clear();
    // The column wraps at the date line: -1 becomes 63, so x is 16128, and 64 becomes 0. QuadroX
    // keeps the number as given, and the row doesn't wrap.
    const int column = quadro_x < 0 ? 63 : quadro_x >= 64 ? 0 : quadro_x, row = quadro_y, x = column * 256, y = row * 256;
    auto longitude = [](int pixel) { return float(WorldMap::CalculateLongitudeFromPixel(pixel)); };
    auto latitude = [](int pixel) { return float(WorldMap::CalculateLatitudeFromPixel(pixel)); };
    QuadroCenterLongitude = longitude(x + 128);
    QuadroCenterLatitude = latitude(y + 128);
    QuadroCoords = {{longitude(x), latitude(y)}, {longitude(x + 256), latitude(y + 256)}};
    LongitudeWidth = LatitudeHeight = std::cos(Radians(std::abs(QuadroCenterLatitude))) * 39103;
    TextureSet = 1;

    auto world = RW_WorldManager::instance;
    // Without a world the geometry stands, with texture set 1 and nothing registered.
    if (!world) return;
    if (world->settings) {
        const Color set = world->settings->Pixel(column, row);
        TextureSet = RoundToInt(set.r * 256);
        WorldArea = GetWorldArea(RoundToInt(set.g * 256));
    }
    if (RW_Main::AirportStaticData)
        for (auto& airport : RW_Main::AirportStaticData->Airports)
            if (QuadroCoords.Contains(airport->Coordinate())) world->Airports.push_back(airport), world->Waypoints.push_back(airport);
    // Needs QuadroCoords from above, and a shared_ptr that already owns this part, as in Load;
    // otherwise shared_from_this throws.
    if (IsCurrent()) world->CurrentWorldPart = shared_from_this();
    for (auto& weather : RW_Main::Weathers) if (QuadroCoords.Contains(weather->Coordinate())) world->Weathers.push_back(weather);
}

const std::vector<std::shared_ptr<RW_Waypoint>>& RW_WorldPart::GetWaypoints() {
    // The flag is set before loading, so an empty result isn't loaded again until LoadWorldPart
    // resets it.
    if (!std::exchange(m_waypointLoaded, true)) m_waypoints = RW_Main::LoadWaypoints(QuadroX, QuadroY);
    return m_waypoints;
}

}  // namespace game
