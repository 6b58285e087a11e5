#pragma once
#include "engine/engine.h"

namespace game {

// Who has the first-run tutorial still before him, or was in the middle of it.
struct Newcomer {
    static Task<> Recognize();                         // after each login
    static void Welcome();                             // once he is in the menu: begins the tutorial, or goes on with it
};

}  // namespace game
