// Who looks while nobody flies: at the gate, and when the flight is over.
#include "flight/levels/level_live_base.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "flight/levels/flight_pages.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

float Level_LiveBase::SceneNorth(const RW_Coordinate&) { return RW_WorldManager::instance->PoleHeading; }
void Level_LiveBase::ShowParkingCamera(const Ref<Node>&) { PENDING("the camera at the gate"); }
void Level_LiveBase::ShowLevelCompletedCamera() { PENDING("the camera behind a finished flight"); }
void Level_LiveBase::StopCameraBehaviour() {}
void Level_LiveBase::ShowBackgroundButton(std::function<void()>) { PENDING("the button behind everything"); }
void Level_LiveBase::HideBackgroundButton() {}
void Level::ResetCameraDynamic() { PENDING("the airplane's own moving camera"); }

}  // namespace game
