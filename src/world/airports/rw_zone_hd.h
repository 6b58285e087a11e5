#pragma once
#include "world/places/rw_coordinate.h"

namespace game {

class RW_Airport;

// The surroundings of a hub, which the world shows in high detail. Inside a zone places are metres of its UTM grid.
class RW_ZoneHD {
public:
    std::string ID;                                    // of its airport
    RW_Coordinate ZoneCoord;                           // its middle
    int Parts = 0;                                     // in which its scene is loaded
    float RangeIn = 0, RangeOut = 0;                   // metres: nearer is inside, farther is outside, between them nothing changes
    std::string UTMZone;                               // "33T"
    float UTMEasting = 0, UTMNorthing = 0;             // metres
    std::shared_ptr<RW_Airport> Airport;
    int m_UTMZoneInt = 0;
    float FuseOffset = 0;                              // hours from UTC, without summer time (local_clock.h)

    RW_ZoneHD() = default;
    RW_ZoneHD(std::string ID, float latitude, float longitude, int parts, float rangeIn, float rangeOut, float fuseOffset);
    explicit RW_ZoneHD(const std::string& AirportIdent);

    static float HoursAt(std::string_view airport, float longitude);     // from UTC; by the zones' table, elsewhere by the longitude

    bool CheckIn(const RW_Coordinate& coord) const { return coord - ZoneCoord < RangeIn; }
    bool CheckOut(const RW_Coordinate& coord) const { return coord - ZoneCoord > RangeOut; }
};

}  // namespace game
