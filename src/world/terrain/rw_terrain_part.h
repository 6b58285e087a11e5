#pragma once
#include "engine/draw/terrain.h"
#include "world/places/rw_coordinate.h"

namespace game {

class RW_Airport;
class RW_TerrainManager;

// A tile of 30 x 30 km in the grid that follows the airplane: its ground from the world's map, its clouds, and the airports that stand on it.
class RW_TerrainPart : public Component {
public:
    static constexpr int Points = 65;                  // heights along a side, from south to north and from west to east

    Ref<RW_TerrainManager> TerrainManager;
    Ref<Terrain> PartTerrain;
    bool ValidData = false;                            // its heights count: neighbours may join theirs to them
    bool HasWater = false;
    int xx = 0, yy = 0;                                // since the world was loaded: which tile this is
    Rect Area;                                         // degrees, x is the longitude
    RW_Coordinate StartPoint;                          // its south-western corner
    int PartOffsetX = 0, PartOffsetY = 0;              // its cell: -1, 0 or 1 to the east and to the north
    float lx1 = 0, lx2 = 0, ly1 = 0, ly2 = 0;          // on the world's map: west, east, south, north
    std::vector<std::shared_ptr<RW_Airport>> loadedAirports;

    void Init(const Ref<RW_TerrainManager>& TerrainManager);
    void InitTerrain();                                // before the first load: new clouds
    void LoadTerrain(int offsetx, int offsety);        // at once
    void LoadTerrain(int offsetx, int offsety, float delay);             // over several frames, after so many seconds
    void Unload();
    static void ReleaseSplatTexture();                 // the pictures of the ground

protected:
    void OnDestroy() override;
};

}  // namespace game
