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

private:
    static std::shared_ptr<PlayFabServerConfig> Data();
    std::string ProdServerId, DebugServerId;          // the backend's title ids, four characters
    std::string ProdGiftCodeHost, DebugGiftCodeHost;  // "https://..."
    PlayFabServerType m_serverType = PlayFabServerType::Production;
    PlayFabRevisionType m_revisionType = PlayFabRevisionType::Live;
    FIELDS(ProdServerId, DebugServerId, ProdGiftCodeHost, DebugGiftCodeHost, m_serverType, m_revisionType)
};

}  // namespace game
