#include "aircraft/visuals/aircraft_wind.h"
#include "aircraft/aircraft.h"

namespace game {

COMPONENT(AircraftWind, UpdateEveryBase)

void AircraftWind::OnUpdate() {
    if (!Aircraft::Active || Aircraft::Active->wind == Vec3(0)) return;
    node->SetRotation(glm::quatLookAt(glm::normalize(Aircraft::Active->wind), Vec3(0, 1, 0)));
}
void AircraftWind::UpdateEvery() {
    if (!wind || !Aircraft::Active) return;
    wind->strength = glm::length(Aircraft::Active->wind);
    wind->turbulence = wind->strength / 2;
}

}  // namespace game
