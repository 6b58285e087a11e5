#pragma once
#include "world/map/map_move.h"

namespace game {

// Where things of the world lie on the screen's canvas: 768 units high, its origin in the middle of the screen.
class MapManager : public Component {
public:
    static constexpr float CanvasHeight = 768;

    Ref<MapMove> mapMove;
    Vec2 CurrentCenter{0}, CurrentBoundP1{0}, CurrentBoundP2{0};         // as the mover had them at its last move
    float MapHeightExtension = 0;
    FIELDS(mapMove)
    METHODS(Map_Updated)

    Vec3 CalculatePinPosition(float Latitude, float Longitude) const;
    Vec3 CalculatePinPosition360(float Latitude, float Longitude) const; // on the copy of the world that is next to the view
    Vec2 CalculateCoordinates(Vec2 Position) const;    // longitude and latitude below a pixel of the screen
    bool IsInMap(float Latitude, float Longitude) const;
    static float ClampLongitude(float longitude);      // one turn back, when it overshot 180
    float ActualZoom() const;                          // half the height in view
    float ActualZoomCorrected() const { return 0.125f * ActualZoom(); }

    void Map_Updated();

private:
    Vec3 ToCanvas(Vec2 place) const;
};

}  // namespace game
