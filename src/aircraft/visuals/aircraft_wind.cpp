#include "aircraft/visuals/aircraft_wind.h"

#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(AircraftWind, UpdateEveryBase)

void AircraftWind::UpdateEvery() {
    const auto weather = RW_WeatherSet::instance;
    if (!m_wind || !weather) return;
    const Vec3 now = weather->WindNow();
    m_wind->strength = glm::length(now);
    m_wind->turbulence = m_wind->strength / 2;

    // Smoke blows the way that snow and wind socks do.
    if (m_wind->strength > 0) node->SetRotation(glm::quatLookAt(now / m_wind->strength, Vec3(0, 1, 0)));
}

}  // namespace game
