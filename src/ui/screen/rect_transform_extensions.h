#pragma once
#include "engine/ui_kit.h"

namespace game {

Ref<Canvas> GetParentCanvas(const Node& rectangle);                      // its own, or the nearest active one above
Ref<Canvas> GetRootCanvas(const Node& rectangle);                        // the one farthest up
Rect GetWorldRect(const RectTransform& rectangle);                       // pixels on the screen

}  // namespace game
