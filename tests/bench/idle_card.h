#pragma once
#include "engine/platform/window.h"

#include <cstdlib>

// A window whose graphics card does nothing: our own time, not that of a processor that plays graphics card.
inline void OpenIdleWindow(int width = 1920, int height = 1080) {
    setenv("GALLIUM_NOOP", "1", 1);
    setenv("GALLIUM_THREAD", "0", 1);                 // that card writes past its memory when it has a thread of its own
    if (!engine::Window::Open({width, height, true})) std::abort();
}
