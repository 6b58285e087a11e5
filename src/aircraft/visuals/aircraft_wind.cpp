#include "aircraft/visuals/aircraft_wind.h"

#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(AircraftWind, UpdateEveryBase)

void AircraftWind::UpdateEvery() {
    const auto weather = RW_WeatherSet::instance;
    if (!wind || !weather) return;
    const Vec3 now = weather->WindNow();
    wind->strength = glm::length(now);
    wind->turbulence = wind->strength / 2;
    if (wind->strength > 0) node->SetRotation(glm::quatLookAt(now / wind->strength, Vec3(0, 1, 0)));
}

}  // namespace game
