#pragma once
#include "engine/engine.h"

namespace game {

// Keeps reflections of the sky up to date, as often as the graphics quality allows.
class RW_SkyDome : public Component {
public:
    static inline Ref<RW_SkyDome> instance;
    void refreshSkyboxCube();                          // now, as after new land was loaded
};

}  // namespace game
