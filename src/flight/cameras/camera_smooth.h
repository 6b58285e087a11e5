#pragma once
#include "engine/engine.h"

namespace game {

// The camera behind the airplane. It trails it softly, looks ahead of it, and leans with it. Its node is the cameras' rig; the first child
// carries the camera itself.
class CameraSmooth : public Component {
public:
    Ref<Node> Target;                                                    // the airplane
    float distance = 10, height = 4;                                     // metres from it
    float AngleYOffset = 0;                                              // looks down more: 0.3 on taxiways

    // Glides from where it is to its place, in so many seconds.
    void SmoothIn(float translationTime, Callback<> onSmoothInEnded = {});
    void ApplyStartCameraPosition();                                     // far behind, for a long way in
    void Reset();                                                        // straight from behind again
    void SetPanAngle(Vec2 angle) { AngleX = angle.x, AngleY = angle.y; } // looks around: -1 to 1

protected:
    void OnCreate() override;
    void OnFixedUpdate() override;

private:
    float AngleX = 0, AngleY = 0;
    float b = 0, heightDampingFactor = 0, rotationDamping = 2, runningHeight = 4;
    float translationTime = 1, translationElapsedTime01 = 1;
    Vec3 localTraslation{0};
    Callback<> OnSmoothInEnded;
    Ref<Node> cameraObject;
    FIELDS(Target, distance, height, rotationDamping)
};

}  // namespace game
