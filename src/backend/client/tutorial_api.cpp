#include "backend/client/tutorial_api.h"

#include "backend/requests/player.h"

namespace game {

void TutorialAPI::Tell(const char* function, const std::string& code, const std::string& step, Success success, Failure failure) {
    // A failure is no reason to disturb the player: the next start tells the server again.
    Failure report(&m_server, [failure](const BackendError& error) {
        LogError("Status Error:\n " + error.Report());
        failure(error);
    });
    Send(function, Json(TutorialRequest{code, step}), [=, this](const ServerFunctionResult& answer) {
        auto statuses = Read<std::vector<TutorialStatus>>(answer);
        if (!statuses) return;
        player().UpdateTutorialStatuses(*statuses);
        success(*statuses);
    }, report);
}

}  // namespace game
