#pragma once
#include "flight/traffic/rw_other_airplane.h"

namespace game {

// What one notices of an airplane that others fly, beside its shape. One hears it, its beacons flash while its engines run, and on the
// runway and above it there are strobes and landing lights, too. Flaps come out to take off and to land, spoilers after touchdown.
class OtherAirplaneSigns : public Component {
public:
    float Power() const { return m_power; }                              // of its engines: 0 they stand, 1 full

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void MoveWings(float speed);
    std::vector<Ref<Node>> m_beacons, m_strobes, m_landing;              // of the whole model, and of the plain one
    Ref<AudioSource> m_idle, m_full;
    Ref<RW_OtherAirplane> m_airplane;
    std::vector<Ref<Node>> m_flaps, m_spoilers;                          // the hinges of the whole model
    float m_flap = 0, m_spoiler = 0;                                     // degrees
    Vec3 m_place{0};
    float m_power = 0, m_clock = 0;                                      // seconds: all blink at their own time
    FIELDS(m_beacons, m_strobes, m_landing, m_idle, m_full)
};

}  // namespace game
