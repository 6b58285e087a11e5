#pragma once
#include "world/map/map_listener.h"
#include "world/map/map_utils.h"

namespace game {

// The flat map and the camera above it: where a place on Earth lies on it, what part of it is in view, and how fingers and mouse move it.
// Its surface stands upright, scaleFactor units high, around the origin.
class MapMove : public Component {
public:
    static constexpr float WorldAspect = 32.f / 21;    // 64 squares wide, 42 high
    static constexpr float DRAG_TRESHOLD = 0.01f;      // of the screen: less is no drag
    static constexpr float START_MIN_CAMERA_SIZE = 250;

    Ref<Node> Map1;                                    // the surface
    Ref<Camera> refCamera;                             // looks at it, without perspective
    float scaleFactor = 1000;
    bool IsWorld = true;                               // else a block of 2 x 2 squares around the loaded land
    bool Polar = false;                                // a pole in the middle
    float PolarCenterLatitude = 90;                    // in the middle of the loaded land
    int QuadroX = 0, QuadroY = 0;                      // the block's south-west square; of the world's map, the middle one
    int Quadro4X = 0, Quadro4Y = 0;                    // the south-west one of the four nearest to it

    // The camera's size, half the height in view, stays between these.
    float MinCameraSize = START_MIN_CAMERA_SIZE, MinCameraSize_runtime = START_MIN_CAMERA_SIZE, MaxCameraSize = 500;
    bool Frozen = false;                               // no drag moves it, and no tap selects
    bool InputStartedOnAirport = false;                // the finger came down on a pin, which must not keep it from moving the map
    bool IsDragging() const { return m_dragging; }
    FIELDS(Map1, refCamera, scaleFactor, IsWorld, MinCameraSize)

    // In view, in degrees: x is the longitude. Across 180 the west is greater than the east.
    Vec2 CurrentCenter{0}, CurrentBoundP1{0}, CurrentBoundP2{0};
    float MapHeightExtension = 0;                      // metres from the south to the north edge
    float AspectRatio() const { return IsWorld ? WorldAspect : 1; }

    float GetMapXFromLongitude(float longitude) const;
    float GetMapYFromLatitude(float latitude) const;
    Vec2 PolarPosition(float latitude, float longitude) const;
    Vec2 MapPosition(float latitude, float longitude) const;             // in whichever way this map shows the Earth
    float LongitudeFromMapX(float x) const;            // both from the surface's lower left corner
    float LatitudeFromMapY(float y) const;
    static float GetQuadroXFromLongitude(float longitude) { return (longitude + 180) / 360 * 64; }
    static float GetQuadroYFromLatitude(float latitude);

    void InitializeCameraSize();                       // surface and limits as they suit the layout
    void SetOffset(Vec2 offset);                       // drags the map by parts of its surface; the camera stays above it
    void SetCameraSize(float size);                    // within the limits
    void UpdateBounds();                               // after each move: sends Map_Updated, then broadcasts MapChanged

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { InputStartedOnAirport = m_beganOccur = false; }              // it won't hear when the finger leaves
    void OnUpdate() override;
    virtual bool checkMap(Vec2 pixels, int finger) const;                // is it the map that is touched there?
    bool IsOverMap(Vec2 pixels) const;                                   // or one of its pins, for what only zooms

private:
    enum class Held { Nothing, Left, Right };
    Vec2 SurfaceScale() const { return {scaleFactor * (IsWorld ? 3 * WorldAspect : 1), scaleFactor}; }       // three times the world
    void ReadMouse();
    void ReadTouches();
    void Pinch(const std::vector<Input::Touch>& fingers);
    void ZoomTo(float size, Vec2 around);              // which is a part of the screen, from its middle
    void EndZoom();
    void Glide();

    Vec2 m_deltaPos{0}, m_lastPos{0}, m_touchCenter{0};                  // parts of the screen; around the third it zooms
    float m_totalDragDifference = 0, m_lastDistance = 0;                 // of this touch; between two fingers
    bool m_dragging = false, m_beganOccur = false, m_beganTwoOccur = false;
    Held m_mousedown = Held::Nothing;
    bool m_wasUp = true;                               // no button was held: a press begins now
};

}  // namespace game
