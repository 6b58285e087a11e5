#include "backend/client/server_playfab.h"
#include "career/player_data.h"
#include "services/crash_reports.h"
#include "ui/application_context.h"

// A crash leaves a report in the player's own folder. It says whose it is, and how far he was, as of his login.
namespace game {

static void Describe() {
    auto server = ServerPlayFab::current();
    auto player = PlayerData::Current();
    if (!server || !player) return;
    const auto& login = server->userLoginInfo;
    CrashReports::Get().ConfigureScope([&](CrashReports::Scope& scope) {
        scope.tags["PlayFabId"] = login.PlayFabId;
        scope.user = {login.PlayerId, player->userDisplayName,
            {{"NumericId", login.PlayerId}, {"PlayFabId", login.PlayFabId}, {"IsNew", login.IsNewlyCreated ? "True" : "False"},
                {"Level", std::to_string(player->Level())}, {"Routes", std::to_string(player->Routes())},
                {"Rank", std::to_string(player->Rank())}, {"Currencies", player->userCurrency->ToString()}}};
    });
}
ENGINE_AT_START((ApplicationContext::OnEnteringContext.Add(nullptr, [](ApplicationContext&) { CrashReports::Get().Start(); }), true))
ENGINE_AT_START((IServer::InitializationSuccess.Add(nullptr, Describe), true))

}  // namespace game
