#include "backend/client/player_utils_api.h"

#include "backend/requests/player.h"
#include "foundation/app_utils.h"

namespace game {

void PlayerUtilsAPI::InitPilot(bool ignoreLicenses, Reply success, Failure failure) {
    Tell("InitPilot", Json(InitPilotRequest{ignoreLicenses}), success, failure);
}
void PlayerUtilsAPI::RecoverPilot(bool createEmptyPilot, Reply success, Failure failure) {
    Tell("RecoverPilot", Json(RecoverPilotRequest{createEmptyPilot}), success, failure);
}
void PlayerUtilsAPI::ReportAchievement(const std::string& id, Reply success) {
    Tell("UnlockAchievement", Json(AchievementRequest{id}), success, {});
}

void PlayerUtilsAPI::UpdateUserAirline(const AirlineRecord& airline, Callback<> success, Failure failure) {
    CareerEvents::AirlineChanged(airline);
    Send("UpdateUserAirline", Json(airline), [success](auto&) { success(); }, failure);
}

void PlayerUtilsAPI::UpdatePlayerName(std::optional<std::string> name, Callback<> success, Failure failure) {
    if (!name || !player().CanChangeDisplayName()) failure({BackendErrorCode::InvalidParams, "no name, or the second one"});
    else Rename(AppUtils::ClampDisplayName(*name), success, failure);
}
Task<> PlayerUtilsAPI::Rename(std::string name, Callback<> success, Failure failure) {
    Ref<ServerPlayFab> server = &m_server;
    try {
        name = AppUtils::FormatDisplayName(co_await Backend::Get().UpdateDisplayName(name));
    } catch (const BackendError& error) {
        LogError("Invalid Player Name: " + error.Report());
        failure(error);
        co_return;
    }
    if (!server || !server->playerState()) co_return;
    player().DisplayNameChanged(name);
    auto request = Request("DisplayNameChanged", Empty(), [=](auto&) {
        PlayerNameChanged(name);
        success();
    }, failure);
    request->dropped = failure;                        // he waits for one of them
    m_server.AddWork(request);
}

void PlayerUtilsAPI::GetPlayerReplayUrl(
    const std::string& playerId, const std::string& fileName, Callback<const std::string&> success, Callback<> failure) {
    Send("GetPlayerReplayUrl", Json(ReplayRequest{playerId}), [=](const ServerFunctionResult& answer) {
        const auto files = Read<ReplayResult>(answer);
        const auto file = files ? files->Metadata.find(fileName) : OrderedMap<std::string, ReplayFile>::const_iterator();
        if (files && file != files->Metadata.end() && !file->second.DownloadUrl.empty()) return success(file->second.DownloadUrl);
        LogError("HandleGetPlayerReplayUrl Error: " +
            std::string(!files                ? "No Function Result"
                    : files->Metadata.empty() ? "metadata not found"
                                              : "replayfile not found"));
        failure();
    });
}

}  // namespace game
