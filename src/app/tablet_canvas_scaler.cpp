#include "app/tablet_canvas_scaler.h"
#include "engine/ui_kit.h"

#include "app/master.h"

namespace game {

COMPONENT(TabletCanvasScaler)

void TabletCanvasScaler::OnStart() { node->Get<Canvas>()->match = Master::IsTablet ? 0 : 1; }

}  // namespace game
