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
    void SetPanAngle(Vec2 angle) { if (!rotating) AngleX = angle.x, AngleY = angle.y; }      // looks around: -1 to 1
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

    float AngleX = 0, AngleY = 0, currentX = 0, currentY = 0;            // -1 to 1; degrees around it and over it, by now
    float currentDistance = 10, runningHeight = 4;
    float b = 0, heightDampingFactor = 0, rotationDamping = 2;           // its roll, degrees; shares of the way a second
    float translationTime = 1, translationElapsedTime01 = 1, timeBack = -1;
    float currentRafficaX = 0, currentRafficaY = 0;                      // gusts: metres, and parts of a look
    Quat m_shaken{1, 0, 0, 0};                                           // by rough air, at this moment
    Vec3 localTraslation{0};                                             // where the glide began, as the airplane sees it
    bool rotating = false;
    Callback<> OnSmoothInEnded;
    Ref<Node> cameraObject;
    FIELDS(Target, distance, height, rotationDamping, TimeBack)
};

}  // namespace game
