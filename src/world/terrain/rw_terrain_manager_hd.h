#pragma once
#include "app/loading/i_update_progress.h"
#include "world/places/rw_coordinate.h"

namespace game {

class RW_Airport;

// The surroundings of a hub: one piece of land, the airport in its middle, in metres of the zone's UTM grid.
class RW_TerrainManagerHD : public Component {
public:
    Ref<Node> HDTerrain, HDElements, CloudsTransform, TreesTransform;    // what it makes stands below them
    FIELDS(HDTerrain, HDElements, CloudsTransform, TreesTransform)

    bool Loaded = false, IsLoading = false;
    std::string TerrainHDName;                         // the airport's ident
    float Latitude = 0, Longitude = 0;
    int Parts = 0;
    float m_per_deg_lat = 0, m_per_deg_lon = 0;
    std::shared_ptr<RW_Airport> airport;

    void LoadWorld(Ref<IUpdateProgress> updateProgress);                 // the world manager's CurrentZoneHD
    void Unload();
    Vec3 WorldPositionFromCoords(float Latitude, float Longitude, float Altitude = 0) const;
    RW_Coordinate CoordsFromWorldPosition(Vec3 position) const;
    RW_Coordinate CoordsFromWorldPositionFixedForMap(Vec3 position) const;               // flat, for the map in flight
};

}  // namespace game
