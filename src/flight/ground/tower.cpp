#include "flight/ground/tower.h"

#include "world/rw_main.h"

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

std::string CallSign() {
    const auto& flight = RW_Main::Flight;
    if (!flight) return {};
    const auto& airline = flight->airlineData();
    return airline ? airline->Name + " " + flight->flightNumber : flight->flightNumber;
}

}  // namespace game
