#pragma once
#include "world/places/rw_coordinate.h"

namespace game {

struct MapUtils {
    static float ReformAngle(float Angle);             // above -180, up to 180
    static float Distance(float lat1, float lon1, float lat2, float lon2) { return RW_Coordinate::Distance(lat1, lon1, lat2, lon2); }
    static const char* GetWorldArea(std::string_view WorldAreaCode);     // "6": Europe
    static float LerpLongitude(float lon1, float lon2, float step);      // the short way; across 180 it goes on beyond it
};

}  // namespace game
