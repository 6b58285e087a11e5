#include "cockpit/levers/gear.h"

#include "aircraft/systems/damages_manager.h"
#include "aircraft/systems/wheel.h"
#include "app/texts/localization.h"
#include "cockpit/flown.h"
#include "engine/ui_kit.h"
#include "flight/controls/control_sliders.h"
#include "flight/controls/control_switches.h"
#include "flight/levels/level.h"
#include "ui/widgets/graphic_transition_behaviour.h"
#include "world/flights/tutorial_configs.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(GUI_Gear_Widget, UpdateEveryBase)
COMPONENT(GUI_Gear_WithBrake_Widget, GUI_Gear_Widget)
COMPONENT(GUI_GearHandle, UIBaseToggle)
COMPONENT(GUI_GearLight, UpdateEveryBase)
COMPONENT(GUI_Gear_MovingLight, UpdateEveryBase)
COMPONENT(GUI_GearRepair, UpdateEveryBase)
COMPONENT(GUI_Gear_VLO)

static constexpr float kPlate = 284, kPlateWithoutBrakes = 142;          // units

// ---- The rules --------------------------------------------------------------------------------------------------------------------------
float GearSpeedLimit() {
    using T = TutorialConfigs;
    const auto level = Level::ActiveLevel;
    const bool learned = T::CheckActivityTutorial(RW_Main::Activity.get(), T::Tutorial::LANDING_ADVANCED) ||
        T::CheckTutorial(T::Tutorial::LANDING_ADVANCED);
    return learned && level && level->AircraftModel ? level->AircraftModel->VLO : 0;
}
static bool WheelBroken(const Aircraft& plane) {
    for (auto& wheel : {plane.wheelFrontScript, plane.wheelLeftScript, plane.wheelRightScript}) if (wheel && wheel->broken) return true;
    return false;
}
bool MoveGear() {
    const auto plane = FlownAircraft();
    if (!plane || !plane->Flies()) return false;
    const eGearState now = Hands()->statoLandingGear();
    if (now == eGearState::UP) {
        const float limit = GearSpeedLimit();
        if (limit > 0 && FlownState()->Speed() >= limit) return Level::ActiveLevel->panels.showGenericInfoEvidence("GearLimit"), false;
        if (WheelBroken(*plane)) return false;
        Hands()->AnimLandingGearDown();
        return true;
    }
    if (now != eGearState::DOWN || WheelBroken(*plane)) return false;
    Hands()->AnimLandingGearUp();
    return true;
}

// ---- The handle -------------------------------------------------------------------------------------------------------------------------
static bool WantsDown() {
    const eGearState state = Hands()->statoLandingGear();
    return state != eGearState::UP && state != eGearState::TOUP;
}
void GUI_Gear_Widget::OnCreate() { if (auto sound = node->FindBelow("GearFailAudio")) m_gearAudioFail = sound->Get<AudioSource>(); }
void GUI_Gear_Widget::OnEnable() {
    UpdateEveryBase::OnEnable();
    UpdateEvery();
}
void GUI_Gear_Widget::UpdateEvery() {
    if (!FlownAircraft()) return;
    const bool down = WantsDown();
    if (Checked() != down) SetChecked(down);
    if (m_arrow) m_arrow->SetName(down ? "chevron-double-up" : "chevron-double-down");
}
void GUI_Gear_Widget::OnSwitch() {
    if (!MoveGear() && m_gearAudioFail) m_gearAudioFail->Play();
    UpdateEvery();
}
bool GUI_Gear_Widget::Checked() const { auto control = node->Get<SingleControlManager_Switch>(); return control && control->Checked(); }
void GUI_Gear_Widget::SetChecked(bool down) { if (auto control = node->Get<SingleControlManager_Switch>()) control->SetChecked(down); }
void GUI_Gear_WithBrake_Widget::UpdateEvery() {
    GUI_Gear_Widget::UpdateEvery();
    const auto brakes = node->Find("Slider");
    if (!brakes) return;                               // beside the fuel the gear stands alone, and there is no room for more

    // A lesson shows them only when it comes to them.
    const Vec2 size = node->Rectangle()->SizeDelta();
    const float width = brakes->ActiveSelf() ? kPlate : kPlateWithoutBrakes;
    if (size.x != width) node->Rectangle()->SetSizeDelta({width, size.y});
}
bool GUI_Gear_WithBrake_Widget::Checked() const {
    auto control = node->Get<SingleControlManager_Slider_And_Switch>();
    return control && control->Checked();
}
void GUI_Gear_WithBrake_Widget::SetChecked(bool down) {
    if (auto control = node->Get<SingleControlManager_Slider_And_Switch>()) control->SetChecked(down);
}

