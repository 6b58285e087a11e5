#pragma once
#include "engine/engine.h"

namespace game {

// Who plays what, for the publisher's services.
struct CoreConfig {
    std::string AppId;
    int64_t PlayerId = 0;
    bool UseProductionEndpoints = false;
};
struct CoreService {
    static inline std::optional<CoreConfig> Config;
    // Which of a service's two addresses this build talks to.
    static const std::string& Endpoint(const std::string& production, const std::string& debug) {
        return Config && Config->UseProductionEndpoints ? production : debug;
    }
};

}  // namespace game
