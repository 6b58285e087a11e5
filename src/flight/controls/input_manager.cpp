#include "flight/controls/input_manager.h"

#include "aircraft/systems/damages_manager.h"
#include "aircraft/systems/engines_manager.h"
#include "app/master.h"
#include "flight/base_level.h"
#include "flight/cameras/camera_smooth.h"
#include "flight/cameras/camera_touch.h"
#include "flight/cameras/level_views.h"
#include "flight/controls/joypad_bridge.h"
#include "flight/controls/virtual_joystick.h"
#include "foundation/logger.h"

namespace game {

COMPONENT(InputManager)

Aircraft* InputManager::Plane() const { return FlownLevel() ? FlownLevel()->ActiveAircraft.Get() : nullptr; }
PilotInput& InputManager::Hands() const { return Plane() ? Plane()->input : m_noHands; }

// ---- Steering ---------------------------------------------------------------------------------------------------------------------------
bool InputManager::HasKeys() {
    return Master::InputKeyboard && RPlayerSettings::ActiveControlSetting != ControlSetting::VIRTUAL_JOYSTICK;
}
bool InputManager::HasArrows() {
    const Actions::Map* keys = Actions::MapOf(Actions::Device::Keyboard);
    auto does = [&](const char* arrow, const char* axis, bool negative) {
        return std::ranges::any_of(keys->elements, [&](auto& key) {
            return key.enabled && key.element == arrow && key.action == axis && key.negative == negative && key.modifiers.empty();
        });
    };
    return HasKeys() && keys && Actions::InHand() < 0 && does("UpArrow", "Vertical", false) && does("DownArrow", "Vertical", true) &&
        does("RightArrow", "Horizontal", false) && does("LeftArrow", "Horizontal", true);
}
Vec3 InputManager::Held() {
    const Vec3 tilt = Input::Tilt();
    return Screen::height > Screen::width ? Vec3(-tilt.y, tilt.x, tilt.z) : tilt;
}
static float PitchOf(Vec3 held) { return Degrees(std::atan2(held.y, -held.z)); }

// Keys, controllers, and the stick on the screen, which a mouse can hold. Who has chosen "stick" may well mean the one in his hand, and only
// he has a switch that inverts it.
static Vec2 Steered() {
    const bool isStick = RPlayerSettings::ActiveControlSetting == ControlSetting::VIRTUAL_JOYSTICK;
    const float upwards = isStick && RPlayerSettings::IsJoystickInverted ? -1.f : 1.f;
    const Vec2 others(JoypadBridge::GetAxis("Horizontal"), JoypadBridge::GetAxis("Vertical") * upwards);
    return glm::clamp(VirtualJoystick::Instance()->InputVector() + others, -1.f, 1.f);
}
void InputManager::CalculateControllerPosition() {
    if (RPlayerSettings::ActiveControlSetting == ControlSetting::VIRTUAL_JOYSTICK) {
        const Vec2 stick = Steered();
        realYaw = stick.x * -90;
        realPitch = stick.y * 90;
        OffsetPitch = OffsetYaw = 0;
    } else {
        const Vec3 held = Held();
        realPitch = PitchOf(held);
        realYaw = held.x * -90;
    }
    Pitch = (realPitch - OffsetPitch) * (0.8f + 0.4f * Master::Sensitivity);
    Yaw = (realYaw - OffsetYaw) * (1 + 0.4f * Master::Sensitivity);
    YawNoSens = std::clamp(realYaw, -89.f, 89.f);
    PilotInput& hands = Hands();
    hands.PitchYaw = {Pitch, 0, Yaw};
    hands.Pitch = Pitch;
    hands.YawNoSens = YawNoSens;
}

void InputManager::SetCalibration() {
    const Vec3 held = Held();
    OffsetPitch = PitchOf(held);
    OffsetYaw = std::clamp(held.x * -90, -7.f, 7.f);
    LogVerbose(this,
        Format("CALIBRATED acceleration: ({0:0.00}, {1:0.00}, {2:0.00}), offsetPitch: {3:0.0}, offsetYaw: {4:0.0}", held.x, held.y, held.z,
            OffsetPitch, OffsetYaw));
    SetCalibrationServer(OffsetPitch, OffsetYaw);
}
void InputManager::SetCalibrationServer(float pitch, float yaw) {
    Preferences::SetFloat("OffsetPitch", pitch);
    Preferences::SetFloat("OffsetYaw", yaw);
}

void InputManager::Steer() {
    if (!Master::InputKeyboard || RPlayerSettings::ActiveControlSetting == ControlSetting::VIRTUAL_JOYSTICK) return;
    const Vec2 stick = Steered();
    Hands().horizontal = stick.x;
    Hands().vertical = stick.y;
}

void InputManager::OnUpdate() {
    if (Master::GameState != eGameState::PLAYING || Master::Paused()) return;
    CalculateControllerPosition();
    Steer();
    MoveFlaps();
    UpdateSpeedZoom();
}

void InputManager::InitializeInputGUI(eGearState StartCarrello, float StartPotenza, Engine::EngineState engineState, float _flap) {
    SetAirbrake(0);
    SetFlaps(_flap);
    Hands().gear = StartCarrello;
    SetPotenza(StartPotenza);
    setApu(false);
    for (int i = 0; i < int(Plane()->goEngineManager->engines.size()); ++i) {
        Hands().engineSwitch[i] = engineState == Engine::EngineState::Started;
        (*Plane()->goEngineManager)[i].initFromState(engineState);
    }
}

// ---- Engines ----------------------------------------------------------------------------------------------------------------------------
float InputManager::Potenza() const {
    const int engines = Plane() ? int(Plane()->goEngineManager->engines.size()) : 0;
    float all = 0;
    for (int i = 0; i < engines; ++i) all += Hands().requestPower[i];
    return engines ? all / float(engines) : 0;
}
void InputManager::SetPotenza(float value) { if (Plane()) Plane()->SetPotenza(value); }
void InputManager::SetEngineRequestPower(int engineIndex, float value) {
    auto& power = Hands().requestPower;
    power[engineIndex] = value;
    if (Plane()) Plane()->setPotenza(power[0], power[1], power[2], power[3]);
}
void InputManager::setEngineSwitch(int engineIndex, bool value) {
    Hands().engineSwitch[engineIndex] = value;
    (*Plane()->goEngineManager)[engineIndex].SetEngineSwitch(value);
}
void InputManager::setAntiFire(int engineIndex, bool value) {
    m_engineFuel[engineIndex] = value;
    (*Plane()->goEngineManager)[engineIndex].SetAntiFire(value);
}
void InputManager::setEngineManualStarter(int engineIndex, bool value) {
    engineIndex = Chosen(engineIndex);
    m_engineManualStarter[engineIndex] = value;
    (*Plane()->goEngineManager)[engineIndex].SetStarterRunnig(value);
}

// ---- Levers -----------------------------------------------------------------------------------------------------------------------------
void InputManager::SetInversori(float value) {
    Hands().inversori = value;
    Plane()->SetInversori(Plane()->damageManager.inversor.isCurrentyDamaged ? 0 : value);
}
float InputManager::Reverse(float value) {
    SetInversori(Plane()->canUseInversor() ? value : 0);
    return Plane()->PotenzaInversori * Plane()->inversori;               // none where they have failed: it would push
}
void InputManager::SetAirbrake(float value) {
    Hands().airbrake = value;
    if (!Plane()->damageManager.airBrake.isCurrentyDamaged) Plane()->AirBrake = value;
    Plane()->GearBrake = value;
}
void InputManager::SetFlaps(float value) {
    Hands().flaps = value;
    if (!Plane()->damageManager.flaps.isCurrentyDamaged) Plane()->SetFlaps(value);
}
void InputManager::MoveFlaps() {
    if (!Plane()) return;

    // Flaps that are stuck take their lever back.
    constexpr float resists = 1.5f;                    // seconds
    const bool refuse = !m_flapTo && Plane()->damageManager.flaps.isCurrentyDamaged && Flaps() != Plane()->Flaps;
    m_flapsResist = refuse ? m_flapsResist + Time::dt : 0;
    if (m_flapsResist > resists) Hands().flaps = Plane()->Flaps;

    if (!m_flapTo) return;
    const float left = *m_flapTo - Flaps();
    if (std::abs(left) < 1) {
        SetFlaps(*m_flapTo);
        m_flapTo.reset();
    } else if (left > 0 || !FlownLevel()->AutoFlapsTakeOff || Plane()->Velocita > 1.5f * Plane()->StallSpeed) {
        SetFlaps(Flaps() + left * Clamp01(Time::dt));
    }
}
void InputManager::setRudder(float value) {
    Hands().rudder = value;
    if (Plane() && !Plane()->damageManager.rudder.isCurrentyDamaged) Plane()->RudderValue = value;
}
float InputManager::moveFuelValue() const { return Plane() ? Plane()->FuelMoveValue : 0; }
void InputManager::setMoveFuel(float value) { if (Plane()) Plane()->FuelMoveValue = value; }
void InputManager::AnimLandingGearDown() {
    if (!Plane()) return;
    Hands().gear = eGearState::DOWN;
    Plane()->SetLandingGearDown();
    if (FlownLevel()->AutoFlapsLanding) SetFlapTo(40);
}
void InputManager::AnimLandingGearUp() {
    if (!Plane()) return;
    Hands().gear = eGearState::UP;
    Plane()->SetLandingGearUp();
    if (FlownLevel()->AutoFlapsTakeOff) SetFlapTo(0);
}
void InputManager::AnimWingsDown() { if (Plane()) Plane()->AnimWingsDown(); }
void InputManager::AnimWingsUp() { if (Plane()) Plane()->AnimWingsUp(); }
void InputManager::SetVertical(bool Vertical, bool Force) {
    const eAereoState now = statoAereo();
    const bool may = now == eAereoState::INVOLO || (now >= eAereoState::ATERRA && now <= eAereoState::ATTERRATOGATE);
    if (Plane() && (Force || (may && (Plane()->Velocita < 120 || Plane()->Vertical)))) Plane()->SetVertical(Vertical);
}

// ---- Systems ----------------------------------------------------------------------------------------------------------------------------
bool InputManager::isDefuelingLeft() const { return Plane() && Plane()->DefuelLeft; }
bool InputManager::isDefuelingRight() const { return Plane() && Plane()->DefuelRight; }
void InputManager::setDefuelLeft(bool value) { Plane()->DefuelLeft = value; }
void InputManager::setDefuelRight(bool value) { Plane()->DefuelRight = value; }
bool InputManager::isApuOn() const { return Plane() && Plane()->ApuOn; }
void InputManager::setApu(bool value) { Plane()->ApuOn = value; }
bool InputManager::isAsmOn() const { return !Plane() || Plane()->AsmOn; }
void InputManager::setAsm(bool value) { Plane()->AsmOn = value; }
bool InputManager::isAntiIceOn() const { return Plane() && Plane()->AntiIceOn; }
void InputManager::setAntiIce(bool value) { Plane()->AntiIceOn = value; }
bool InputManager::isAircraftOptionAOn() const { return Plane() && Plane()->OptionA; }
bool InputManager::isAircraftOptionBOn() const { return Plane() && Plane()->OptionB; }
void InputManager::setAircraftOptionA(bool value) { Plane()->OptionA = value && Plane()->CanOpenDoors(); }
void InputManager::setAircraftOptionB(bool value) { Plane()->OptionB = value && Plane()->CanOpenDoors(); }

// ---- The autopilot ----------------------------------------------------------------------------------------------------------------------
bool InputManager::isAutoPilot_SPD_On() const { return Plane() && Plane()->AutoPilot.spdOn; }
bool InputManager::isAutoPilot_HDG_On() const { return Plane() && Plane()->AutoPilot.hdgOn(); }
bool InputManager::isAutoPilot_ALT_On() const { return Plane() && Plane()->AutoPilot.altOn(); }
bool InputManager::isAutoPilot_VS_On() const { return Plane() && Plane()->AutoPilot.vsOn(); }
void InputManager::setAutoPilot_SPD_On(bool on) { Plane()->AutoPilot.spdOn = on; }
void InputManager::setAutoPilot_HDG_On(bool on) { Plane()->AutoPilot.SetHdgOn(on); }
void InputManager::setAutoPilot_ALT_On(bool on) { Plane()->AutoPilot.SetAltOn(on); }
void InputManager::setAutoPilot_VS_On(bool on) { Plane()->AutoPilot.SetVsOn(on); }
float InputManager::autoPilot_SPD_Value() const { return Plane()->AutoPilot.spdTarget; }
float InputManager::autoPilot_HDG_Value() const { return Plane()->AutoPilot.hdgTarget; }
float InputManager::autoPilot_ALT_Value() const { return Plane()->AutoPilot.altTarget; }
void InputManager::setAutoPilot_SPD_Value(float value) { Plane()->AutoPilot.spdTarget = value; }
void InputManager::setAutoPilot_HDG_Value(float value) { Plane()->AutoPilot.hdgTarget = value; }
void InputManager::setAutoPilot_ALT_Value(float value) { Plane()->AutoPilot.altTarget = value; }
void InputManager::setAutoPilot_VS_Value(float value) { Plane()->AutoPilot.vsTarget = value; }

eAereoState InputManager::statoAereo() const { return Plane() ? Plane()->Stato : eAereoState::INVOLO; }
eGearState InputManager::statoLandingGear() const { return Plane() ? Plane()->LandingGearState : m_noHands.gear; }
eGearState InputManager::statoWings() const { return Plane() ? Plane()->WingsState : eGearState::UP; }

// ---- Looking around ---------------------------------------------------------------------------------------------------------------------
void InputManager::SetPanAngle(Vec2 angle) {
    m_panAngle = angle;
    auto level = FlownLevel();
    if (!level) return;
    if (Master::Replay) level->PanReplay(angle);
    else if (Master::CameraView() == 1) {
        if (level->views.cockpitTouch) level->views.cockpitTouch->SetPanAngle(angle);
    } else if (Master::CameraView() == 0 && level->views.CameraSmooth) level->views.CameraSmooth->SetPanAngle(angle);
}

void InputManager::SetZoom(float value) {
    zoom = value;
    auto level = FlownLevel();
    if (!level) return;
    if (Master::Replay) {
        auto camera = level->ZoomReplay(zoom) ? Ref<Camera>() : level->views.MainCameraComponent;
        if (camera && camera->Running()) camera->fieldOfView = BaseZoom + 30 * zoom;
        return;
    }
    if (level->views.CameraGroup)
        for (auto& camera : level->views.CameraGroup->GetAllBelow<Camera>(Node::ActiveOnly))
            camera->fieldOfView = std::max(3.f, BaseZoom + 30 * zoom - 8 * m_dynamicSpeedZoomFactor);
    for (auto& camera : {level->views.CockpitCameraComponent, level->views.InnerCockpitCameraComponent})
        if (camera) camera->fieldOfView = BaseZoomCockpit + 20 * zoom;
}
void InputManager::UpdateSpeedZoom() {
    if (!DynamicSpeedZoom || !Plane()) {
        m_dynamicSpeedZoomFactor -= m_dynamicSpeedZoomFactor * Clamp01(Time::dt * 0.5f);
        return;
    }
    const float fast = 1.6f * Plane()->VRef, slow = 1.1f * Plane()->VRef;
    m_dynamicSpeedZoomFactor = InverseLerp(fast, slow, Plane()->Velocita);
}

void InputManager::ResetView(bool) {
    auto level = FlownLevel();
    if (!level) return;
    if (level->views.CameraSmooth) level->views.CameraSmooth->Reset();
    if (level->views.touchCamera) level->views.touchCamera->Reset();
    if (level->views.cockpitTouch) level->views.cockpitTouch->Reset();
}
void InputManager::SetViewBase() {
    auto level = FlownLevel();
    if (!level) return;
    level->views.CameraView = 0;
    Master::SetCameraView(0);
    level->views.SetView(0);
    level->views.ActiveCockpit(true);
}
void InputManager::SetViewChanged() {
    if (FlownLevel() && Master::GameState == eGameState::PLAYING && !Master::Replay && !Master::Paused())
        FlownLevel()->views.NextCameraView();
}

void InputManager::DisableCameraTouchInteractions() {
    auto level = FlownLevel();
    if (!level) return;
    if (level->views.touchCamera) m_prevTouchState = std::exchange(level->views.touchCamera->InteractionEnabled, false);
    if (level->views.cockpitTouch) m_prevCockpitTouchState = std::exchange(level->views.cockpitTouch->InteractionEnabled, false);
}
void InputManager::RestoreCameraTouchInteractions() {
    auto level = FlownLevel();
    if (!level) return;
    if (level->views.touchCamera) level->views.touchCamera->InteractionEnabled = m_prevTouchState;
    if (level->views.cockpitTouch) level->views.cockpitTouch->InteractionEnabled = m_prevCockpitTouchState;
}

}  // namespace game
