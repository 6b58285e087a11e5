#include "flight/controls/input_manager.h"

#include "aircraft/systems/engines_manager.h"
#include "app/master.h"
#include "flight/levels/level.h"

namespace game {

COMPONENT(InputManager)

Aircraft* InputManager::Plane() const { return Level::ActiveLevel ? Level::ActiveLevel->ActiveAircraft.Get() : nullptr; }

void InputManager::InitializeInputGUI(eGearState StartCarrello, float StartPotenza, Engine::EngineState engineState, float _flap) {
    auto plane = Plane();
    SetAirbrake(0);
    SetFlaps(_flap);
    plane->input.gear = StartCarrello;
    SetPotenza(StartPotenza);
    setApu(false);
    for (int i = 0; i < int(plane->goEngineManager->engines.size()); ++i) {
        plane->input.engineSwitch[i] = engineState == Engine::EngineState::Started;
        (*plane->goEngineManager)[i].initFromState(engineState);
    }
}
void InputManager::OnUpdate() {
    auto plane = Plane();
    if (!plane || !m_flapTo || Master::GameState != eGameState::PLAYING || Master::Paused()) return;
    const float left = *m_flapTo - Flaps();
    SetFlaps(std::abs(left) < 1 ? *m_flapTo : Flaps() + left * Clamp01(Time::dt));
    if (Flaps() == *m_flapTo) m_flapTo = {};
}

float InputManager::Potenza() const { return Plane() ? Plane()->Potenza() : 0; }
void InputManager::SetPotenza(float value) {
    auto plane = Plane();
    if (!plane) return;
    for (float& power : plane->input.requestPower) power = Clamp01(value);
    plane->SetPotenza(Clamp01(value));
}
float InputManager::Inversori() const { return Plane()->input.inversori; }
void InputManager::SetInversori(float value) {
    Plane()->input.inversori = Clamp01(value);
    Plane()->SetInversori(Plane()->damageManager.inversor.isCurrentyDamaged ? 0 : Clamp01(value));
}
float InputManager::Airbrake() const { return Plane()->input.airbrake; }
void InputManager::SetAirbrake(float value) {
    Plane()->input.airbrake = Plane()->GearBrake = Clamp01(value);
    if (!Plane()->damageManager.airBrake.isCurrentyDamaged) Plane()->AirBrake = Clamp01(value);
}
float InputManager::Flaps() const { return Plane()->input.flaps; }
void InputManager::SetFlaps(float value) {
    Plane()->input.flaps = value;
    if (!Plane()->damageManager.flaps.isCurrentyDamaged) Plane()->SetFlaps(value);
}
eGearState InputManager::statoLandingGear() const { return Plane()->LandingGearState; }
void InputManager::AnimLandingGearDown() {
    Plane()->SetLandingGearDown();
    if (Level::ActiveLevel->AutoFlapsLanding) SetFlapTo(40);
}
void InputManager::AnimLandingGearUp() {
    Plane()->SetLandingGearUp();
    if (Level::ActiveLevel->AutoFlapsTakeOff) SetFlapTo(0);
}
void InputManager::setRudder(float value) {
    Plane()->input.rudder = value;
    if (!Plane()->damageManager.rudder.isCurrentyDamaged) Plane()->RudderValue = value;
}
void InputManager::setMoveFuel(float value) { Plane()->FuelMoveValue = value; }
void InputManager::setDefuelLeft(bool value) { Plane()->DefuelLeft = value; }
void InputManager::setDefuelRight(bool value) { Plane()->DefuelRight = value; }
void InputManager::setApu(bool value) { Plane()->ApuOn = value; }
void InputManager::setEngineSwitch(int i, bool value) {
    Plane()->input.engineSwitch[i] = value;
    (*Plane()->goEngineManager)[i].SetEngineSwitch(value);
}
void InputManager::setEngineManualStarter(int i, bool value) { (*Plane()->goEngineManager)[i].SetStarterRunnig(value); }
void InputManager::setAutoPilot_SPD_On(bool on) { Plane()->AutoPilot.spdOn = on; }
void InputManager::setAutoPilot_HDG_On(bool on) { Plane()->AutoPilot.SetHdgOn(on); }
void InputManager::setAutoPilot_ALT_On(bool on) { Plane()->AutoPilot.SetAltOn(on); }
void InputManager::setAutoPilot_VS_On(bool on) { Plane()->AutoPilot.SetVsOn(on); }

}  // namespace game
