#include "ui/widgets/fills_viewport.h"

namespace game {

COMPONENT(FillsViewport)

}  // namespace game
