#pragma once
#include "engine/engine.h"

namespace game {

// The time in the game's world, which the flights and the sky follow. RW_Main sets it and is a WorldClock itself.
struct WorldClock {
    static inline DateTime TimeUtc{0, DateTime::Utc};
};

}  // namespace game
