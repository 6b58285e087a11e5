#include "career/own_name.h"

#include "app/static_conf.h"
#include "app/texts/localization.h"
#include "career/player_profile.h"
#include "foundation/app_utils.h"

namespace game {

static bool IsNamed(const std::string& name) { return !name.empty() && !name.starts_with(StaticConf::PlayFabKey::UserGuestName); }

std::string ShownName(const std::string& displayName) {
    if (!IsNamed(displayName)) return Localization::Get("pilot_guest");
    std::string name = AppUtils::FormatDisplayName(displayName);
    while (name.ends_with(' ')) name.pop_back();       // before the number that is gone
    return name;
}
std::string OwnName() {
    auto player = PlayerProfile::Current();
    return player && !player->IsGuest() ? player->prettyDisplayName : Localization::Get("pilot_guest");
}
std::string OwnAirlineName() { return Format(Localization::Get("profile_user_airline"), OwnName()); }

}  // namespace game
