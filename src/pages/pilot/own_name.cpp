#include "pages/pilot/own_name.h"

#include "app/texts/localization.h"
#include "career/player_data.h"

namespace game {

std::string OwnName() {
    auto player = PlayerData::Current();
    return player && !player->IsGuest() ? player->prettyDisplayName : Localization::Get("pilot_guest");
}
std::string OwnAirlineName() { return Format(Localization::Get("profile_user_airline"), OwnName()); }

}  // namespace game
