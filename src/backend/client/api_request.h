#pragma once
#include "backend/backend.h"
#include "backend/envelope.h"

namespace game {

// One call of a server function on its way: what is asked, who waits for the answer, how often it was sent.
class APIRequest : public std::enable_shared_from_this<APIRequest> {
public:
    // Words in what a function throws: the game must log in again, load all data anew, or take the new challenge.
    static constexpr const char *API_DATA_RESYNC_TAG = "[INVALID_DATA]", *API_OUT_SYNC_TAG = "[INVALID_TS]",
                                *API_CHALLENGE_VERSION_TAG = "[INVALID_CHALLENGE]";

    // Without a failure callback the player sees a popup that leads back to the start.
    APIRequest(std::string functionName, Json parameters, Callback<const ServerFunctionResult&> success = {},
               Callback<const BackendError&> failure = {}, std::optional<std::vector<std::string>> readOnlyKeys = {});

    const std::string FunctionName;
    APIRequestData FunctionRequest;
    bool GeneratePlayStreamEvent;                     // as the title data say
    int RetryCount = 0;                               // how often it was sent again
    Callback<const BackendError&> dropped;            // it failed, but may have run: whoever can't live with that hears it here

    ServerFunctionCall CloudScriptRequest() const;
    void OnAnswer(ServerFunctionResult result);       // the function ran: it may still have thrown
    void OnError(const BackendError& error);          // reports it, too

    void SendErrorReport(const BackendError& error) const;
    static void HandleUnmanagedAPIFailure(const BackendError& error);

private:
    void OnSuccess(ServerFunctionResult result);
    void Fail(const BackendError& error);
    Callback<const ServerFunctionResult&> m_successCallback;
    Callback<const BackendError&> m_errorCallback;
    bool m_hasErrorCallback = false;                  // its owner may have gone since
};

}  // namespace game
