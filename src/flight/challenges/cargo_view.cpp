#include "flight/challenges/cargo_view.h"

namespace game {

COMPONENT(CargoHUDView)
COMPONENT(GUI_Challenger)

}  // namespace game
