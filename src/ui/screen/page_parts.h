#pragma once
#include "engine/ui_kit.h"

// What the player sees now, for whoever is about to stand in front of it. Places are pixels on the screen.
namespace game {

class UIContent;

std::vector<Rect> WordsOnScreen(int lowestLayer = 0);                     // each text, as large as it is written
std::vector<Ref<Node>> PartsIn(const Rect& place, const UIContent& under);               // keys and panels of the pages below that one

}  // namespace game
