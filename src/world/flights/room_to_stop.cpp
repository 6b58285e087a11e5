#include "world/flights/room_to_stop.h"

#include "world/airfields/airfields.h"
#include "world/flights/rw_flight.h"
#include "world/weather/rw_weather.h"

namespace game {

// What an airplane can use, it also stops on in the rain, but with its reversers.
bool StopsWithoutReversers(const RW_Flight& flight) {
    constexpr float reversersSave = 700;               // metres, in the rain
    const auto& airport = flight.arrivalAirport();
    if (!airport || !flight.Aircraft() || airport->CurrentWeather()->WeatherType < RW_WeatherType::Rain) return true;

    const float assigned = Airfields::LengthFrom(airport->Ident, flight.AssignedLandingRunway());
    const float length = assigned > 0 ? assigned : airport->Lenght;
    return flight.Aircraft()->CanUse(length - reversersSave);
}

}  // namespace game
