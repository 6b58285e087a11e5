#pragma once
#include "backend/client/server_api.h"

namespace game {

// How far the player is in the tutorials. Every answer brings the state of all of them, which the player's data take over.
class TutorialAPI : public ServerAPI {
public:
    using Success = Callback<const std::vector<TutorialStatus>&>;
    using ServerAPI::ServerAPI;
    void SetTutorialStarted(const std::string& code, Success success = {}, Failure failure = {}) {
        Tell("TutorialStarted", code, {}, success, failure);
    }
    void SetTutorialStepCompleted(const std::string& code, const std::string& step, Success success = {}, Failure failure = {}) {
        Tell("TutorialStepCompleted", code, step, success, failure);
    }
    void SetTutorialCompleted(const std::string& code, Success success = {}, Failure failure = {}) {
        Tell("TutorialCompleted", code, {}, success, failure);
    }
    void SetTutorialSkipped(const std::string& code, const std::string& step, Success success = {}, Failure failure = {}) {
        Tell("TutorialSkipped", code, step, success, failure);
    }

private:
    void Tell(const char* function, const std::string& code, const std::string& step, Success success, Failure failure);
};

}  // namespace game
