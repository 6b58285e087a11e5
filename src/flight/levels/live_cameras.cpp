// Who looks while nobody flies: at the gate, and when the flight is over.
#include "flight/cameras/camera_behaviours.h"
#include "flight/levels/level_live_base.h"
#include "ui/application_context.h"
#include "ui/background_button_content.h"
#include "ui/ui_manager.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

float Level_LiveBase::SceneNorth(const RW_Coordinate&) { return RW_WorldManager::instance->PoleHeading; }

void Level_LiveBase::ShowParkingCamera(const Ref<Node>& around) {
    auto params = std::make_shared<ParkingCompletedCameraBehaviourParams>();
    params->m_camera = views.MainCameraComponent;
    params->m_cameraSmooth = views.CameraSmooth;
    params->m_aircraft = ActiveAircraft;
    params->m_doorTarget = around;
    views.CameraManager->GetCameraBehaviour("ParkingCompleted").SetParams(params);
    views.CameraManager->StartCameraBehaviour("ParkingCompleted");
}
void Level_LiveBase::ShowLevelCompletedCamera() {
    auto params = std::make_shared<LevelCompletedCameraBehaviourParams>();
    params->m_camera = views.MainCameraComponent;
    params->m_cameraSmooth = views.CameraSmooth;
    params->m_aircraft = ActiveAircraft;
    views.CameraManager->GetCameraBehaviour("LevelCompleted").SetParams(params);
    views.CameraManager->StartCameraBehaviour("LevelCompleted");
}
void Level_LiveBase::StopCameraBehaviour() { views.CameraManager->StopCameraBehaviour(); }

// ---- A tap goes on ----------------------------------------------------------------------------------------------------------------------
static constexpr const char* kBackgroundButton = "BackgroundButtonContent";

void Level_LiveBase::ShowBackgroundButton(std::function<void()> tapped) {
    auto button = UI() ? UI()->GetOrLoadContentForCurrentPageFromTemplate<BackgroundButtonContent>(kBackgroundButton)
                       : Ref<BackgroundButtonContent>();
    if (!button) return;
    button->Init({this, [this, tapped] {
        HideBackgroundButton();
        tapped();
    }});
    button->Show();
}
void Level_LiveBase::HideBackgroundButton() {
    if (auto button = UI() ? UI()->GetContentByName(kBackgroundButton) : Ref<UIContent>()) button->HideAndUnload();
}

}  // namespace game
