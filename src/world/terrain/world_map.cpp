#include "world/terrain/world_map.h"

#include "assets/bundle_cache.h"
#include "world/terrain/earth.h"

#include <glm/gtc/constants.hpp>

namespace game {

static constexpr double kScale = 2607.594515054685;   // pixels for a radian at the equator

double WorldMap::CalculatePixelFromLatitude(double latitude) {
    return std::asinh(std::tan(std::clamp(latitude, -89.9, 89.9) * (glm::pi<double>() / 180))) * kScale + 5376;
}
double WorldMap::CalculateLongitudeFromPixel(double x, bool wrapped) {
    const double longitude = x / 16384 * 360 - 180;
    return !wrapped ? longitude : longitude > 180 ? longitude - 360 : longitude < -180 ? longitude + 360 : longitude;
}
double WorldMap::CalculateLatitudeFromPixel(double y) { return std::asin(std::tanh((y - 5376) / kScale)) * (180 / glm::pi<double>()); }

std::shared_ptr<Texture> WorldMap::LoadQuadrant(int column, int row) {
    column = (column % Columns + Columns) % Columns;
    const std::string name = Format("heightdata_{0:00}_{1:00}", column, row);
    if (auto drawn = BundleCache::LoadFromResourcesOrBundle<Texture>("rworld/heights", name, "heights")) return drawn;
    const Earth& earth = Earth::Get();
    auto picture = Texture::Make(Quadrant, Quadrant, false);
    std::vector<uint32_t> pixels;
    for (int y = 0; y < Quadrant; ++y) {
        for (int x = 0; x < Quadrant; ++x) {
            const auto spot = earth.At(column * Quadrant + x, row * Quadrant + y);
            pixels.push_back(Color(Clamp01((spot.height + Datum) / Height), Clamp01(spot.water * 2 - 1), spot.people).Bytes());
        }
    }
    picture->SetPixels(pixels);
    return picture;
}

}  // namespace game
