/*
 * Registers the component whose two methods set an animator's triggers.
 */
#include "ui/animators/show_hide_animator_player.h"

namespace game {

COMPONENT(ShowHideAnimatorPlayer)

}  // namespace game
