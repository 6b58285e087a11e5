#pragma once
#include "flight/cameras/looking.h"

namespace game {

class RW_OtherAirplane;

// Watches an airport and its airplanes, from ever new places.
class CameraAirport : public Component {
public:
    void StartCamera(const Ref<RW_OtherAirplane>& airplane);
    void StartCamera(Vec3 place);
    void Stand(Vec3 at, Vec3 towards);                 // there, gliding on slowly, until another shot begins
    void Reset();                                                        // a new shot

protected:
    void OnFixedUpdate() override;

private:
    void Begin(Vec3 from, Vec3 velocity);
    Ref<RW_OtherAirplane> m_otherAirplane;
    CircleShot m_shot;
    std::optional<Vec3> m_towards;                     // while it only stands
};

}  // namespace game
