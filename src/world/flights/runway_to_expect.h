#pragma once
#include <string>

namespace game {

class RW_Flight;

// The end of a runway on which a small airport will let it land, as the briefing can tell: "27". Empty between hills, where only a look at
// them decides. The same flight always gets the same one, as long as the wind blows from where it does.
std::string RunwayToExpect(const RW_Flight& flight);

}  // namespace game
