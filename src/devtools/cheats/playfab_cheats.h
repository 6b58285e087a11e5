#pragma once
#include "foundation/playfab_server_config.h"

namespace game {

// Another backend, from the next start on.
struct PlayFabCheats {
    static constexpr const char* CATEGORY_ID = "PlayFab";
    static inline std::optional<PlayFabServerType> chosenServer;
    static inline std::optional<PlayFabRevisionType> chosenRevision;
    static inline std::optional<int> chosenNumber;

    static PlayFabServerType ServerType() { return chosenServer.value_or(PlayFabServerConfig::GetServerType()); }
    static void SetServerType(PlayFabServerType type) { chosenServer = type; }
    static PlayFabRevisionType RevisionType() { return chosenRevision.value_or(PlayFabServerConfig::GetRevisionType()); }
    static void SetRevisionType(PlayFabRevisionType type) { chosenRevision = type; }
    static int RevisionNumber() { return chosenNumber.value_or(PlayFabServerConfig::TestRevisionNumber()); }
    static void SetRevisionNumber(int number) { chosenNumber = number; }
    static void ReloadServer();
};

}  // namespace game
