#pragma once
#include "engine/engine.h"

namespace game {

ENUM(PlayFabServerType, Production, Debug)
ENUM(PlayFabRevisionType, Live, Latest, Specific)

// Which backend this build talks to, and which revision of its functions it calls.
class PlayFabServerConfig : public DataAsset {
public:
    static PlayFabServerType GetServerType() { return Data()->m_serverType; }
    static PlayFabRevisionType GetRevisionType() { return Data()->m_revisionType; }
    static bool IsDebugServer() { return GetServerType() == PlayFabServerType::Debug; }
    static bool IsLatest() { return GetRevisionType() == PlayFabRevisionType::Latest; }
    static std::string GetServerTitleId() { auto data = Data(); return IsDebugServer() ? data->DebugServerId : data->ProdServerId; }
    static std::string GetGiftCodeHost() { auto data = Data(); return IsDebugServer() ? data->DebugGiftCodeHost : data->ProdGiftCodeHost; }

    // What a developer chose instead. It counts from the next start on.
    static int TestServerType() { return Preferences::GetInt("playfab.test.server.type", int(GetServerType())); }
    static int TestRevisionType() { return Preferences::GetInt("playfab.test.revision.type", int(GetRevisionType())); }
    static int TestRevisionNumber() { return Preferences::GetInt("playfab.test.revision.number", -1); }          // -1: none
    static void SetTestServerType(int type) { Preferences::SetInt("playfab.test.server.type", type); }
    static void SetTestRevisionType(int type) { Preferences::SetInt("playfab.test.revision.type", type); }
    static void SetTestRevisionNumber(int number) { Preferences::SetInt("playfab.test.revision.number", number); }
    static void StartServerPlayFab(int serverType, int revisionType, int revisionNumber);

private:
    static std::shared_ptr<PlayFabServerConfig> Data();
    std::string ProdServerId, DebugServerId;          // the backend's title ids, four characters
    std::string ProdGiftCodeHost, DebugGiftCodeHost;  // "https://..."
    PlayFabServerType m_serverType = PlayFabServerType::Production;
    PlayFabRevisionType m_revisionType = PlayFabRevisionType::Live;
    FIELDS(ProdServerId, DebugServerId, ProdGiftCodeHost, DebugGiftCodeHost, m_serverType, m_revisionType)
};

}  // namespace game
