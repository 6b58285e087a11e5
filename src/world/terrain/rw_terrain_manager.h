#pragma once
#include "app/loading/i_update_progress.h"
#include "world/terrain/rw_terrain_part.h"

namespace game {

// The ground between 75 degrees south and north: 3 x 3 tiles with the airplane over the middle one. When it leaves that, the tiles behind it
// go ahead of it, and the world moves back by a tile.
class RW_TerrainManager : public Component {
public:
    std::shared_ptr<Texture> heightNoise;              // 65 x 65 and more; its alpha
    std::array<Ref<RW_TerrainPart>, 9> Terrains;       // Terrain1 to Terrain9
    float TerrainWidth = 0, TerrainHeight = 0;         // metres
    bool Loaded = false, IsLoading = false;
    int OffsetX = 0, OffsetY = 0;                      // tiles moved east and north since the world was loaded
    RW_Coordinate CenterCoordinate;                    // of the middle tile's middle
    float m_per_deg_lat = 0, m_per_deg_lon = 0;

    void LoadWorld(Ref<IUpdateProgress> updateProgress);
    void Unload();
    Vec3 WorldPositionFromCoords(float Latitude, float Longitude, float Altitude = 0) const;
    RW_Coordinate CoordsFromWorldPosition(Vec3 position) const;
};

}  // namespace game
