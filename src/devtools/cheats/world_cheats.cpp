#include "devtools/cheats/world_cheats.h"

#include "devtools/cheatpanel/cheat_table.h"
#include "devtools/cheats/flight_activity_cheats.h"
#include "world/props/trees.h"

namespace game {

CHEATS(WorldCheats, "Game") {
    Group({.Id = Self::GROUP_ID, .SortOrder = 2, .CategoryId = FlightActivityCheats::CATEGORY_ID});
    Info(MEMBER(Trees), {.GroupId = Self::GROUP_ID, .AutoUpdate = true, .AutoUpdatePeriod = 0.5f});
    Button(MEMBER(GrowAnew), {.Name = "Grow Trees Anew", .GroupId = Self::GROUP_ID, .SortOrder = 1});
}

int WorldCheats::Trees() {
    const auto woods = Node::FindFirst<RTreesU>();
    return woods ? woods->treesCount() : 0;
}
void WorldCheats::GrowAnew() { if (const auto woods = Node::FindFirst<RTreesU>()) woods->clear(); }

}  // namespace game
