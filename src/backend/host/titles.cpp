#include "backend/host/titles.h"

namespace game {

Titles::Titles() {
    const std::string folder = "backend/title/";
    for (auto& path : Resources::List(folder)) {
        Json table;
        if (Resources::Read(path, table)) texts[path.substr(folder.size())] = table.Text();
    }
    for (auto& missing : Read(texts)) LogError("content/" + folder + ": " + missing + " is missing");
    Resources::Read("backend/NewPlayer", newPlayer);
    Resources::Read("backend/GiftCodes", giftCodes);
    Resources::Read("backend/SkillTree", skillTree);
    Resources::Read("backend/Pilots", pilots);
    Resources::Read("backend/CharterFleet", charterFleet);
    Resources::Read("backend/AdPlacements", adPlacements);
}

}  // namespace game
