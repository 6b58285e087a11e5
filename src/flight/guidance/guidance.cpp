#include "flight/guidance/targets.h"
#include "flight/guidance/taxiway_path_ribbon.h"

namespace game {

COMPONENT(TaxiwayPathRibbon)
COMPONENT(RW_FlightPointTarget)
COMPONENT(RW_TaxiwayPointTarget)
COMPONENT(HudPinFlightPoint)

}  // namespace game
