#pragma once
#include "engine/engine.h"

namespace game {

// Fetches the world's weather reports once a day and keeps them among the preferences.
class RW_RemoteMeteo : public Component {
public:
    Routine DownloadConfig();
protected:
    void OnStart() override;
private:
    float CheckHoursInterval = 24;
    std::string ConfigUrlPrefix;                       // where the reports are; empty: on the content host
    FIELDS(CheckHoursInterval, ConfigUrlPrefix)
};

}  // namespace game