void GUI_GearHandle::OnPointerDown(PointerEvent& e) {
    m_pushed = false;
    UIBaseToggle::OnPointerDown(e);
}
void GUI_GearHandle::OnPointerClick(PointerEvent& e) { if (!m_pushed) UIBaseToggle::OnPointerClick(e); }
void GUI_GearHandle::OnDrag(PointerEvent& e) {
    constexpr float far = 30;                          // units of a screen that is 1080 high
    const float up = e.position.y - e.press.y, towardsEnd = IsOn() ? up : -up;           // it is on while it is down
    if (m_pushed || towardsEnd < far * float(Screen::height) / 1080) return;
    UIBaseToggle::OnPointerClick(e);
    m_pushed = true;
}

// ---- Windows ----------------------------------------------------------------------------------------------------------------------------
void GUI_GearLight::OnCreate() { m_widget = node->Get<Box>(); }
void GUI_GearLight::UpdateEvery() {
    const auto plane = FlownAircraft();
    if (!plane || !m_widget) return;
    const bool stuck = plane->damageManager.gear.isCurrentyDamaged && plane->damageManager.gearInvolved == gearInvolved;
    const bool blink = std::fmod(Time::now, m_blinkCicleTime) > m_blinkCicleTime / 2;
    State state = State::DOWN;
    switch (plane->LandingGearState) {
        case eGearState::UP: state = State::UP; break;
        case eGearState::TODOWN: case eGearState::TOUP: state = State::MOVING; break;
        case eGearState::DOWN: if (stuck) state = State::UNLOCK; break;
        case eGearState::UNLOCK: if (stuck) state = State::MOVING; break;
    }
    const bool blinks = state == State::MOVING || state == State::UNLOCK, lit = blinks ? blink : m_currentBlinkState;
    if (state == m_currentState && lit == m_currentBlinkState) return;
    m_currentState = state;
    m_currentBlinkState = lit;
    Show();
}
void GUI_GearLight::Show() {
    const bool stuck = m_currentState == State::UNLOCK, lit = m_currentBlinkState;
    if (m_checkOnlyAllarm) return m_widget->SetLook(stuck && lit ? m_AllarmLook : m_GearUpLook);
    m_widget->SetLook(stuck                          ? m_AllarmLook
            : m_currentState == State::DOWN          ? m_GearDownLook
            : m_currentState == State::MOVING && lit ? m_GearMovingLook
                                                   : m_GearUpLook);
}

void GUI_Gear_MovingLight::UpdateEvery() {
    const auto plane = FlownAircraft();
    const auto graphic = node->Get<Graphic>();
    if (!plane || !graphic) return;
    const bool moves = plane->LandingGearState == (m_isForUp ? eGearState::TOUP : eGearState::TODOWN);
    graphic->SetAlpha(moves && std::fmod(Time::now, m_blinkCicleTime) > m_blinkCicleTime / 2);
}

// ---- Repairs ----------------------------------------------------------------------------------------------------------------------------
void GUI_GearRepair::OnStart() {
    const auto plane = FlownAircraft();
    if (m_gearInvolved == GearInvolved::Back && plane && !plane->hasFourLandingGear) node->SetActive(false);
}
void GUI_GearRepair::UpdateEvery() {
    const auto plane = FlownAircraft();
    if (!m_shown || !plane) return;
    // before, nothing is stuck yet
    const bool out = plane->LandingGearState == eGearState::DOWN || plane->LandingGearState == eGearState::UNLOCK;
    m_shown->SetActive(out && plane->damageManager.gear.isCurrentyDamaged && plane->damageManager.gearInvolved == m_gearInvolved);
}
void GUI_GearRepair::OnSwitch(bool pressed) {
    const auto plane = FlownAircraft();
    if (pressed && plane && plane->Flies()) plane->TryRepairGear(m_gearInvolved);
}

void GUI_Gear_VLO::OnStart() {
    const auto label = node->Get<Label>();
    if (label && GearSpeedLimit() > 0) label->SetText(Format(Localization::Get("gear_cannotmove"), Round(GearSpeedLimit() / Knot)));
}

}  // namespace game
