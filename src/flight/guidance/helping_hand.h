#pragma once
#include "engine/engine.h"

namespace game {

class Aircraft;
class RW_ILS;

// The co-pilot's hand on the yoke, beside that of somebody who lands for the first time. The airplane follows both: left alone it stays on
// the way down and flares. He can steer away from it, but never turns it over.
class HelpingHand {
public:
    static constexpr float Touchdown = 300;                              // metres behind the threshold

    HelpingHand(Aircraft& plane, const RW_ILS& runway) : m_plane(plane), m_runway(runway) {}

    void Fly() const;                                                    // alone: the pilot's hands are ignored. Once a frame
    void Help() const;                                                   // after the pilot has moved his. Once a frame

private:
    struct Held { float bank, pitch; };                                  // degrees to the right, and up
    Vec3 Place() const;                                                  // metres to the right of the runway's line, above it, behind its threshold
    float Heading() const;                                               // degrees to the right of the runway's
    float WantedHeading() const;
    Held Wanted() const;
    Held Now() const;

    Aircraft& m_plane;
    const RW_ILS& m_runway;
};

}  // namespace game
