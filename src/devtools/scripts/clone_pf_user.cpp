#include "devtools/scripts/clone_pf_user.h"

#include "backend/backend.h"
#include "backend/envelope.h"
#include "devtools/cheatpanel/cheat_table.h"
#include "devtools/cheats/cheat_requests.h"
#include "devtools/cheats/player_cheats.h"
#include "devtools/scripts/developer_settings.h"
#include "ui/application_context.h"

namespace game {

CHEATS(ClonePFUser, "Game") {
    Category({.Id = PlayerCheats::CATEGORY_ID});
    Button(MEMBER(CloneAndRestart), {.Name = "Clone User", .GroupId = PlayerCheats::USER_ACCOUNT_GROUP, .CloseAfterApply = true,
                                     .ActivityFunctionName = "IsWanted"});
    Function(MEMBER(IsWanted));
}

static Task<> CloneThenRestart() {
    co_await ClonePFUser::Clone();
    ApplicationContext::current()->Restart();
}
void ClonePFUser::CloneAndRestart() { CloneThenRestart(); }
bool ClonePFUser::IsWanted() { return !DeveloperSettings::Get().cloneDestination.empty(); }

Task<bool> ClonePFUser::Clone() {
    const auto& settings = DeveloperSettings::Get();
    const std::string from = settings.cloneSource, to = settings.cloneDestination;
    if (to.empty()) co_return false;
    try {
        const Identity device{settings.cloneToCustomId ? IdentityKind::Custom : IdentityKind::AndroidDevice, to};
        const auto login = co_await Backend::Get().Login({.identity = device});
        const auto result = co_await Backend::Get().Call(
            {.FunctionName = "SwitchPlayer", .FunctionParameter = Json(APIRequestData{{}, Json(SwitchPlayerRequest{from})})});
        if (result.Error) {
            LogError(
                "Cloning user " + from + " onto user " + login.PlayFabId + " FAILED: " + result.Error->Error + " " + result.Error->Message);
            co_return false;
        }
        const auto answer = result.FunctionResult.As<APIResponseSuccessData>();
        if (!answer.Success) {
            LogError("Cloning user " + from + " onto user " + login.PlayFabId + " FAILED: " + PlainText(answer.Error));
            co_return false;
        }
        LogInfo("Cloned user " + from + " onto user " + login.PlayFabId);
        LogInfo("Remember to empty cloneDestination again");
        co_return true;
    } catch (const BackendError& error) {
        LogError(error.Report());
        if (error.code == BackendErrorCode::AccountNotFound) LogError("Nobody has played on the device " + to + " yet");
        co_return false;
    }
}

}  // namespace game
