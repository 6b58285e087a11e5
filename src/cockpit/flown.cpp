#include "cockpit/flown.h"
#include "aircraft/systems/damages_manager.h"

namespace game {

bool SpeedFails() {
    auto plane = FlownAircraft();
    return plane && plane->damageManager.speedSensor.isCurrentyDamaged;
}
bool AltitudeFails() {
    auto plane = FlownAircraft();
    return plane && plane->damageManager.altitudeSensor.isCurrentyDamaged;
}

}  // namespace game
