#pragma once
#include "world/map/map_utils.h"

namespace game {

// The flat map and the camera above it: where a place on Earth lies on it, and what part of it is in view. Its surface stands upright,
// scaleFactor units high, around the origin.
class MapMove : public Component {
public:
    static constexpr float WorldAspect = 32.f / 21;    // 64 squares wide, 42 high

    Ref<Node> Map1;                                    // the surface
    Ref<Camera> MapCamera;                             // looks at it, without perspective
    float scaleFactor = 1000;
    bool IsWorld = true;                               // else a block of 2 x 2 squares around the loaded land
    bool Polar = false;                                // a pole in the middle
    float PolarCenterLatitude = 90;                    // in the middle of the loaded land
    int QuadroX = 0, QuadroY = 0;                      // the block's south-west square; on the world's map, the one in the middle of the view
    int Quadro4X = 0, Quadro4Y = 0;                    // the south-west one of the four nearest to it
    FIELDS(Map1, MapCamera, scaleFactor, IsWorld)

    // In view, in degrees: x is the longitude. Across 180 the west is greater than the east.
    Vec2 CurrentCenter{0}, CurrentBoundP1{0}, CurrentBoundP2{0};
    float MapHeightExtension = 0;                      // metres from the south to the north edge
    float AspectRatio() const { return IsWorld ? WorldAspect : 1; }

    float GetMapXFromLongitude(float longitude) const;
    float GetMapYFromLatitude(float latitude) const;
    Vec2 PolarPosition(float latitude, float longitude) const;
    float LongitudeFromMapX(float x) const;            // both from the surface's lower left corner
    float LatitudeFromMapY(float y) const;
    static float GetQuadroXFromLongitude(float longitude) { return (longitude + 180) / 360 * 64; }
    static float GetQuadroYFromLatitude(float latitude);

    void UpdateBounds();                               // after each move; sends "MapChanged" down the tree, then "Map_Updated" to its node
};

}  // namespace game
