#include "flight/challenges/cargo_view.h"

#include "engine/ui_kit.h"

namespace game {

COMPONENT(CargoHUDView)
COMPONENT(GUI_Challenger)

}  // namespace game
