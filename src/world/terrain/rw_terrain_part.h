#pragma once
#include "world/places/rw_coordinate.h"

namespace game {

class RW_Airport;
class RW_TerrainManager;

// A tile of 30 x 30 km in the grid that follows the airplane: which part of the world it shows, its clouds, and the airports that stand on
// it.
class RW_TerrainPart : public Component {
public:
    static constexpr float Size = 30000;               // metres

    Ref<Node> CloudsTransform, Elements;               // its clouds; its airports
    Ref<RW_TerrainManager> TerrainManager;
    bool ValidData = false;                            // its ground is there
    int xx = 0, yy = 0;                                // since the world was loaded: which tile this is
    Rect Area;                                         // degrees, x is the longitude, which goes on beyond 180
    RW_Coordinate StartPoint;                          // its south-western corner
    int PartOffsetX = 0, PartOffsetY = 0;              // its cell: -1, 0 or 1 to the east and to the north
    double lx1 = 0, lx2 = 0, ly1 = 0, ly2 = 0;         // on the world's map: west, east, south, north
    std::vector<std::shared_ptr<RW_Airport>> loadedAirports;

    void Init(RW_TerrainManager& TerrainManager);
    void InitTerrain();                                // before the first load: new clouds
    void LoadTerrain(int offsetx, int offsety);        // shows another part of the world
    void RefreshTerrainElements();                     // its airports, once their ground is there
    bool Builds() const { return m_builds.use_count() > 1; }     // an airport will stand soon
    void Unload();
    void DestroyTerrainElements();
    static void ReleaseSplatTexture();                 // the pictures of the ground

    bool Covers(const RW_Coordinate& place) const;      // one on the west or south edge, too

private:
    Task<> Stand(std::shared_ptr<RW_Airport> airport); // made by rule, beside the game
    void Record(const std::shared_ptr<RW_Airport>& airport, Node& instance);
    std::shared_ptr<int> m_builds = std::make_shared<int>();             // whoever builds here holds it, too
    int m_cell = 0;                                    // counts what it has shown
};

}  // namespace game
