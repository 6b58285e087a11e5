#include "backend/world_lookup.h"

namespace game {

float WorldLookup::Place::DistanceTo(const Place& other) const {
    constexpr float degree = 0.017453292f, radius = 6'371'000;
    const float dLat = std::sin((other.Latitude - Latitude) * degree / 2), dLon = std::sin((other.Longitude - Longitude) * degree / 2);
    const float a = dLat * dLat + std::cos(Latitude * degree) * std::cos(other.Latitude * degree) * dLon * dLon;
    return 2 * radius * std::asin(std::min(1.0f, std::sqrt(a)));
}

}  // namespace game
