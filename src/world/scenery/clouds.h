#pragma once
#include "engine/engine.h"

namespace game {

struct Clouds {
    static float Base();                               // of the present weather, metres above the sea
    static float Density();                            // of its clouds, 0 to 1: the same also for who flies above them
    static bool None();                                // not one is in the sky
    static inline Vec3 drift{0};                       // metres that the wind has carried them so far
    // Single clouds in place of those that are there, on an area from the node to its east and north. How many follows from the weather:
    // for a closed sky from `few` to `many`.
    static void Scatter(Node& node, int few, int many, Vec2 from, Vec2 size);
    static void ScatterOverLand(Node& node, Vec2 from, Vec2 size);       // as many as suit the quality
};

}  // namespace game
