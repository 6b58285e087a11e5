#pragma once
#include "engine/engine.h"

namespace game {

// Sounds that go with what the framework does. The audio manager plays them.
struct UISounds { static inline Event<> Click, Slide; };

}  // namespace game
