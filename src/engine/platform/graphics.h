#pragma once
#include "engine/core/math.h"

namespace engine {

// What the renderer may spend. The window and the renderer read it every frame.
struct Graphics {
    static inline int preset = 2;                     // 0 plainest to 5: shadow size, samples per pixel, texture filter
    static inline float shadowDistance = 60;          // metres
    static inline bool verticalSync = true;
    static inline int frameRate = 60;                 // frames a second at most
    static inline Vec2 resolution{0};                 // of the picture in pixels, enlarged to the window; 0: the window's own
};

}  // namespace engine
