#pragma once
#include "engine/engine.h"

namespace game {

struct SolarZenith {
    // Degrees between the sun and straight up: beyond 90 it has set.
    static float ComputeSolarZenith(float Latitude, float Longitude, const DateTime& date = DateTime::UtcNow());
    static float ConvertToJulian2000(const DateTime& date);              // days since the start of 2000, to the hour
};

}  // namespace game
