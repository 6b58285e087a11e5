#pragma once
#include "backend/client/api_request.h"

namespace game {

class ServerPlayFab;

// What every typed request has in common: how it is sent, and who hears of it.
class ServerRequestBase {
public:
    explicit ServerRequestBase(ServerPlayFab& server) : m_server(&server) {}

protected:
    enum class Way { Queued, Beside, Immediate };
    using Answer = std::function<void(const ServerFunctionResult&)>;     // reads the result and calls the caller
    using Keys = std::optional<std::vector<std::string>>;
    std::shared_ptr<APIRequest> Prepare(const std::string& functionName, const Json& parameters, Keys readOnlyKeys, Answer answer,
                                        Callback<const BackendError&> onError, Callback<> onFinally, Token token) const;
    Token Send(Way way, const std::string& functionName, const Json& parameters, Keys readOnlyKeys, Answer answer,
               Callback<const BackendError&> onError, Callback<> onFinally) const;
    Task<> SendAsync(std::shared_ptr<APIRequest> request) const;
    // Throws for a result of another shape. One that came as a text may hold JSON, or be the text that was asked for.
    template<class T> static T Read(const ServerFunctionResult& result) {
        if constexpr (std::is_same_v<T, std::string>) return PlainText(result.FunctionResult);
        else return ParseJson<T>(PlainText(result.FunctionResult));
    }
    Ref<ServerPlayFab> m_server;
};

// Calls a server function whose result is a T.
//     ServerRequest<ServerVersionData>(server).Request("GetServerVersion", {}, {this, &VersionView::Show});
// The token that each call answers silences its callbacks when it is cancelled; onFinally comes all the same, after the others, and alone
// when the answer was lost.
template<class T> class ServerRequest : public ServerRequestBase {
public:
    using ServerRequestBase::ServerRequestBase;
    using Success = Callback<const T&>;
    using Error = Callback<const BackendError&>;

    Token Request(
        const std::string& functionName, const Json& parameters, Success onSuccess, Error onError = {}, Callback<> onFinally = {}) {
        return Send(Way::Queued, functionName, parameters, {}, Reader(onSuccess), onError, onFinally);
    }
    // At once, beside the queue; left out while the same function is being read.
    Token ReadRequest(
        const std::string& functionName, const Json& parameters, Success onSuccess, Error onError = {}, Callback<> onFinally = {}) {
        return Send(Way::Beside, functionName, parameters, {}, Reader(onSuccess), onError, onFinally);
    }
    Task<> ReadRequestAsync(const std::string& functionName, const Json& parameters, Success onSuccess, Error onError, Callback<> onFinally,
                            Token token) {
        return SendAsync(Prepare(functionName, parameters, {}, Reader(onSuccess), onError, onFinally, token));
    }

private:
    static Answer Reader(Success onSuccess) {
        return [onSuccess](const ServerFunctionResult& result) { onSuccess(Read<T>(result)); };
    }
};

// A result together with the player's records that were asked for.
template<class T> struct BaseResponse {
    T Result{};
    std::optional<OrderedMap<std::string, Json>> ReadOnly;
};
struct NoResult { FIELDS() };

// The same for functions that change what the player owns: the answer brings those records along, and they are in force already.
//     ServerRequestReadOnlyData<std::vector<Reward>>(server).Request("Shop.BuyItem", Json(item), keys, {this, &Shop::Show});
template<class T = NoResult> class ServerRequestReadOnlyData : public ServerRequestBase {
public:
    using ServerRequestBase::ServerRequestBase;
    using Success = Callback<const BaseResponse<T>&>;
    using Error = Callback<const BackendError&>;

    Token Request(const std::string& handler, const Json& parameters, Keys readOnlyKeys, Success onSuccess, Error onError = {},
        Callback<> onFinally = {}) {
        return Send(Way::Queued, handler, parameters, readOnlyKeys, Reader(onSuccess), onError, onFinally);
    }
    Token Request(const std::string& handler, const Json& parameters, Success onSuccess, Error onError = {}) {
        return Request(handler, parameters, {}, onSuccess, onError);
    }
    Token ReadRequest(const std::string& handler, const Json& parameters, Keys readOnlyKeys, Success onSuccess, Error onError = {},
        Callback<> onFinally = {}) {
        return Send(Way::Beside, handler, parameters, readOnlyKeys, Reader(onSuccess), onError, onFinally);
    }
    Task<> ReadRequestAsync(const std::string& handler, const Json& parameters, Keys readOnlyKeys, Success onSuccess, Error onError,
                            Callback<> onFinally, Token token) {
        return SendAsync(Prepare(handler, parameters, readOnlyKeys, Reader(onSuccess), onError, onFinally, token));
    }
    // At once, however many wait in the queue.
    void Execute(const std::string& handler, const Json& parameters, Keys readOnlyKeys = {}, Success onSuccess = {}, Error onError = {},
        Callback<> onFinally = {}) {
        Send(Way::Immediate, handler, parameters, readOnlyKeys, Reader(onSuccess), onError, onFinally);
    }

private:
    static Answer Reader(Success onSuccess) {
        return [onSuccess](const ServerFunctionResult& result) {
            onSuccess({Read<T>(result), result.ReadOnly});
        };
    }
};

// For what makes many calls to one server, as clubs do.
class BasePlayFabAPI {
public:
    explicit BasePlayFabAPI(ServerPlayFab& server) : Server(&server) {}
    template<class T = NoResult> ServerRequestReadOnlyData<T> CreateCallData() const { return ServerRequestReadOnlyData<T>(*Server); }
protected:
    Ref<ServerPlayFab> Server;
};

}  // namespace game
