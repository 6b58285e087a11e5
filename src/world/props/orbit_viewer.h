#pragma once
#include "engine/draw/camera.h"
#include "engine/engine.h"

namespace game {

// Shows something from all sides: it turns by itself, or a finger or the mouse leads the camera around it. A pinch or the right button
// zooms, a tap leads back home.
class RotateAR1 : public Component {
public:
    bool AutoRotate = true;
    Ref<Node> AircraftCamera;                          // has the camera
    float Distance = 0;                                // metres from it; 0: it stands at z = -20, as seen from the front
    Vec3 roomLow{-1e6f}, roomHigh{1e6f};               // two corners of the room that it stays in
    Rect rectBoundingBox;                              // pixels: where a gesture may begin
    bool dragging = false;
    int mousedown = -1, fingerId1 = -1, fingerId2 = -1;                  // the button or the fingers of the gesture
    Vec2 firstTouchPosition{0}, secondTouchPosition{0};                  // parts of the screen
    float initialDistance = 0;                         // between two fingers when they went down
    Vec2 TargetPan{0}, TargetPanDelta{0};              // -1 to 1; what the gesture adds
    float TargetZoom = 0, TargetZoomDelta = 0;
    float currentX = 0, currentY = 0, currentZoom = 0; // degrees; what is shown, which follows smoothly
    FIELDS(AutoRotate, AircraftCamera, Distance, roomLow, roomHigh)

    void Reset();
    void Lead(Node& camera);                           // gently, from where it is
protected:
    void OnStart() override;
    void OnUpdate() override;
private:
    void Fit();                                        // to the window, whenever that changes
    bool FollowMouse();                                // false: the view rests in this frame
    void FollowFingers();
    void MoveCamera();
    Vec3 m_from{0};                                    // where the camera was, how it looked, and how far it has come from there: 0 to 1
    Quat m_fromRotation{1, 0, 0, 0};
    float m_fromView = 60, m_led = 1;
    bool m_left = false, m_right = false;              // buttons in the last frame
};

// What the camera looks at when a flight has ended.
class RotateAR2 : public Component {
public:
    float angle = 0;
    Ref<Node> target;
    Ref<Component> aircraft;
    FIELDS(angle, target)
};

}  // namespace game
