#pragma once
#include "engine/engine.h"

namespace game {

// The airport in 3D, beside the menu: a hub as it is now, or the challenge that another player has recorded (RW_Main::ReplaySer).
struct AirportView {
    static bool IsLoaded();
    static Task<> Open();                             // ends when it is there; its land comes later
    static Task<> Close();                            // and gives back what only it needed
};

}  // namespace game
