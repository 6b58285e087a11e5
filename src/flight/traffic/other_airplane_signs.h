#pragma once
#include "flight/traffic/rw_other_airplane.h"

namespace game {

// What one notices of an airplane that others fly, beside its shape. One hears it, its beacons flash while its engines run, and on the runway
// and above it there are strobes and landing lights, too.
class OtherAirplaneSigns : public Component {
public:
    float Power() const { return m_power; }                              // of its engines: 0 they stand, 1 full

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    std::vector<Ref<Node>> beacons, strobes, landing;                    // of the whole model, and of the plain one
    Ref<AudioSource> idle, full;
    Ref<RW_OtherAirplane> m_airplane;
    Vec3 m_place{0};
    float m_power = 0, m_clock = 0;                                      // seconds: all blink at their own time
    FIELDS(beacons, strobes, landing, idle, full)
};

}  // namespace game
