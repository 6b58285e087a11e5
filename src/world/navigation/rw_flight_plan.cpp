#include "world/navigation/rw_flight_plan.h"

#include "world/places/row.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather.h"

namespace game {

void RW_FlightPlan::Reset() {
    m_points.clear();
    m_targets.clear();
    TotalDistance = 0;
}
void RW_FlightPlan::AddTarget(const Waypoint& target) {
    if (!target) return;
    m_targets.push_back(target);
    AddTargetToRoutePoints(target);
    UpdateDistance();
}
bool RW_FlightPlan::RemoveAirport(const std::string& ident) {
    auto target = std::ranges::find(m_targets, ident, [](auto& waypoint) { return waypoint->Ident; });
    if (target == m_targets.end()) return false;
    m_targets.erase(target);
    ReRouteAll();
    return true;
}
void RW_FlightPlan::ReRouteAll() {
    m_points.clear();
    for (auto& target : m_targets) AddTargetToRoutePoints(target);
    UpdateDistance();
}
void RW_FlightPlan::UpdateDistance() {
    TotalDistance = 0;
    for (size_t i = 1; i < m_targets.size(); ++i) TotalDistance += *m_targets[i] - *m_targets[i - 1];
}

// ---- The way between two targets --------------------------------------------------------------------------------------------------------
static bool IsMadeUp(const RW_Waypoint& point) { return point.uid.starts_with("GPSROUTE__"); }
static void Number(RW_Waypoint& point, size_t number) {
    point.uid = "GPSROUTE__" + std::to_string(number);
    point.Ident = Format("R{0:000}", number);
}

void RW_FlightPlan::AddTargetToRoutePoints(const Waypoint& target) {
    while (!m_points.empty() && *m_points.back() - *target >= MinimumOrthodromicKmDistance * 1000) {
        const float left = *m_points.back() - *target;
        auto between = NearestRoutePoint(RW_Coordinate::CalculateOrthodromicMidPoint(*m_points.back(), *target));
        // Where hardly anything is known the next point may lie behind: then the leg stays as long as it is.
        if (!(*between - *target < left && *between - *m_points.back() < left)) break;
        AddTargetToRoutePoints(between);
    }
    AddRoutePoint(target);
}
void RW_FlightPlan::AddRoutePoint(const Waypoint& point) {
    if (IsMadeUp(*point)) Number(*point, m_points.size());
    m_points.push_back(point);
}
RW_FlightPlan::Waypoint RW_FlightPlan::NearestRoutePoint(const RW_Coordinate& place) const {
    auto known = RW_Main::LoadWaypoints(place.QuadroX(), place.QuadroY());
    auto nearest = std::ranges::min_element(known, {}, [&](auto& point) { return *point - place; });
    if (nearest != known.end()) return *nearest;
    auto point = std::make_shared<RW_Waypoint>("", "", "D", place);
    Number(*point, m_points.size());
    return point;
}

// ---- Kept, and made from a flight -------------------------------------------------------------------------------------------------------
constexpr const char* stored = "FlyPlan";
std::string RW_FlightPlan::SerializeData() const {
    std::string text;
    for (auto& target : m_targets) text += target->Ident + ";";
    return text;
}
void RW_FlightPlan::SaveData() const {
    Preferences::SetString(stored, SerializeData());
    Preferences::Save();
}
bool RW_FlightPlan::LoadData() { return LoadData(Preferences::GetString(stored)); }
bool RW_FlightPlan::LoadData(const std::string& data) {
    if (data.empty()) return false;
    Reset();
    for (size_t at = 0, end; at < data.size(); at = end + 1) {
        end = std::min(data.find(';', at), data.size());
        if (end == at) continue;
        auto airport = RW_Main::GetAirport(data.substr(at, end - at));
        if (!airport) return false;
        AddTarget(airport);
    }
    return true;
}
void RW_FlightPlan::LoadFlight(const RW_Flight& flight) {
    m_targets = {flight.departureAirport(), flight.arrivalAirport()};
    m_points.clear();
    for (auto& point : flight.FlightPath) m_points.push_back(std::make_shared<RW_FlightPoint>(point));
    if (m_points.empty()) return;
    m_points.front() = m_targets.front();
    m_points.back() = m_targets.back();
}

static RW_Airport* AirportOf(const RW_FlightPlan::Waypoint& point) {
    return point && point->isAirport() ? dynamic_cast<RW_Airport*>(point.get()) : nullptr;
}
static std::string MetarOf(RW_Airport* airport) {
    return airport ? airport->Ident + " " + std::string(Trimmed(airport->CurrentWeather()->Metar)) : "";
}
static std::shared_ptr<RW_Weather> WeatherOf(RW_Airport* airport) {
    return airport ? airport->CurrentWeather() : RW_Weather::GetFromSettings();
}
std::string RW_FlightPlan::GetOriginMetar() const { return m_points.empty() ? "" : MetarOf(AirportOf(m_points.front())); }
std::string RW_FlightPlan::GetDestinationMetar() const { return m_points.empty() ? "" : MetarOf(AirportOf(m_points.back())); }
std::shared_ptr<RW_Weather> RW_FlightPlan::GetOriginWeather() const {
    return WeatherOf(m_points.empty() ? nullptr : AirportOf(m_points.front()));
}
std::shared_ptr<RW_Weather> RW_FlightPlan::GetDestinationWeather() const {
    return WeatherOf(m_points.empty() ? nullptr : AirportOf(m_points.back()));
}

}  // namespace game
