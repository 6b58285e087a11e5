#pragma once
#include "engine/engine.h"

namespace game {

// Where this release's services are, and how they know it. content/ServiceSettings.json.
class ServiceSettings : public DataAsset {
public:
    std::string game, engineStatistics;               // the game's name, and its data set for what its machinery does
    std::string reports, reportsDebug, promotions, promotionsDebug;      // addresses, and those of development builds
    std::string clubs, clubsDebug, clubsSocket, clubsSocketDebug;        // the clubs' service, and its developers' one
    std::string attributionKey, inviteLinkTemplate;   // without a template nobody is invited
    std::string storePage;                            // where a newer version is to be had, unless the server names another place
    bool startAppAnalytics = true, startSocialNetwork = true;
    FIELDS(game, engineStatistics, reports, reportsDebug, promotions, promotionsDebug, clubs, clubsDebug, clubsSocket, clubsSocketDebug,
        attributionKey, inviteLinkTemplate, storePage, startAppAnalytics, startSocialNetwork)
    static ServiceSettings& Get();
};

}  // namespace game
