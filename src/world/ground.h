#pragma once
#include "engine/physics/physics.h"

namespace game {

// Where solid things of the scene lie, for `node.layer`. Rays take a mask of them: `OnLayers(Layer::Land, Layer::Building)`.
struct Layer { static constexpr int Water = 4, Building = 13, Land = 15, Asphalt = 25; };
constexpr uint32_t OnLayers(auto... layers) { return ((1u << layers) | ...); }

// How high is the ground here? In metres of the scene; nothing where none is loaded.
struct Ground {
    static std::optional<float> At(Vec3 place);                          // also when the place itself lies below it
    static float Known(Vec3 place);                                      // the same; where none is loaded, as the map of the Earth has it
    static std::optional<float> HeightOver(Vec3 place);                  // of a place above it, over the land or the sea
    static bool IsPaved(Vec3 point);                                     // a point of the ground
};

}  // namespace game
