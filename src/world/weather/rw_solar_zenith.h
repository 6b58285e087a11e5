#pragma once
#include "foundation/maths/solar_zenith.h"

namespace game {

struct RW_SolarZenith : SolarZenith {};                // where the sun stands over the world

}  // namespace game
