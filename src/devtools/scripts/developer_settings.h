#pragma once
#include "engine/engine.h"

namespace game {

// Accounts and passwords of developers: content/devtools/DeveloperSettings.json. All are empty until somebody needs them, and then nothing happens.
class DeveloperSettings : public DataAsset {
public:
    std::string cloneSource;                                             // the backend's id of the player whose career is copied,
    std::string cloneDestination;                                        // and the device whose player gets it
    bool cloneToCustomId = false;                                        // that one is a custom id
    std::string experienceSecret;                                        // what the backend asks for before it gives experience
    FIELDS(cloneSource, cloneDestination, cloneToCustomId, experienceSecret)
    static DeveloperSettings& Get();
};

}  // namespace game
