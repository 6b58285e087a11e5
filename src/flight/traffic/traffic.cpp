/*
 * Registers two components of the game with the engine's component system.
 */
#include "flight/traffic/rw_other_airplane.h"

namespace game {

COMPONENT(RW_OtherAirplane)
COMPONENT(RW_FlightManagerInGame)

}  // namespace game
