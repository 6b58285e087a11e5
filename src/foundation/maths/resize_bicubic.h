#pragma once
#include "engine/engine.h"

#include <array>
#include <span>

namespace game {

// Makes a smooth 65 x 65 height grid from a texture's red channel, rougher where there are no cities.
struct ResizeBicubic {
    static constexpr int Size = 65;
    using Grid = std::vector<std::array<float, Size>>;
    static Grid Resize(const Texture& sourceData, std::span<const float> noiseData, const Texture& Cities, int pxstartx, int pxstarty);
    static double BiCubicKernel(double x);            // the cubic B-spline
};

}  // namespace game
