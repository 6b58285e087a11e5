#pragma once
#include "engine/engine.h"
#include "foundation/maths/units.h"

namespace game {

// "18,400", as the player's language writes it.
inline std::string Grouped(int number) { return Format(Culture::Device(), "{0:N0}", number); }
// "2,600", as pins and the tower tell a height: by the hundred.
inline std::string InFeet(float metres) { return Grouped(int(Round(metres / Foot / 100)) * 100); }

}  // namespace game
