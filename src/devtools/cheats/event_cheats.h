#pragma once
#include "devtools/cheatpanel/cheat_table.h"

namespace game {

// Live events, without their pages.
struct EventCheats {
    static constexpr const char* CATEGORY_ID = "Events";
    static inline std::string chosen;
    static std::string Code();                                           // of one that runs: the first, until another is chosen
    static void SetCode(std::string code) { chosen = std::move(code); }
    static std::vector<Boxed> GetEvents();
    static void Enter();                                                 // the player competes in it from now on
};

}  // namespace game
