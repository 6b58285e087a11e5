#pragma once
#include "engine/engine.h"
#include "foundation/maths/units.h"

namespace game {

// "18 400", as instruments, pins and pages of a flight write a number in any language.
inline std::string Grouped(int number) {
    return std::abs(number) < 1000 ? std::to_string(number) : Format("{0}\u00a0{1:000}", number / 1000, std::abs(number) % 1000);
}
// "2 600", as pins and the tower tell a height: by the hundred.
inline std::string InFeet(float metres) { return Grouped(int(Round(metres / Foot / 100)) * 100); }

}  // namespace game
