#pragma once
#include "foundation/playfab_server_config.h"

namespace game {

// Another backend, from the next start on. What was chosen is kept; of that only the revision's number is read again.
struct PlayFabCheats {
    static constexpr const char *CATEGORY_ID = "PlayFab", *TestServerType = "playfab.test.server.type",
                                *TestRevisionType = "playfab.test.revision.type", *TestRevisionNumber = "playfab.test.revision.number";
    static inline std::optional<PlayFabServerType> chosenServer;
    static inline std::optional<PlayFabRevisionType> chosenRevision;
    static inline std::optional<int> chosenNumber;

    static PlayFabServerType ServerType() { return chosenServer.value_or(PlayFabServerConfig::GetServerType()); }
    static void SetServerType(PlayFabServerType type) { chosenServer = type; }
    static PlayFabRevisionType RevisionType() { return chosenRevision.value_or(PlayFabServerConfig::GetRevisionType()); }
    static void SetRevisionType(PlayFabRevisionType type) { chosenRevision = type; }
    static int RevisionNumber() { return chosenNumber.value_or(Preferences::GetInt(TestRevisionNumber, -1)); }          // -1: none
    static void SetRevisionNumber(int number) { chosenNumber = number; }
    static void ReloadServer();
};

}  // namespace game
