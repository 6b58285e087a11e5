#include "flight/ground/tower.h"

#include "world/rw_main.h"
#include "world/weather/rw_weather_set.h"

namespace game {

void Tower::Say(const char* key, MessageOptions options, const std::vector<Arg>& more) {
    const auto& activity = RW_Main::Activity;
    if (!activity || activity->isChallenge()) return;
    const RW_Flight& flight = *activity->Flight;
    options.character = TextMessageEntity::Character::Tower;
    options.localizationParams = {flight.airlineData() ? flight.airlineData()->Name : "", flight.flightNumber};
    options.localizationParams.insert(options.localizationParams.end(), more.begin(), more.end());
    TextMessageEntity::CreateLocalized(key, options)->Show();
}

Tower::Wind Tower::ReportedWind() {
    const auto weather = RW_WeatherSet::instance;
    return weather ? Wind{std::max(weather->wind() / Knot, 1.f), weather->WindFrom()} : Wind();
}

std::string CallSign() {
    const auto& flight = RW_Main::Flight;
    if (!flight) return {};
    const auto& airline = flight->airlineData();
    return airline ? airline->Name + " " + flight->flightNumber : flight->flightNumber;
}

}  // namespace game
