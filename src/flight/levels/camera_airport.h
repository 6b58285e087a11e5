#pragma once
#include "flight/cameras/looking.h"

namespace game {

class RW_OtherAirplane;

// Watches an airport and its airplanes, from ever new places: low beside one of them, where a terminal or the horizon stands behind it.
class CameraAirport : public Component {
public:
    void StartCamera(const Ref<RW_OtherAirplane>& airplane);
    void StartCamera(Vec3 place);
    void Stand(Vec3 at, Vec3 towards);                 // there, gliding on slowly, until another shot begins
    void Reset();                                                        // a new shot

protected:
    void OnFixedUpdate() override;

private:
    void Circle(Vec3 place);
    void BeginBeside();
    Vec3 Seen() const;                                 // the airplane's middle
    Vec3 Beside(float angle) const;
    float Behind(Vec3 from) const;                     // how well what is seen behind the airplane from there sets it off
    Ref<RW_OtherAirplane> m_otherAirplane;
    CircleShot m_shot;
    std::optional<Vec3> m_terminal;                    // the hall behind the nearest gate
    bool m_isBeside = false;                           // of an airplane, or of where it was
    bool m_cuts = false;                               // the next picture is taken from another place
    float m_angle = 0, m_turns = 0;                    // beside an airplane: radians, and each second
    float m_far = 80, m_middle = 0, m_lens = 25;       // metres from it; how far its middle lies before its node; degrees
    float m_untilLook = 0;                             // seconds until it asks whether something has come before the lens
    std::optional<Vec3> m_towards;                     // while it only stands
};

}  // namespace game
