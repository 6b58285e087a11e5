#pragma once
#include "engine/core/math.h"

namespace engine {

// What the 3D picture may cost. The loop and the renderer read it every frame.
struct Graphics {
    static inline int preset = 3;                     // 0 plainest to 5: size of the shadow map, samples for each pixel
    static inline float shadowDistance = 10'000;      // metres at most; a sun may have less
    static inline int frameRate = 60;                 // frames a second at most
    static inline int lines = 0;                      // height in pixels at most, enlarged to the window; 0: the window's own
};

}  // namespace engine
