/*
 * Creates the shared generator on first use, seeded from the clock.
 */
#include "foundation/maths/randomizer.h"

namespace game {

Random& Randomizer::randomizer() {
    static Random shared(uint32_t(DateTime::Now().ticks));
    return shared;
}

}  // namespace game
