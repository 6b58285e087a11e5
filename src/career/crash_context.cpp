#include "career/player_data.h"
#include "backend/client/server_playfab.h"
#include "services/consent_form.h"
#include "services/crash_reports.h"
#include "ui/application_context.h"

// A crash leaves a report. With it comes how far the player was, as of his login; who he is only when he has agreed to that.
namespace game {

static void Describe() {
    auto server = ServerPlayFab::current();
    auto player = PlayerData::Current();
    if (!server || !player) return;
    CrashReports::Scope::User user{.data = {{"IsNew", server->userLoginInfo.IsNewlyCreated ? "True" : "False"},
                                       {"Level", std::to_string(player->Level())}, {"Routes", std::to_string(player->Routes())},
                                       {"Rank", std::to_string(player->Rank())}, {"Currencies", player->userCurrency->ToString()}}};
    const std::string account = Consent::IsGiven() ? server->userLoginInfo.PlayFabId : "";
    if (Consent::IsGiven()) {
        user.id = server->userLoginInfo.PlayerId;
        user.name = player->userDisplayName;
        user.data["NumericId"] = user.id;
        user.data["PlayFabId"] = account;
    }
    CrashReports::Get().ConfigureScope([&](CrashReports::Scope& scope) {
        scope.user = user;
        scope.tags["PlayFabId"] = account;
    });
}
ENGINE_AT_START((ApplicationContext::OnEnteringContext.Add(nullptr, [](ApplicationContext&) { CrashReports::Get().Start(); }), true))
ENGINE_AT_START((IServer::InitializationSuccess.Add(nullptr, Describe), Consent::changed.Add(nullptr, Describe), true))

}  // namespace game
