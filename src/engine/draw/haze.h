#pragma once
#include "engine/draw/sky.h"

namespace engine {

// Haze as it lies for who looks from one height. Thick fog is a low layer: whoever comes out of it has it below him, and a sky above.
struct Haze {
    float height;                                      // metres up to where a third of it is left
    float below;                                       // 0 in it, 1 above it
};
Haze HazeFrom(const Sky& sky, float eyeHeight);        // metres over the sea

}  // namespace engine
