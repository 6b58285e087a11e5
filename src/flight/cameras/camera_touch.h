#pragma once
#include "engine/engine.h"

namespace game {

// Looking around with a finger, the mouse or keys, and zooming with two fingers or the right button. A tap looks straight ahead again. Who
// pulls a lever looks nowhere else.
// What it finds is the pan angle and the zoom of InputManager, each -1 to 1.
class TouchLook : public Component {
public:
    bool InteractionEnabled = true;
    Rect rectBoundingBox;                                                // of the screen, in pixels: where a finger may begin
    void Reset();                                                        // straight ahead

protected:
    void Read(float gain, Vec2 keys);                                    // pans for a whole screen's width; what the keys add, a second
    void Ease(Vec2 pan, float zoom);                                     // towards these
    void EaseToTarget() {
        Ease(glm::clamp(m_targetPan + m_targetPanDelta, -1.f, 1.f), glm::clamp(m_targetZoom + m_targetZoomDelta, -1.f, 1.f));
    }
    virtual bool MayBeginAt(Vec2 pixels) const { return rectBoundingBox.Contains(pixels); }
    static Vec2 KeyAxes();

private:
    void ReadMouse(float gain);
    void ReadTouches(float gain);
    void EndPan();

    Vec2 m_targetPan{0}, m_targetPanDelta{0};                            // what counts; what the finger adds until it leaves
    float m_targetZoom = 0, m_targetZoomDelta = 0;
    Vec2 m_firstTouchPosition{0}, m_secondTouchPosition{0};              // in parts of the screen
    float m_initialDistance = 0;                                         // of two fingers, when the second one came
    int m_mousedown = -1, m_fingerId1 = -1, m_fingerId2 = -1;            // -1: none
    bool m_held = false;                                                 // a mouse button, since the last frame
    bool m_dragging = false;
};

// The same around the airplane.
class CameraTouch : public TouchLook {
public:
    static inline Ref<CameraTouch> instance;
    bool ForcePanAndZoom = false;                                        // a mission shows something: fingers do nothing meanwhile
    Vec2 ForcedPanAngle{20, 20};
    float ForcedZoom = 2;
protected:
    void OnCreate() override { instance = this; }
    void OnUpdate() override;
    FIELDS(ForcePanAndZoom, ForcedPanAngle, ForcedZoom)
};

// The same in the cockpit, whose camera it turns. The one that looks out of the window turns alike.
class CameraCockpitTouch : public TouchLook {
public:
    Rect rectBoundingBox1;                                               // a finger may begin here, too
    void SetPanAngle(Vec2 angle) { m_angleX = angle.x, m_angleY = angle.y; } // -1 to 1
protected:
    void OnUpdate() override;
    bool MayBeginAt(Vec2 pixels) const override { return TouchLook::MayBeginAt(pixels) || rectBoundingBox1.Contains(pixels); }
private:
    float m_angleX = 0, m_angleY = 0, m_currentRafficaX = 0, m_currentRafficaY = 0;
    float m_MaxAngleY = 30, m_MaxAngleX = 28;                            // degrees
    FIELDS(m_MaxAngleY, m_MaxAngleX)
};

}  // namespace game
