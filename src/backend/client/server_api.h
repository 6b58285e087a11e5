#pragma once
#include "backend/client/api_request.h"
#include "backend/client/server_playfab.h"

namespace game {

// Calls of the server object that belong to one subject. Each shows its effect at once and then sends its function. When that fails, what
// was shown stays until the player's data come anew.
class ServerAPI {
public:
    using Reply = Callback<const ServerFunctionResult&>;
    using Failure = Callback<const BackendError&>;    // none: the player sees a popup that leads back to the start
    explicit ServerAPI(ServerPlayFab& server) : m_server(server) {}
    ServerAPI(const ServerAPI&) = delete;

protected:
    IPlayerState& player() const { return *m_server.playerState(); }
    const Datasets& tables() const { return *m_server.datasets(); }
    using Keys = std::optional<std::vector<std::string>>;
    using Answer = std::function<void(const ServerFunctionResult&)>;
    std::shared_ptr<APIRequest> Request(
        const char* function, const Json& parameters, Answer answer, Failure failure, Keys readOnlyKeys = {}) const;
    void Send(const char* function, const Json& parameters, Answer answer, Failure failure = {}, Keys readOnlyKeys = {}) const {
        m_server.AddWork(Request(function, parameters, std::move(answer), std::move(failure), std::move(readOnlyKeys)));
    }
    // None for an answer without a result, or one that can't be read.
    template<class T> static std::optional<T> Read(const ServerFunctionResult& answer) {
        T result;
        const std::string text = PlainText(answer.FunctionResult);
        if (text.empty() || !FromJson(text, result)) return {};
        return result;
    }
    static int AppVersion();                          // 1.2.3 is 123
    ServerPlayFab& m_server;
};

// What features above do about a call that has changed the career: they add themselves here.
struct CareerEvents {
    static inline Event<> ProgressMade;               // achievements and quests look again
    static inline Event<> FlightStarts;               // the server must hear first what there is to fly
    static inline Event<> SlotsReplaced;              // flights for other airlines are made anew,
    static inline Event<> ContractsReplaced;          // these offers, too
    static inline Event<> OffersOutdated;             // what was stored of them is wrong
    static inline Event<const ContractRecord&> ContractFulfilled, ContractRemoved;   // its offer gives way to another
    static inline Event<const ContractRecord&> ContractCollected;        // and its route is open
    static inline Event<const WorkerRecord&> WorkerIdle;                 // the same for a hired pilot's
    static inline Event<const AirlineRecord&> AirlineChanged;            // the player's own
    static inline Event<const LicenseData&> LicensePassed;               // an exam, or an airplane that was bought
    static inline Event<> WorkersCounted;             // after an air route: there may be more hired pilots, and they may fly more
};

}  // namespace game
