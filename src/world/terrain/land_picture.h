#pragma once
#include "engine/engine.h"

namespace game {

// What a map shows of the land: a square of the world's map. Painting one takes a while: any thread.
struct LandPicture {
    struct Spot {
        float shore = 0, river = 0;                    // how many pixels away they are; below 0 on the water
        float high = 0;                                // metres
        float lit = 0;                                 // as it lies in a light from the north-west: -1 to 1, even land 0
    };
    double west = 0, south = 0;                        // its corner, pixels of WorldMap
    double step = 1;                                   // of its own pixels, in those
    int wide = 256;
    int apart = 1;                                     // every so many pixels the height is looked up: on fine ones mountains are wide

    std::vector<uint32_t> Paint(Color (*color)(const Spot&)) const;      // rows from the south

private:
    struct Ground { float high = 0, lit = 0; };
    std::vector<Ground> Heights(float metres) const;   // in rows of Few, from one before the corner on
    int Few() const { return (wide + apart - 1) / apart + 2; }
};

}  // namespace game
