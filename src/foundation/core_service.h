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
};

}  // namespace game
