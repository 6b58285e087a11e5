#pragma once
#include "world/places/rw_waypoint.h"

namespace game {

// A quadrant of the world's map: what its ground looks like, and which airports and weather stations lie in it. Making one tells the world
// manager of them.
class RW_WorldPart : public std::enable_shared_from_this<RW_WorldPart> {
public:
    int TextureSet = 1;                                // of the ground's pictures
    std::string WorldArea = "Europe";
    float LongitudeWidth = 0, LatitudeHeight = 0;      // metres
    float QuadroCenterLongitude = 0, QuadroCenterLatitude = 0;
    int QuadroX = 0, QuadroY = 0;
    Rect QuadroCoords;                                 // degrees, x is the longitude

    static std::shared_ptr<RW_WorldPart> Load(int quadro_x, int quadro_y) {
        auto part = std::make_shared<RW_WorldPart>();
        part->LoadWorldPart(quadro_x, quadro_y);
        return part;
    }
    void LoadWorldPart(int quadro_x, int quadro_y);
    bool IsCurrent() const;                            // the airplane is over it
    const std::vector<std::shared_ptr<RW_Waypoint>>& GetWaypoints();     // loaded when first asked for
    static const char* GetWorldArea(int WorldAreaCode);
    static int TextureSetAt(const RW_Coordinate& place);                 // also without a world around it

private:
    std::vector<std::shared_ptr<RW_Waypoint>> m_waypoints;
    bool m_waypointLoaded = false;
};

}  // namespace game
