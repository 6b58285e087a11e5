#include "career/user_air_route_data.h"

#include "foundation/string_ext.h"
#include "world/rw_main.h"

namespace game {

static constexpr float LongestLeg = 700'000;          // metres

static void Add(std::vector<RW_Coordinate>& path, const RW_Coordinate& point) {
    while (!path.empty() && path.back() - point >= LongestLeg) Add(path, RW_Coordinate::CalculateOrthodromicMidPoint(path.back(), point));
    path.push_back(point);
}
const std::vector<RW_Coordinate>& UserAirRouteData::RoutePath() const {
    if (!m_path.empty()) return m_path;
    auto hub = RW_Main::GetAirport(AirportHubID), other = RW_Main::GetAirport(Split(AirportOtherID).front());
    if (hub && other) Add(m_path, *hub), Add(m_path, *other);
    return m_path;
}

}  // namespace game
