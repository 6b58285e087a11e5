/*
 * Answers the developers' requests inside the embedded backend. The handlers work directly on the
 * HostPlayer they are given: one builds a whole career anew, one copies another player, and the
 * rest hand out rewards through Give. For a new career the order matters, since the statistics
 * have to be set before MakeCareer asks for the number of routes, and the contracts are dealt
 * after the routes exist.
 */
#include "backend/functions/new_player.h"
#include "backend/host/function.h"
#include "backend/requests/economy.h"
#include "backend/requests/player.h"
#include "backend/rules.h"
#include "backend/world_lookup.h"
#include "devtools/cheats/cheat_requests.h"
#include "devtools/scripts/developer_settings.h"
#include "model/server.h"

// What the embedded backend does for developers. All of it happens to the player who has logged in, whoever the call names.
namespace game {

static constexpr int Enough = 1'000'000'000;          // of anything

// What a career of so many routes has: the first airplanes with their exams, until these allow more routes, and the routes, each to the
// nearest place that has none.
static void MakeCareer(HostPlayer& player, int routes) {
    const Titles& titles = player.titles;
    auto pass = [&](const LicenseData& license) {
        // An older record of the same license is removed first, so that each license is there only
        // once.
        std::erase_if(*player.Patents, [&](auto& record) { return record.LicenseID == license.LicenseID; });
        player.Patents->push_back({license.LicenseID, license.AirplaneID, 0, LicenseExamStatus::Completed, player.now});
    };
    for (auto& airplane : titles.licenseZeroData) {
        // The test comes before each airplane. For 5 routes, airplanes are added while the
        // licenses allow 5 or fewer, and it stops once they allow 6.
        if (Rules::RoutesAllowed(titles, *player.Patents) > routes) break;
        pass(*airplane);
        for (auto& exam : titles.GetLicensesOfAirplane(airplane->AirplaneID)) pass(*exam);
    }

    // All routes are flown with the first airplane of the list, and at() throws if that list is
    // empty.
    const std::string airplane = titles.licenseZeroData.at(0)->AirplaneID;
    for (auto& hub : titles.hubData) {
        // Left out are hubs that need more routes than this career has, and the airport that ends
        // the game. Reachable is tested as a function that may not be set; without it no routes
        // are made.
        if (hub->Route > routes || hub->Hub == WorldLookup::EndOfGameAirport || !WorldLookup::Reachable) continue;
        const auto* from = WorldLookup::Find(hub->Hub);
        if (!from) continue;
        auto places = WorldLookup::Reachable(airplane, hub->Hub);
        // The nearest places come first. The hub itself may be among them, at distance 0, and is
        // passed over below.
        std::ranges::sort(places, {}, [&](auto* place) { return from->DistanceTo(*place); });
        for (auto* place : places) {
            // This ends the whole search and not just this hub, so an earlier hub uses up its
            // places before the next one gets a route.
            if (int(player.AirRoutes->size()) >= routes) return;
            if (place == from) continue;
            player.AirRoutes->push_back({airplane + hub->Hub + place->Ident, airplane, hub->Hub, place->Ident, player.now});
        }
    }
}

SERVE("PlayerRecreateProgress")(HostPlayer& player, const RecreateProgressRequest& in) {
    MakePlayer(player, true);
    (*player.Statistics)["Level"] = std::clamp(in.Stats.Level, 1, player.titles.GetLastLevel());
    (*player.Statistics)["Route"] = std::clamp(in.Stats.Route, 0, player.titles.levelData.back()->Route);
    // Each sum is kept between 0 and Enough: -50 becomes 0, and 2,000,000,000 becomes
    // 1,000,000,000.
    for (auto& [code, amount] : {std::pair("PM", in.Currency.PM), {"SF", in.Currency.SF}, {"PP", in.Currency.PP}})
        (*player.Purse)[code] = std::clamp(amount, 0, Enough);
    MakeCareer(player, player.Routes());
    player.DealContracts();
    CompletePlayer(player);
};
SERVE("SwitchPlayer")(HostPlayer& player, const SwitchPlayerRequest& in) {
    player.CopyFrom(in.SourcePlayfabID);
    return Success();
};

SERVE("Consumables.GrantManually")(HostPlayer& player, const ConsumableRequest& in) {
    // The count is held between 0 and 10,000, so a negative one takes nothing away.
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
