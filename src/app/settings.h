#pragma once
#include "engine/engine.h"

namespace game {

// What differs from one release of the game to another: addresses and identities of its services. content/AppSettings.json.
class AppSettings : public DataAsset {
public:
    std::string contentHost;                                             // "https://..."; empty: the game's own content/host folder
    std::string supportMail, supportDomain, supportAppId;
    std::string privacyPage;                                             // for the web view; unless the remote configuration names one
    std::string gamesClientIdTest, gamesClientIdSubmission;
    float remoteConfigHours = 24;                                        // between two downloads of the remote configuration
    FIELDS(
        contentHost, supportMail, supportDomain, supportAppId, privacyPage, gamesClientIdTest, gamesClientIdSubmission, remoteConfigHours)

    static AppSettings& Get();                                          // tests point it at hosts of their own
    static std::string EmbeddedHost();                                   // the one that the game brings along
};

}  // namespace game
