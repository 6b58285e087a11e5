#pragma once
#include "world/places/rw_coordinate.h"

namespace game {

// Headings in degrees, clockwise from north. An airplane in the scene knows where it points there: from that a pilot's heading follows.
float TrueHeading(float inScene);                      // beyond 75 degrees of latitude the scene is turned

// What a compass shows there, 0 to 360: north is where its needle points, and runways have their names from it. In Rio de Janeiro it
// shows 102 over runway 10, which lies at 78.
float OnCompass(float trueHeading);
float MagneticVariation(const RW_Coordinate& at);      // from true north to where the needle points

}  // namespace game
