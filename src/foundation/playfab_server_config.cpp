/*
 * Loads the settings asset; when there is none, it logs that and gives default settings, so
 * callers never get null.
 */
#include "foundation/playfab_server_config.h"

namespace game {

DATA_ASSET(PlayFabServerConfig)

std::shared_ptr<PlayFabServerConfig> PlayFabServerConfig::Data() {
    if (auto data = Resources::Load<PlayFabServerConfig>("PlayFabServerConfig")) return data;
    LogError("No Build Data found in the build!");
    return std::make_shared<PlayFabServerConfig>();
}

}  // namespace game
