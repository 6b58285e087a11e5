#include "flight/ground/pushback.h"
#include "flight/ground/taxiway_manager.h"

namespace game {

COMPONENT(TaxiwayManager)
COMPONENT(ReverseScript)
COMPONENT(Tractor)
COMPONENT(AIProximityAlerter)

}  // namespace game
