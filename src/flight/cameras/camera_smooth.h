#pragma once
#include "engine/engine.h"

namespace game {

// The camera behind the airplane. It trails it softly, looks ahead of it, and leans with it. Its node is the cameras' rig; the first child
// carries the camera itself, which swings around the airplane when the player looks around.
class CameraSmooth : public Component {
public:
    Ref<Node> Target;                                                    // the airplane
    float distance = 10, height = 4;                                     // metres from it
    float TimeBack = 3;                                                  // seconds until it looks ahead again, once nobody looks around
    float AngleYOffset = 0;                                              // looks down more: 0.3 on taxiways

    // Glides from where it is to its place, in so many seconds.
    void SmoothIn(float translationTime, Callback<> onSmoothInEnded = {});
    void ApplyStartCameraPosition();                                     // far behind, for a long way in
    void Reset();                                                        // straight from behind again
    void SetPanAngle(Vec2 angle) { if (!m_rotating) m_angleX = angle.x, m_angleY = angle.y; } // looks around: -1 to 1
    void ToggleRotation();                                               // circles the airplane all the time

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFixedUpdate() override;

private:
    void Follow(const class Aircraft& plane, float dt);
    void LookAround(const Aircraft& plane, float dt);
    void Straighten();                                                   // the camera within the rig
    void BeginSmoothIn(float seconds);
    Ref<Camera> Lens() const;

    float m_angleX = 0, m_angleY = 0, m_currentX = 0, m_currentY = 0;    // -1 to 1; degrees around it and over it, by now
    float m_currentDistance = 10, m_runningHeight = 4, m_nearer = 1;     // than that distance: a part of it
    float m_b = 0, m_heightDampingFactor = 0, m_rotationDamping = 2;     // its roll, degrees; shares of the way a second
    float m_translationTime = 1, m_translationElapsedTime01 = 1, m_timeBack = -1;
    float m_currentRafficaX = 0, m_currentRafficaY = 0;                  // gusts: metres, and parts of a look
    Quat m_shaken{1, 0, 0, 0};                                           // by rough air, at this moment
    Vec3 m_localTraslation{0};                                           // where the glide began, as the airplane sees it
    Rect m_frame = Camera::Whole;                                        // of the lens, then
    bool m_rotating = false;
    Callback<> m_onSmoothInEnded;
    Ref<Node> m_cameraObject;
    FIELDS(Target, distance, height, m_rotationDamping, TimeBack)
};

}  // namespace game
