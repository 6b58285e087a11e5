#include "foundation/logger.h"
#include "world/places/row.h"
#include "world/rw_main.h"
#include "world/schedule/weather_reports.h"
#include "world/weather/rw_weather.h"

namespace game {

void RW_Main::LoadWeathers() {
    constexpr const char* stored = "airportmetars";
    if (!Preferences::Has(stored)) Preferences::SetString(stored, WeatherReports::Get().At(TimeUtc));
    Weathers.clear();
    for (auto& airport : AirportStaticData->Airports) airport->SetCurrentWeather(nullptr);
    EachLine(Preferences::GetString(stored), [](std::string_view line) {
        const std::string report(Trimmed(line)), ident(line.substr(0, line.find(' ')));
        auto& airports = AirportStaticData->AirportsIcaoDictionary();
        auto airport = airports.find(ident);
        if (airport == airports.end()) return;
        try {
            auto weather = std::make_shared<RW_Weather>(ident, airport->second->Latitude, airport->second->Longitude, report);
            weather->Elevation = airport->second->Elevation;
            weather->CloudsBase = std::clamp(weather->CloudsBase, 100.f, 2000.f) + weather->Elevation;
            airport->second->SetCurrentWeather(weather);
            Weathers.push_back(std::move(weather));
        } catch (const std::exception& wrong) {
            LogError("Error " + std::string(wrong.what()) + " in " + std::string(line));
        }
    });
    for (auto& airport : AirportStaticData->Airports) airport->CurrentWeather();         // the others share their neighbours'

    MapAlerts.clear();
    for (auto& hub : ManagedAirports) {
        auto& weather = *hub->CurrentWeather();
        switch (weather.WeatherType) {
        case RW_WeatherType::Rain: MapAlerts.push_back({hub, RW_MapAlertType::Rain}); break;
        case RW_WeatherType::Snow: MapAlerts.push_back({hub, RW_MapAlertType::Snow}); break;
        case RW_WeatherType::Storm: MapAlerts.push_back({hub, RW_MapAlertType::Storm}); break;
        case RW_WeatherType::Fog: MapAlerts.push_back({hub, RW_MapAlertType::Fog}); break;
        case RW_WeatherType::Clear: break;
        }
        if (weather.Wind() > 10) MapAlerts.push_back({hub, RW_MapAlertType::Wind});      // m/s
    }
}

std::shared_ptr<RW_Weather> RW_Main::GetNearestWeather(float latitude, float longitude) {
    std::shared_ptr<RW_Weather> nearest;
    float best = 1e6f;
    for (auto& weather : Weathers)
        if (float far = RW_Coordinate::Distance(latitude, longitude, weather->Latitude, weather->Longitude); far < best) {
            best = far;
            nearest = weather;
        }
    return nearest ? nearest : RW_Weather::GetRandom();
}

// ---- At a flight's two ends -------------------------------------------------------------------------------------------------------------
static std::string Metar(const std::shared_ptr<RW_Airport>& airport) {
    return airport ? airport->Ident + " " + std::string(Trimmed(airport->CurrentWeather()->Metar)) : "";
}
static std::shared_ptr<RW_Weather> Weather(const std::shared_ptr<RW_Airport>& airport) {
    return airport ? airport->CurrentWeather() : RW_Weather::GetRandom();
}
std::string RW_Flight::GetOriginMetar() const { return Metar(departureAirport()); }
std::string RW_Flight::GetDestinationMetar() const { return Metar(arrivalAirport()); }
std::shared_ptr<RW_Weather> RW_Flight::GetOriginWeather() const { return Weather(departureAirport()); }
std::shared_ptr<RW_Weather> RW_Flight::GetDestinationWeather() const { return Weather(arrivalAirport()); }

}  // namespace game
