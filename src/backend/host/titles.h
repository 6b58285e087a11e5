#pragma once
#include "backend/titledata/title_tables.h"
#include "model/skill_tree.h"

namespace game {

// All that the embedded host knows about the game, from content/backend/: the tables that it hands out, in title/, and its own.
class Titles : public TitleTables {
public:
    Titles();
    TitleData texts;                                  // as they are handed out

    struct NewPlayerData {
        OrderedMap<std::string, int> Currencies;      // by code: "SF"
        int Level = 1, Route = 0;
        AirlineRecord Airline;
        std::vector<std::string> Licenses;
        std::vector<UserConsumableData> Consumables;
        FIELDS(Currencies, Level, Route, Airline, Licenses, Consumables)
    } newPlayer;
    SkillTreeData skillTree;
};

}  // namespace game
