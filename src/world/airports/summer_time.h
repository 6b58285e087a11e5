#pragma once
#include "engine/text/format.h"

namespace game {

class RW_Airport;

// Are the clocks of that airport an hour ahead at that moment?
bool IsSummerTime(const RW_Airport& airport, const DateTime& utc);

}  // namespace game
