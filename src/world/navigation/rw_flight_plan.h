#pragma once
#include "world/flights/rw_flight.h"

namespace game {

// A route of one's own: airports in order, and the points between them that known waypoints offer.
class RW_FlightPlan {
public:
    using Waypoint = std::shared_ptr<RW_Waypoint>;
    float TotalDistance = 0;                           // metres, from airport to airport
    float MinimumOrthodromicKmDistance = 300;          // legs of this length or more are divided

    const std::vector<Waypoint>& Points() const { return m_points; }
    const std::vector<Waypoint>& Targets() const { return m_targets; }
    void Reset();
    void AddTarget(const Waypoint& target);
    bool RemoveAirport(const std::string& ident);      // false when it is no target
    void ReRouteAll();

    std::string SerializeData() const;                 // "EGLL;LFPG;"
    void SaveData() const;                             // among the preferences
    bool LoadData();
    bool LoadData(const std::string& data);            // false at the first unknown airport; those before it stay
    void LoadFlight(const RW_Flight& flight);

    std::string GetOriginMetar() const;
    std::string GetDestinationMetar() const;
    std::shared_ptr<RW_Weather> GetOriginWeather() const;                // the player's own settings where none is known
    std::shared_ptr<RW_Weather> GetDestinationWeather() const;

private:
    void AddTargetToRoutePoints(const Waypoint& target);
    void AddRoutePoint(const Waypoint& point);
    Waypoint NearestRoutePoint(const RW_Coordinate& place) const;
    void UpdateDistance();
    std::vector<Waypoint> m_points, m_targets;
};

}  // namespace game
