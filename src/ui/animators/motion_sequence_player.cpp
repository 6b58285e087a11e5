/*
 * Registers the player of authored animations as a component.
 */
#include "ui/animators/motion_sequence_player.h"

namespace game {

COMPONENT(MotionSequencePlayer)

}  // namespace game
