#include "features/clubs/clubs_web_socket.h"

#include "foundation/playfab_server_config.h"
#include "services/service_settings.h"

namespace game {

COMPONENT(ClubsWebSocket, SceneWebSocket)

std::string ClubsWebSocket::Url() {
    return PlayFabServerConfig::IsDebugServer() ? ServiceSettings::Get().clubsSocketDebug : ServiceSettings::Get().clubsSocket;
}

}  // namespace game
