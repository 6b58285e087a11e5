#pragma once
#include "engine/engine.h"

namespace game {

// Sounds that go with what the framework does. The audio manager plays them.
struct UISounds {
    static inline Event<> Click, Slide;
    static inline Event<> ClickInFlight;                                 // keys for pause, view and faster time
};

}  // namespace game
