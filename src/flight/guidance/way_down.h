#pragma once
#include "engine/engine.h"

namespace game {

class RW_ILS;

// The way of who begins in line with the runway: level at first, while he finds his hands, and then evenly down. It lies above all hills.
struct StraightIn {
    float from;                                        // metres before the threshold: where he is, or nearer, behind high mountains
    float height, descends;                            // metres above the threshold; before it
    StraightIn(const RW_ILS& runway, float farthest);
};

// A way down to a runway that an airliner can fly, from wherever it is: with wide turns, above the hills, and evenly down to where the last
// descent begins.
struct WayDown {
    using HeightAt = std::function<float(Vec3)>;                         // of the ground below a place: metres of the scene

    // seen from the threshold: x to the right, y up, z the way one lands; metres
    std::vector<Vec3> points;
    float length = 0;                                                    // metres, with the rest to the runway
    bool isTooSteep = false;                                             // high hills on all sides: no airliner can follow it

    // Where the airplane is, where its nose points, and how fast it lands: m/s. Without the ground it looks for no hills. Who hurries turns
    // round as sharply as he can.
    WayDown(const Node& threshold, Vec3 from, Vec3 forward, float reference, const HeightAt& ground = {}, bool hurries = false);
};

}  // namespace game
