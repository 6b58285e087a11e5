/*
 * Makes the three concrete transitions components; their code is in the header.
 */
#include "ui/widgets/graphic_transition_behaviour.h"

namespace game {

COMPONENT(ColorTransitionBehaviour)
COMPONENT(ScaleTransitionBehaviour)
COMPONENT(SpriteTransitionBehaviour)

}  // namespace game
