#include "cockpit/screen/panels.h"

#include "cockpit/flown.h"
#include "engine/ui_kit.h"
#include "flight/controls/control_switches.h"

namespace game {

COMPONENT(GUI_PanelManager)
COMPONENT(Dashboard)
COMPONENT(EventForward)

void GUI_PanelManager::OnSelectionChange() {
    auto level = Level::ActiveLevel;
    auto selector = node->Get<SingleControlManager_Selector>();
    if (!level || !selector || selector->SelectedIndex() == Level::NoPanel) return;
    const int wanted = panelGroup + selector->SelectedIndex(), now = level->CurrentPanelIndex() - panelGroup;
    if (level->canSelectControlPanel(wanted)) return level->SetCurrentPanelIndex(wanted);
    selector->SetSelectedIndex(now >= 0 && now <= 2 ? now : Level::NoPanel);
}

// ---- Dashboard ----------------------------------------------------------------------------------------------------------------------------------------
void Dashboard::OnEnable() {
    shown = -1;
    Screen::changed.Add(this, &Dashboard::Fit);
}
void Dashboard::OnDisable() { Screen::changed.Remove(this, &Dashboard::Fit); }
void Dashboard::OnUpdate() {
    if (!Level::ActiveLevel || !board || Level::ActiveLevel->CurrentPanelIndex() == shown) return;
    shown = Level::ActiveLevel->CurrentPanelIndex();
    board->SetActive(shown > 0);
    Fit();
}
void Dashboard::Fit() {
    auto level = Level::ActiveLevel;
    auto canvas = node->GetAbove<Canvas>();
    if (!level || !level->MainCameraComponent || !board || !canvas || shown < 0) return;
    Canvas::UpdateAll();
    Vec3 corners[4];
    board->Rectangle()->WorldCorners(corners);
    level->CameraPhoneHeight = level->CameraTabletHeight = Clamp01(corners[1].y / float(Screen::height));
    level->setCameraRect(false);
}

void EventForward::OnPointerClick(PointerEvent& e) {
    Tell(onClick, onClickForward, {});
    if (e.clicks == 2) Tell(onDoubleClick, onDoubleClickForward, {});
}

}  // namespace game
