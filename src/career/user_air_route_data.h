#pragma once
#include "model/player_records.h"
#include "world/places/rw_coordinate.h"

namespace game {

// An air route that the player has opened.
class UserAirRouteData : public AirRouteRecord {
public:
    UserAirRouteData() = default;
    explicit UserAirRouteData(AirRouteRecord record) : AirRouteRecord(std::move(record)) {}

    // The way along the great circle, from the hub on, in legs below 700 km: so it bends on the map as it should.
    const std::vector<RW_Coordinate>& RoutePath() const;
    // The same airports: another airplane makes no other route, the way back does.
    friend bool operator==(const UserAirRouteData& a, const UserAirRouteData& b) {
        return a.AirportHubID == b.AirportHubID && a.AirportOtherID == b.AirportOtherID;
    }

private:
    mutable std::vector<RW_Coordinate> m_path;        // made when first asked for
};

}  // namespace game
