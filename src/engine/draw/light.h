#pragma once
#include "engine/draw/camera.h"

namespace engine {

// A lamp that throws its light along its node's z axis: the headlights of airplanes and cars. The few nearest to the camera count.
class Light : public Drawn<Light> {
public:
    static constexpr int Most = 4;                                       // that light one picture
    Color color{1, 0.94f, 0.82f};
    float intensity = 1;                                                 // on a surface so many metres away:
    float range = 60;                                                    // beyond four times that nothing is left
    float angle = 50;                                                    // degrees, of the whole cone
    float begins = 0;                                                    // metres that it leaves dark: the nose beside it
    FIELDS(color, intensity, range, angle, begins)
};

}  // namespace engine
