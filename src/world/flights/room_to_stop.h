#pragma once

namespace game {

class RW_Flight;

// Whether the runway that it lands on is long enough for who has nothing but his wheel brakes, in the weather that is there now.
bool StopsWithoutReversers(const RW_Flight& flight);

}  // namespace game
