#pragma once
#include "engine/engine.h"

namespace game::StaticConf {

// Very wide screens without a reported cut-out still have round corners: there the sides keep clear of them.
struct SafeAreaConf {
    static constexpr float ASPECT_THRESHOLD = 1.78f, CUSTOM_SAFE_SCALE = 0.95f;
    static Vec2 GetSafeSize();                                       // pixels
    static Vec3 GetSafeScale();
};

}  // namespace game::StaticConf
