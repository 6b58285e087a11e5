#pragma once
#include "backend/backend.h"

namespace game {

// What comes with every call of a server function.
struct ContextData {
    int64_t ClientTimestamp = 0;                      // the game's idea of the server's time, anew at each sending
    int VersionNumber = 0;                            // 1.2.3 is 123
    std::string AppVersion;
    std::optional<std::vector<std::string>> ReadOnlyKeys;                // the player's records that are to come back
    bool SerializeOuterResult = true, SerializeInnerResult = true;
    std::string SessionId;                            // one for each run of the game
    FIELDS(ClientTimestamp, VersionNumber, AppVersion, ReadOnlyKeys, SerializeOuterResult, SerializeInnerResult, SessionId)
};
struct APIRequestData {
    ContextData Context;
    Json Parameters;
    FIELDS(Context, Parameters)
};

struct CurrencyData { CurrencyType Type{}; int Value = 0; FIELDS(Type, Value) };
struct PlayerProgress { int Level = 0, RouteCount = 0; FIELDS(Level, RouteCount) };
struct FlightPassProgressData { int SeasonNumber = 0, Xp = 0; FIELDS(SeasonNumber, Xp) };
struct MissionsProgress { std::vector<int> CompletedMissionsIds; FIELDS(CompletedMissionsIds) };
struct OfferPackCommonData {
    std::string OfferId;
    int DisplayLimitLeft = 0;
    int64_t EndTimestamp = 0;
    std::vector<int> Placements;
    FIELDS(OfferId, DisplayLimitLeft, EndTimestamp, Placements)
};

// The player's purse and progress, which come with every answer. What is absent has not changed.
struct CommonPlayerData {
    std::optional<std::vector<CurrencyData>> Currency;
    std::optional<PlayerProgress> Progress;
    std::optional<FlightPassProgressData> FlightPass;
    std::optional<MissionsProgress> Missions;
    std::optional<std::vector<OfferPackCommonData>> OfferPacks;
    std::optional<OrderedMap<std::string, Json>> ReadOnly;               // records by key: a text that holds JSON, or the JSON itself
    FIELDS(Currency, Progress, FlightPass, Missions, OfferPacks, ReadOnly)
};

// What a server function answers: its own result, and the player as he is now. A refusal has neither, but says why.
struct APIResponseSuccessData {
    std::optional<CommonPlayerData> PlayerData;
    Json Result;
    bool Spending = false, Success = false;
    Json Error;
    FIELDS(PlayerData, Result, Spending, Success, Error)
};

// JSON that may have come as a text: the text without its quotes, else the JSON; nothing for null.
std::string PlainText(const Json& value);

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

    ServerFunctionCall CloudScriptRequest() const;
    void OnAnswer(ServerFunctionResult result);       // the function ran: it may still have thrown
    void OnError(const BackendError& error);          // reports it, too

    void SendErrorReport(const BackendError& error) const;
    static void HandleUnmanagedAPIFailure(const BackendError& error);

private:
    void OnSuccess(ServerFunctionResult result);
    Callback<const ServerFunctionResult&> m_successCallback;
    Callback<const BackendError&> m_errorCallback;
};

}  // namespace game
