#include "career/ga_events.h"

#include "career/player_data.h"

namespace game {

std::string GAEvents::PlayerLevel() {
    auto player = PlayerData::Current();
    return std::to_string(player ? player->Level() : 1);
}
std::string GAEvents::HubCount() {
    auto player = PlayerData::Current();
    return std::to_string(player ? player->userAirports.size() : 0);
}

}  // namespace game
