#pragma once
#include "engine/engine.h"

namespace game {

// The marker over a place to fly to: its pictures scroll, and it grows with the distance to the aircraft.
class TargetAnimation : public Component {
public:
    static inline std::function<std::optional<Vec3>()> AircraftPosition; // the player's; none: nobody flies
protected:
    void OnCreate() override;
    void OnUpdate() override;
private:
    float rotateVelocity = 0.4f, scaleVelocity = 0.2f, scaleAmount = 0.1f;
    Vec3 ScaleBase{3, 0, 3}, ScaleIncrease{17, 50, 17};
    float stopZoomDistance = 200, maxDistance = 6000;                    // metres
    Ref<MeshRenderer> drawing;
    FIELDS(rotateVelocity, scaleVelocity, scaleAmount, ScaleBase, ScaleIncrease, stopZoomDistance, maxDistance)
};

}  // namespace game
