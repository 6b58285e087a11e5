#include "backend/client/server_request.h"

#include "backend/client/server_playfab.h"

namespace game {

std::shared_ptr<APIRequest> ServerRequestBase::Prepare(const std::string& functionName, const Json& parameters, Keys readOnlyKeys,
    Answer answer, Callback<const BackendError&> onError, Callback<> onFinally, Token token) const {
    // Neither is an error of the game's: a page was left before its answer came, or the caller hears what went wrong.
    auto cancelled = [token] { return token.Result().WasCancelled(); };
    auto success = [=](const ServerFunctionResult& result) {
        if (cancelled()) LogInfo("[ServerRequest] Canceled request: " + result.FunctionName); else answer(result);
        onFinally();
    };
    auto failure = [=](const BackendError& error) {
        if (!cancelled()) {
            LogWarning("Response error:\n " + error.Report());
            onError(error);
        }
        onFinally();
    };
    auto request = std::make_shared<APIRequest>(functionName, parameters, Callback<const ServerFunctionResult&>(nullptr, success),
                                                Callback<const BackendError&>(nullptr, failure), std::move(readOnlyKeys));
    request->dropped = {nullptr, [=](const BackendError&) { onFinally(); }};         // neither done nor failed, but over
    return request;
}
Token ServerRequestBase::Send(Way way, const std::string& functionName, const Json& parameters, Keys readOnlyKeys, Answer answer,
                              Callback<const BackendError&> onError, Callback<> onFinally) const {
    Token token;
    auto request = Prepare(
        functionName, parameters, std::move(readOnlyKeys), std::move(answer), std::move(onError), std::move(onFinally), token);
    switch (way) {
    case Way::Queued: m_server->AddWork(std::move(request)); break;
    case Way::Beside: m_server->ReadWorker(std::move(request)); break;
    case Way::Immediate: m_server->ExecuteImmediately(std::move(request), false); break;
    }
    return token;
}
Task<> ServerRequestBase::SendAsync(std::shared_ptr<APIRequest> request) const { return m_server->ReadWorkerAsync(std::move(request)); }

}  // namespace game
