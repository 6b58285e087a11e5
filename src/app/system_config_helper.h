#pragma once
#include "engine/engine.h"

namespace game {

struct SystemConfigHelper {
    // Does the game run on a phone or a tablet?
    static bool IsDeviceBuild() { return App::Platform() == "Android" || App::Platform() == "iOS"; }
};

}  // namespace game
