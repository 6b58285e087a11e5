#pragma once
#include "engine/engine.h"

namespace game {

// The season's flight pass, and boxes that wait.
struct Cheat {
    static constexpr int Experience = 100;                               // at a time
    static void AddFlightPassXP();
    static void CheckLootboxes();                                        // opens all that the player has
};

}  // namespace game
