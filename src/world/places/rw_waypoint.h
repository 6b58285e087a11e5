#pragma once
#include "world/places/rw_coordinate.h"

namespace game {

// A point that pilots steer by: a crossing of airways, a radio beacon, an airport, a runway.
class RW_Waypoint : public RW_Coordinate {
public:
    std::string Ident;
    std::string Type;                                  // one character, see the .cpp
    std::string uid;                                   // names it on the map, where idents repeat
    FIELDS(BASE(RW_Coordinate), Ident, Type, uid)

    RW_Waypoint() = default;
    RW_Waypoint(std::string uid, std::string Ident, std::string Type, const RW_Coordinate& at)
        : RW_Coordinate(at), Ident(std::move(Ident)), Type(std::move(Type)), uid(std::move(uid)) {}
    RW_Waypoint(const RW_Waypoint&) = default;
    RW_Waypoint(RW_Waypoint&&) = default;
    RW_Waypoint& operator=(const RW_Waypoint&) = default;
    RW_Waypoint& operator=(RW_Waypoint&&) = default;
    virtual ~RW_Waypoint() = default;

    // "45.5;9.25;E;ABC". None, and a warning, when something is missing in it.
    static std::optional<RW_Waypoint> Parse(std::string_view Value);
    std::string ToString() const;                      // the same, with a line feed
    void NameByPlace();                                // its uid

    const char* Description() const;                   // "VOR"
    int IconId() const;                                // on the map; 999 for an unknown kind
    bool isAirport() const { return Type == "X" || Type == "Y"; }        // or one of its runways
};

}  // namespace game
