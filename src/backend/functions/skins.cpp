#include "backend/host/function.h"
#include "backend/requests/skins.h"

// What the player's airplanes wear.
namespace game {

SERVE("AirplanesToggleSkin")(HostPlayer& player, const ToggleSkinRequest& in) {
    auto& airplane = player.StatisticsOf(player.StatAircrafts, in.AircraftId);
    if (!in.SkinId.empty() && std::ranges::find(airplane.AvailableSkins, in.SkinId) == airplane.AvailableSkins.end())
        player.Refuse("he doesn't have the paint " + in.SkinId);
    airplane.CurrentSkin = in.SkinId;                  // empty: the colours of his airline
    return ToggleSkinResponseData{in.SkinId};
};

}  // namespace game
