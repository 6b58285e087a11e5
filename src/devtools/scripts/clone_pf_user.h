#pragma once
#include "engine/engine.h"

namespace game {

// Copies what one player of the backend has onto the player of another device, as the developers' settings say.
struct ClonePFUser {
    static bool IsWanted();                                              // the settings name a device
    static Task<bool> Clone();                                           // false: nobody has asked for it, or it went wrong
    static void CloneAndRestart();                                       // as who played until now
};

}  // namespace game
