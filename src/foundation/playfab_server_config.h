/*
 * Answers static questions about the backend from one settings asset, which the getters fetch anew
 * through Data() at each call. The server type picks between the two title ids and the two hosts;
 * the revision type is a choice of its own.
 */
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
    // The string is returned as a copy, as data may be the only owner of the object it stands in.
    static std::string GetServerTitleId() { auto data = Data(); return IsDebugServer() ? data->m_DebugServerId : data->m_ProdServerId; }
    static std::string GetGiftCodeHost() {
        auto data = Data();
        return IsDebugServer() ? data->m_DebugGiftCodeHost : data->m_ProdGiftCodeHost;
    }

private:
    static std::shared_ptr<PlayFabServerConfig> Data();
    std::string m_ProdServerId, m_DebugServerId;      // the backend's title ids, four characters
    std::string m_ProdGiftCodeHost, m_DebugGiftCodeHost; // "https://..."
    // Without an asset these defaults hold, with empty ids and hosts.
    PlayFabServerType m_serverType = PlayFabServerType::Production;
    PlayFabRevisionType m_revisionType = PlayFabRevisionType::Live;
    FIELDS(m_ProdServerId, m_DebugServerId, m_ProdGiftCodeHost, m_DebugGiftCodeHost, m_serverType, m_revisionType)
};

}  // namespace game
