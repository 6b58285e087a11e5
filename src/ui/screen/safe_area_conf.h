#pragma once
#include "engine/engine.h"

namespace game::StaticConf {

// The usable part of the screen in figures, for what is laid out by code. In templates a SafeArea does the same.
struct SafeAreaConf {
    static Vec2 GetSafeSize();                                       // pixels, over the full height
    static Vec3 GetSafeScale();
};

}  // namespace game::StaticConf
