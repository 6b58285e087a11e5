#include "pages/pilot/own_name.h"

#include "app/static_conf.h"
#include "app/texts/localization.h"
#include "career/player_data.h"

namespace game {

std::string OwnName() {
    auto player = PlayerData::Current();
    const bool named = player && player->prettyDisplayName != StaticConf::PlayFabKey::UserGuestName;
    return named ? player->prettyDisplayName : Localization::Get("pilot_guest");
}
std::string OwnAirlineName() { return Format(Localization::Get("profile_user_airline"), OwnName()); }

}  // namespace game
