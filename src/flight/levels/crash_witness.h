#pragma once
#include "engine/engine.h"

namespace game {

class Aircraft;
class RW_ILS;

// Tells why an airplane crashed, by how it was just before: wreckage only tumbles. Each reason is the key of a text.
class CrashWitness {
public:
    void Remember(const Aircraft& plane, bool comesToLand);              // each frame
    void WorldMoved(Vec3 delta);

    const char* WhyNoTakeoff(const Aircraft& plane, const Ref<RW_ILS>& runway, bool wasTaxiing) const;
    const char* WhyNoLanding(const Aircraft& plane, const RW_ILS& runway, bool wasWarned) const;         // that it sank too fast
    const char* WhyOffRunway(const Aircraft& plane, const Ref<RW_ILS>& runway, bool lands) const;        // where that ends the flight

    Vec3 Place(const Aircraft& plane) const;                             // before it broke
    bool IsAsSlowAsTaxiing() const;
    bool RanOffEnd(const Aircraft& plane, const RW_ILS& runway) const;
    bool TouchedBesideMiddle(const RW_ILS& runway) const;                // its wheels near its edge

private:
    void RememberFlying(const Aircraft& plane, bool comesToLand);

    Vec3 m_place{0};
    float m_speed = 0, m_flaps = 0, m_nose = 0;        // m/s; degrees; degrees up
    bool m_hasLanded = false;                          // and has not flown away since
    const char* m_failure = nullptr;                   // what was bringing it down

    // When it was last in the air
    double m_flewAt = 0;                               // seconds of the game's clock
    Vec3 m_flown{0};                                   // there it came down
    float m_sink = 0, m_lean = 0;                      // m/s; degrees to either side
    bool m_stalls = false;
    bool m_hadWheels = false;                          // down, on his way to the runway
    float m_highest = 0;                               // metres above the ground, since it took off
    float m_fallsFrom = 0;                             // the same, since it is much slower than one lands
};

}  // namespace game
