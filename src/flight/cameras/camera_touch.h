#pragma once
#include "engine/engine.h"

namespace game {

// Looks around with a finger or the mouse, from outside.
class CameraTouch : public Component {
public:
    static inline Ref<CameraTouch> instance;
    bool InteractionEnabled = true;
    Rect rectBoundingBox;                                                // of the screen, in pixels: where the finger counts
    void Reset() {}                                                      // straight ahead
protected:
    void OnCreate() override { instance = this; }
};

// The same inside the cockpit.
class CameraCockpitTouch : public Component {
public:
    bool InteractionEnabled = true;
    Rect rectBoundingBox, rectBoundingBox1;
    void Reset() {}
    void SetPanAngle(Vec2 angle) {}                                      // -1 to 1
};

}  // namespace game
