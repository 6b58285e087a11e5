#include "backend/functions/new_player.h"
#include "backend/host/function.h"
#include "backend/requests/economy.h"
#include "backend/requests/player.h"
#include "devtools/cheats/cheat_requests.h"
#include "devtools/scripts/developer_settings.h"
#include "model/server.h"

// What the embedded backend does for developers. All of it happens to the player who has logged in, whoever the call names.
namespace game {

static constexpr int Enough = 1'000'000'000;          // of anything

SERVE("PlayerRecreateProgress")(HostPlayer& player, const RecreateProgressRequest& in) {
    MakePlayer(player, true);
    (*player.Statistics)["Level"] = std::clamp(in.Stats.Level, 1, player.titles.GetLastLevel());
    (*player.Statistics)["Route"] = std::clamp(in.Stats.Route, 0, player.titles.levelData.back()->Route);
    for (auto& [code, amount] : {std::pair("PM", in.Currency.PM), {"SF", in.Currency.SF}, {"PP", in.Currency.PP}})
        (*player.Purse)[code] = std::clamp(amount, 0, Enough);
    CompletePlayer(player);
};
SERVE("SwitchPlayer")(HostPlayer& player, const SwitchPlayerRequest& in) {
    player.CopyFrom(in.SourcePlayfabID);
    return Success();
};

SERVE("Consumables.GrantManually")(HostPlayer& player, const ConsumableRequest& in) {
    player.Give(Reward{RewardType::Consumable, float(std::clamp(in.Count, 0, 10'000)), in.Code});
    return Success();
};
SERVE("Rewards.GrantManually")(HostPlayer& player, const Reward& in) {
    player.Give(in);
    return Success();
};
SERVE("FlightPass.GrantManually")(HostPlayer& player, const ExperienceRequest& in) {
    if (in.Secret != DeveloperSettings::Get().experienceSecret) player.Refuse("this is not the secret");
    player.Give(Reward{RewardType::Xp, float(std::clamp(in.Amount, 0, Enough))});
    return Success();
};

}  // namespace game
