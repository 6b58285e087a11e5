/*
 * Sends the cheat requests to the backend as JSON. The answers' contents are dropped: success only
 * calls onSuccess. Recreating a player reports its own errors, while the grants hand theirs to the
 * caller.
 */
#include "devtools/cheats/cheat_api.h"

#include "backend/client/server_playfab.h"
#include "backend/requests/economy.h"
#include "career/player_belongings.h"
#include "devtools/cheats/cheat_manager.h"

namespace game {

void CheatAPI::RecreatePlayerProgress(int level, int routes, int hardCurrency, int softCurrency, int pilotPoints, Callback<> onSuccess) {
    // Filled by position, and all are ints, so a swapped pair would still compile: level and
    // routes go to Stats, then hard, soft and pilot points to PM, SF and PP.
    const RecreateProgressRequest wanted{{level, routes}, {hardCurrency, softCurrency, pilotPoints}, Server->GetUserPlayFabId()};
    CreateCallData<>().Request(CheatAPIData::RECREATE_USER, Json(wanted), {nullptr, [onSuccess](auto&) { onSuccess(); }},
        {nullptr, [](const BackendError& error) {
             CheatManager::ShowError("RecreatePlayer", Format("{0} with code {1}", error.message, error.CodeName()));
         }});
}
void CheatAPI::GrantConsumables(const std::string& code, int amount, Callback<> onSuccess, Failure onError) {
    CreateCallData<>().Request("Consumables.GrantManually", Json(ConsumableRequest{code, amount}), {{"Consumables"}},
        {nullptr, [onSuccess](auto&) { onSuccess(); }}, onError);
}
void CheatAPI::GrantReward(const Reward& reward, Callback<> onSuccess, Failure onError) {
    CreateCallData<>().Request("Rewards.GrantManually", Json(reward), PlayerBelongings::RefreshablePlayerDataKeys,
        {nullptr, [onSuccess](auto&) { onSuccess(); }}, onError);
}

}  // namespace game
