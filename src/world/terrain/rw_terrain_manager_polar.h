#pragma once
#include "app/loading/i_update_progress.h"
#include "world/places/rw_coordinate.h"

namespace game {

// The ground around the poles, where the world's map ends. The pole is a point in the scene; distance and direction to it give the place.
class RW_TerrainManagerPolar : public Component {
public:
    float TerrainWidth = 0, TerrainHeight = 0;         // metres
    float LongitudeWidth = 0, LatitudeHeight = 0;      // metres from tile to tile
    bool Loaded = false, IsLoading = false;

    void LoadWorld(Ref<IUpdateProgress> updateProgress);
    void Unload();
    Vec3 WorldPositionFromCoords(float Latitude, float Longitude, float Altitude = 0) const;
    RW_Coordinate CoordsFromWorldPosition(Vec3 position) const;
};

}  // namespace game
