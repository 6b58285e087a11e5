#pragma once
#include "engine/engine.h"

namespace game {

class RW_ILS;

// A runway of the scene from above, with what lies before its thresholds.
struct RunwayStrip {
    Vec2 from{0}, way{0, 1};                           // one of its ends, and from there along it
    float length = 0;                                  // metres
    uint32_t id = 0;                                   // both of its ends have the same; never 0

    RunwayStrip() = default;
    explicit RunwayStrip(const RW_ILS& end);
    static uint32_t IdOf(const RW_ILS& end);           // quicker than to measure the whole strip
    static std::vector<RunwayStrip> All();

    bool Has(Vec2 place, float aside, float beyond) const;               // metres from its middle, and behind its ends
    float Along(Vec2 place) const { return glm::dot(place - from, way); }
    // so many metres along this one: who is not yet there disturbs the other
    std::optional<float> Crosses(const RunwayStrip& other) const;
};

}  // namespace game
