#pragma once
#include "aircraft/aircraft.h"
#include "aircraft/systems/weather_manager.h"

namespace game {

// How rough the air is that it flies through: 0 to 1, a severe turbulence. Near the ground it leaves him the last metres to the runway.
inline float RoughAir(const Aircraft& plane) {
    constexpr float calm = 0.1f, severe = 0.4f;        // gusts
    constexpr float low = 15, high = 120;              // metres above the ground
    if (!plane.Flies()) return 0;
    return Clamp01((plane.rafficaStrength - calm) / (severe - calm)) * Clamp01((plane.Altitude - low) / (high - low));
}

// Below a cell of heavy rain, where the air falls.
inline bool InFallingAir(const Aircraft& plane) {
    constexpr float yellow = 0.4f;
    return plane.Flies() && plane.weatherManager && plane.weatherManager->targetRisk >= yellow;
}

}  // namespace game
