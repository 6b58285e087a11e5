#pragma once
#include "engine/engine.h"

namespace game {

// Posts JSON to a service, up to five times.
struct ConnectionManager {
    using Text = Callback<const std::string&>;
    using Headers = std::map<std::string, std::string>;
    static constexpr int RETRY_COUNT = 5;
    // Answers the service's text, or why there is none.
    static void SendRequest(const std::string& url, const Headers& headers, const std::string& content, Text success, Text failure);
};

struct GiftCodeRequest { std::string code; FIELDS(code) };
// One currency that a gift has changed.
struct GiftCodeServiceResponse {
    int balance = 0, change = 0;
    std::string playerId, currency;                   // "SF", "PM"
    FIELDS(balance, change, playerId, currency)
};

// Turns the codes of gifts into gifts. They are typed into the settings, or come with a link that opened the game.
class GiftCodeManager {
public:
    static inline std::string CodeFromDeeplink;       // the last one
    static inline bool IsGiftCodeClaimedFromDeeplink = false;            // one came
    static inline Event<> OnDeeplinkGiftCodeProvided;
    static inline Event<> CheckDeeplinks;             // raise it when the player is there: links that came before are delivered now
    static void OnGiftCode(const std::string& code);  // the game was opened by a link with a code

    // Answers a JSON list of GiftCodeServiceResponse, empty for an unknown code; or a text to show.
    static void ClaimGiftCode(const std::string& code, ConnectionManager::Text success, ConnectionManager::Text failure);
    static std::string URL();
};

}  // namespace game
