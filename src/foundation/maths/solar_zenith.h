#pragma once
#include "engine/engine.h"

namespace game {

struct SolarZenith {
    static float ComputeSolarZenith(float Latitude, float Longitude);    // degrees between the sun and straight up, now
    static float ConvertToJulian2000(const DateTime& date);              // days since the start of 2000, to the hour
};

}  // namespace game
