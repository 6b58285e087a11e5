#pragma once
#include "engine/engine.h"

namespace game {

// Fetches the world's weather reports now and then and keeps them among the preferences, from where the world reads them.
class RW_RemoteMeteo : public Component {
public:
    Routine DownloadConfig();
protected:
    void OnStart() override { Every(0, 600, &RW_RemoteMeteo::Check); }   // the game may run for days
private:
    void Check();
    float m_CheckHoursInterval = 24;
    std::string m_ConfigUrlPrefix;                     // where the reports are; empty: on the content host
    FIELDS(m_CheckHoursInterval, m_ConfigUrlPrefix)
};

}  // namespace game
