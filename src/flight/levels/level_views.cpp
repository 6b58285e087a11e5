// What the player sees and touches: views, how the pictures share the screen, and the cockpit's panels.
#include "app/master.h"
#include "flight/cameras/aircraft_camera.h"
#include "flight/cameras/camera_smooth.h"
#include "flight/cameras/camera_touch.h"
#include "flight/controls/input_manager.h"
#include "flight/controls/control_switches.h"
#include "flight/levels/gui_message.h"
#include "flight/levels/level.h"
#include "flight/levels/level_cache.h"
#include "flight/levels/manager.h"

namespace game {

static void SetActive(const Ref<Node>& node, bool on) { if (node) node->SetActive(on); }
static void ReachShadows(float metres) { if (auto sun = Sun::Current()) sun->shadowDistance = metres; }

// ---- Views -------------------------------------------------------------------------------------------------------------------------------------
void Level::SetView(int view) {
    InputManager::ActiveInputManager->ResetView(false);
    const bool inside = (view == 1 || view == 2) && CockpitCamera;
    ReachShadows(inside && view == 1 ? 3 : shadowDistance);
    if (touchCamera) touchCamera->SetEnabled(!inside);
    MainCamera->SetActive(!inside);
    SetActive(CockpitCamera, inside);
    SetActive(Shadow, !inside);
    currentMainCamera = inside ? CockpitCameraComponent : MainCameraComponent;
    if (inside) {
        if (view == 2) CockpitCamera->SetLocalRotation({1, 0, 0, 0});
        CockpitCameraComponent->fieldOfView = 60;
        if (view == 1 && cockpit) cockpit->SendBelow("CockpitActivation");
    } else if (view > 2 && view - 3 < int(additionalCameras.size())) {
        additionalCameras[size_t(view - 3)]->Init();
    } else {
        MainCameraComponent->nearClip = 1;
        MainCamera->SetParent(CameraGroup.Get());
        MainCamera->SetFirst();
        MainCamera->SetLocalPosition(Vec3(0));
        MainCamera->SetLocalRotation({1, 0, 0, 0});
    }
    setCameraRect(false);
    currentView = view;
}

void Level::NextCameraView() {
    if (Master::GameState != eGameState::PLAYING || Master::Replay || Master::Paused()) return;
    CameraView = CameraView >= 2 + int(additionalCameras.size()) ? 0 : CameraView + 1;
    if (!CockpitCamera && (CameraView == 1 || CameraView == 2)) CameraView = additionalCameras.empty() ? 0 : 3;
    const int view = CameraView;
    Master::SetCameraView(view == 1);
    CameraView = view;
    SetView(view);
    ActiveCockpit(true);
}
void Level::OnCameraViewChanged(int view) {
    CameraView = view;
    SetView(view);
    ActiveCockpit(true);
}
void Level::ActiveCockpit(bool enabled) {
    const bool show = enabled && Master::CameraView() == 1;
    SetActive(cockpit, show);
    SetActive(cockpitInstrument, show);
}
Ref<Camera> Level::getActiveCamera() const {
    return MainCameraComponent && MainCameraComponent->Running() ? MainCameraComponent : CockpitCameraComponent;
}

// ---- How they share the screen --------------------------------------------------------------------------------------------------------------------
void Level::setCameraRect(bool forPause) {
    if (!Alive()) return LogError("Level setCameraRect Error: called setCameraRect over a destroyed Level component!");
    if (!MainCameraComponent) return LogError("Level setCameraRect Error: MainCameraComponent is null!");
    const float panel = Master::IsTablet ? CameraTabletHeight : CameraPhoneHeight;
    Rect view{{0, 0}, {1, 1}};
    float side = 0.2f, bottom = 0;                                       // of the part in which a finger looks around
    bool close = false;
    if (forPause) cameraRectMode = CameraRectMode::Pause;
    else if (currentPanelIndex == MapPanel) cameraRectMode = CameraRectMode::Map, view = cameraMapLcdRect, side = 1;
    else if (currentPanelIndex > 0) cameraRectMode = CameraRectMode::Panel, view.min.y = panel, side = 0.15f, bottom = panel + 0.05f, close = true;
    else cameraRectMode = CameraRectMode::SimpleControl, bottom = 0.15f;

    if (auto input = InputManager::ActiveInputManager) input->BaseZoom = close ? 34 : 48, input->BaseZoomCockpit = close ? 50 : 60;
    const Vec2 screen(Screen::width, Screen::height), corner(side * screen.x, bottom * screen.y);
    const Rect touch{corner, corner + Vec2((1 - 2 * side) * screen.x, (1 - bottom - 0.15f) * screen.y)};
    if (touchCamera) touchCamera->rectBoundingBox = touch;
    if (cockpitTouch) cockpitTouch->rectBoundingBox = cockpitTouch->rectBoundingBox1 = touch;
    for (auto& camera : {MainCameraComponent, CockpitCameraComponent, InnerCockpitCameraComponent}) if (camera) camera->viewport = view;
}
void Level::resetCameraRect() {
    for (auto& camera : {MainCameraComponent, CockpitCameraComponent}) if (camera) camera->viewport = {{0, 0}, {1, 1}};
}
static void SetDepths(const Level& level, float main, float cockpit, float inner) {
    if (level.MainCameraComponent) level.MainCameraComponent->depth = main;
    if (level.CockpitCameraComponent) level.CockpitCameraComponent->depth = cockpit;
    if (level.InnerCockpitCameraComponent) level.InnerCockpitCameraComponent->depth = inner;
}
void Level::SetCamerasOverWidget() { SetDepths(*this, 90, 100, 100); }
void Level::SetCamerasUnderWidget() { SetDepths(*this, -1, 0, 18); }

// ---- Panels ------------------------------------------------------------------------------------------------------------------------------------------
void Level::InstantiateControls() {
    for (int i = 0; i < Panels; ++i) ControlPanels[size_t(i)] = InstantiateControlPanel(i, i == 0);
    if (auto info = InstantiateTutorial("Tutorial_GenericInfo")) genericInfoEvidence = info->Get<SingleControlManager>();
    currentPanelIndex = 0;
    auto chooser = [&](const char* name) {
        auto there = Manager::instance->AirplaneControls->Find(name);
        auto selector = there ? there->Get<SingleControlManager_Selector>() : Ref<SingleControlManager_Selector>();
        if (selector) SingleControls[name] = selector;
        return selector;
    };
    SwitchR = chooser("SwitchR");
    SwitchL = chooser("SwitchL");
}

static Ref<Node> FromCache(const std::string& name, const std::string& path) {
    if (!Level::levelCache) return FindTemplate(path) ? &Instantiate(path, Manager::instance->AirplaneControls.Get()) : nullptr;
    if (auto ready = Level::levelCache->GetPreInstalledControls(name)) return ready;
    auto copy = Level::levelCache->GetCopy(name, path);
    if (copy) copy->SetParent(Manager::instance->AirplaneControls.Get());
    return copy;
}

Ref<Node> Level::InstantiateControlPanel(int index, bool active) {
    const std::string number = std::to_string(index), shared = "Controls_Panel" + number;
    std::string name = shared, path = "AircraftPanels/Shared/" + shared;
    if (ActiveAircraft->isControlPanelCustomized(index)) {
        if (levelCache) if (auto common = levelCache->GetPreInstalledControls(shared)) common->Destroy();
        name = "Controls_Panel" + AircraftModel->ID + "_" + number, path = "AircraftPanels/" + AircraftModel->ID + "/" + shared;
    }
    auto panel = FromCache(name, path);
    if (!panel) return {};
    panel->SetActive(true);
    for (auto& control : panel->GetAllBelow<SingleControlManager>())
        if (!SingleControls.emplace(number + "_" + control->node->name, control).second) LogError("Panel " + number + " has two controls named " + control->node->name);
    panel->SetActive(active);
    panel->name = shared;
    return panel;
}
Ref<Node> Level::InstantiateTutorial(const std::string& name) {
    auto overlay = FromCache(name, "Tutorials/" + name);
    if (!overlay) return {};
    if (auto control = overlay->Get<SingleControlManager>()) SingleControls[name] = control;
    overlay->SetActive(false);
    overlay->name = name;
    return overlay;
}
void Level::showGenericInfoEvidence(const std::string& evidence) {
    if (!genericInfoEvidence) return;
    genericInfoEvidence->node->SetActive(true);
    genericInfoEvidence->Evidence(evidence);
}

void Level::SetCurrentPanelIndex(int value) {
    if (value == currentPanelIndex || value < 0 || value >= Panels) return;
    auto& input = *InputManager::ActiveInputManager;
    if (input.Inversori() > 0) input.SetPotenza(0), input.SetInversori(0);
    input.SetAirbrake(0);
    input.setMoveFuel(0);
    input.setRudder(0);
    input.setDefuelLeft(false);
    input.setDefuelRight(false);
    for (int i = 0; i < int(ActiveAircraft->goEngineManager->engines.size()); ++i) input.setEngineManualStarter(i, false);

    SetActive(ControlPanels[size_t(currentPanelIndex)], false);
    SetActive(ControlPanels[size_t(value)], true);
    Manager::instance->OnControlPanelChanged(ControlPanels[size_t(value)]);
    if (auto box = Manager::instance->GUIMessage) box->SetSkipButtonEnabled(value != MapPanel);
    currentPanelIndex = value;
    OnPanelSelect(value);
    setCameraRect(false);
    if (!SwitchL || !SwitchR) return;
    SwitchR->SetSelectedIndex(value < MapPanel ? value : NoPanel);
    SwitchL->SetSelectedIndex(value < MapPanel ? NoPanel : value - MapPanel);
}

}  // namespace game
