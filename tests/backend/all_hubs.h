#pragma once
#include "backend/host/player.h"

namespace game {

// Twenty routes from each hub, so that all of them are open.
inline void OpenAllHubs(HostPlayer& player) {
    std::vector<std::string> hubs;
    for (auto& hub : player.titles.hubData) if (hub->Hub != "*EOG") hubs.push_back(hub->Hub);
    for (size_t from = 0; from < hubs.size(); ++from)
        for (size_t way = 1; way <= 20; ++way) {
            const std::string& to = hubs[(from + way) % hubs.size()];
            player.AirRoutes->push_back({"A350" + hubs[from] + to, "A350", hubs[from], to, player.now});
        }
    (*player.Statistics)["Route"] = int(player.AirRoutes->size());
    (*player.Statistics)["Level"] = 60;
}

}  // namespace game
