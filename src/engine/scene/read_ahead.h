#pragma once
#include "engine/core/event.h"

#include <string>

namespace engine {

// The game starts, not a page or a scene alone, and its window opens next. That takes a while: what the first pages need begins here, on
// other threads.
inline Event<> gameStarts;

// Reads what a template shows on another thread, before there is a world. For scenes, too, as "Scenes/menu".
void ReadAhead(std::string name);

}  // namespace engine
