#include "ui/cheat_visibility.h"

namespace game {

COMPONENT(CheatVisibility)

}  // namespace game
