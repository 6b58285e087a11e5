#pragma once
#include "engine/engine.h"
#include "model/reward.h"

// How calls of server functions and their answers are wrapped, on both sides.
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

struct NoParameters { FIELDS() };                     // of functions that need none
struct Success { bool Success = true; FIELDS(Success) };                 // what functions answer that have nothing else to say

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
    std::optional<OrderedMap<std::string, int>> Statistics;              // all that he has done, counted: "Landing"
    std::optional<OrderedMap<std::string, Json>> ReadOnly;               // records by key: a text that holds JSON, or the JSON itself
    FIELDS(Currency, Progress, FlightPass, Missions, OfferPacks, Statistics, ReadOnly)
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

}  // namespace game
