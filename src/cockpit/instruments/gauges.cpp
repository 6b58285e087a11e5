#include "cockpit/instruments/gauges.h"

#include "app/texts/localization.h"
#include "cockpit/flown.h"
#include "engine/ui_kit.h"
#include "flight/levels/level_live_base.h"
#include "flight/overlay/single_control_manager_hider.h"

namespace game {

COMPONENT(GUI_Engine_Display)
COMPONENT(GUI_Engine_Oil_Display, GUI_Engine_Display)
COMPONENT(GUI_Engine_PSI_Display, GUI_Engine_Display)
COMPONENT(GUI_Engine_Temp_Display, GUI_Engine_Display)
COMPONENT(GUI_Engine_Start_Tutorial, GUI_Engine_Display)
COMPONENT(GUI_Needle)
COMPONENT(GUI_Engine_Display_Analog, GUI_Needle)
COMPONENT(GUI_Engine_Oil_Display_Analog, GUI_Engine_Display_Analog)
COMPONENT(GUI_Engine_PSI_Display_Analog, GUI_Engine_Display_Analog)
COMPONENT(GUI_Engine_Temp_Display_Analog, GUI_Engine_Display_Analog)
COMPONENT(GUI_Engine_Label, GUI_Readout)
COMPONENT(GUI_Engine_Oil_Label, GUI_Engine_Label)
COMPONENT(GUI_Engine_PSI_Label, GUI_Engine_Label)
COMPONENT(GUI_Engine_Temp_Label, GUI_Engine_Label)
COMPONENT(GUI_Fuel_Display)
COMPONENT(GUI_Fuel_Display_PSI, GUI_Fuel_Display)
COMPONENT(GUI_Fuel_Display_Qty, GUI_Fuel_Display)
COMPONENT(GUI_Fuel_Display_Analog, GUI_Needle)
COMPONENT(GUI_Fuel_Display_PSI_Analog, GUI_Fuel_Display_Analog)
COMPONENT(GUI_Fuel_Display_Qty_Analog, GUI_Fuel_Display_Analog)
COMPONENT(GUI_Fuel_Label, GUI_Readout)
COMPONENT(GUI_Fuel_Label_PSI, GUI_Fuel_Label)
COMPONENT(GUI_Fuel_Label_Qty, GUI_Fuel_Label)
COMPONENT(GUI_Refuel_Label, GUI_UpdateEvery_Label)

using DisplayState = Engine::EngineDisplayState;

static constexpr float kSteps = 250;                   // of a gauge: finer ones nobody sees
static float Step(float value) { return Round(Clamp01(value) * kSteps) / kSteps; }

static Engine* EngineAt(int index) {
    const auto plane = FlownAircraft();
    return plane && index < int(plane->goEngineManager->engines.size()) ? &(*plane->goEngineManager)[index] : nullptr;
}
static bool Shows(DisplayState state) { return state == DisplayState::Starting || state == DisplayState::Started; }

// ---- Rings ------------------------------------------------------------------------------------------------------------------------------
void GUI_Engine_Display::OnCreate() { sprite = node->Get<Drawing>(); }
void GUI_Engine_Display::OnEnable() {
    currentAmount = -1;
    OnUpdate();
}
void GUI_Engine_Display::OnUpdate() {
    auto* engine = EngineAt(engineIndex);
    if (!sprite || (!engine && !ByItsColorAlone())) return;
    const float value = Step(getTargetValue());
    const DisplayState state = engine ? engine->engineDisplayState() : DisplayState::Off;
    if (value == currentAmount && state == currentDisplayState) return;
    currentAmount = value;
    currentDisplayState = state;
    setGraphics();
}
void GUI_Engine_Display::setGraphics() {
    const float radius = sprite->Rectangle()->Size().x / 2 - width / 2, end = baseRotation + totalRotation,
                red = baseRotation + totalRotation * limit;
    sprite->Clear();
    sprite->Arc(Vec2(0), radius, width, baseRotation, limit < 1 ? red : end, Color("#1B2B52"));
    if (limit < 1) sprite->Arc(Vec2(0), radius, width, red, end, Color("#8A3338"));
    if (!ByItsColorAlone() && !Shows(currentDisplayState)) return;
    const bool grey = !ByItsColorAlone() && currentDisplayState == DisplayState::Starting;
    if (currentAmount > 0)
        sprite->Arc(Vec2(0), radius, width, baseRotation, baseRotation + totalRotation * currentAmount,
            grey ? Color(0.5f, 0.5f, 0.5f) : gradient.Evaluate(currentAmount));
}
float GUI_Engine_Oil_Display::getTargetValue() { return EngineAt(engineIndex)->Efficency() * 0.5f; }
float GUI_Engine_PSI_Display::getTargetValue() { return EngineAt(engineIndex)->getCurrentN1(); }
float GUI_Engine_Temp_Display::getTargetValue() { return EngineAt(engineIndex)->getCurrentTempFactor(); }
void GUI_Engine_Start_Tutorial::OnEnable() {
    m_begun = Time::now;
    GUI_Engine_Display::OnEnable();
}
float GUI_Engine_Start_Tutorial::getTargetValue() {
    return m_highest * Clamp01((std::fmod(float(Time::now - m_begun), m_Length) - m_startTime) / m_Duration);
}

// ---- Needles ----------------------------------------------------------------------------------------------------------------------------
float GUI_Needle::Target() { return startAngle + (FlownAircraft() && Works() ? getTargetValue() : 0) * totalAngle; }
void GUI_Needle::OnEnable() {
    m_angle = Target();
    node->SetLocalEuler({0, 0, m_angle});
}
void GUI_Needle::OnUpdate() {
    const float way = WrapAngle(Target() - m_angle);
    if (std::abs(way) < 0.05f) return;
    m_angle += way * Clamp01(1.5f * Time::dt);
    node->SetLocalEuler({0, 0, m_angle});
}
bool GUI_Engine_Display_Analog::Works() { auto* engine = EngineAt(engineIndex); return engine && Shows(engine->engineDisplayState()); }
float GUI_Engine_Oil_Display_Analog::getTargetValue() { return EngineAt(engineIndex)->Efficency(); }
float GUI_Engine_PSI_Display_Analog::getTargetValue() {
    m_randomT += Time::dt;
    if (m_randomT > 0.25f) {                          // each frame it would only blur
        m_randomPSI = Random::Shared().Range(0.5f, 1.f);
        m_randomT = 0;
    }
    const float p = EngineAt(engineIndex)->getCurrentPSI();
    return p + (1 - p) / 35 * std::cos(float(Time::now) * m_randomPSI * 9);
}
float GUI_Engine_Temp_Display_Analog::getTargetValue() { return EngineAt(engineIndex)->getCurrentTempFactor(); }

// ---- Numbers ----------------------------------------------------------------------------------------------------------------------------
void GUI_Engine_Label::OnEnable() {
    currentAmount = -1;
    GUI_Readout::OnEnable();
    UpdateEvery();
}
void GUI_Engine_Label::UpdateEvery() {
    auto* engine = EngineAt(engineIndex);
    if (!engine || !label) return;
    const float value = getTargetValue01();
    const DisplayState state = engine->engineDisplayState();
    if (value == currentAmount && state == currentDisplayState) return;
    currentAmount = value;
    currentDisplayState = state;
    const bool wrong = state == DisplayState::EmptyFuel || state == DisplayState::Broken;
    label->SetText(wrong ? state == DisplayState::Broken ? "XXX" : "NF" : Shows(state) ? Format(pattern, Read()) : "---");
    label->SetColor(wrong ? Color("red") : Shows(state) && state != DisplayState::Starting ? gradient.Evaluate(value) : Color("#7C8CB0"));
}
std::string GUI_Engine_Label::Read() {
    const float number = currentAmount * float(scale);
    return scale < 50 ? Format("{0:0.00}", number) : std::to_string(int(number + 0.001f));           // 0.86 x 100 is a little less than 86
}
void GUI_Engine_Oil_Label::OnCreate() { GUI_Engine_Label::OnCreate(), scale = 32; }
std::string GUI_Engine_Oil_Label::Read() { return Format(Master::SysCulture, "{0:0.0}", currentAmount * float(scale)); }
float GUI_Engine_Oil_Label::getTargetValue01() { return EngineAt(engineIndex)->Efficency() * 0.5f; }
float GUI_Engine_PSI_Label::getTargetValue01() { return Round(EngineAt(engineIndex)->getCurrentN1() * 100) / 100; }
void GUI_Engine_Temp_Label::OnCreate() { GUI_Engine_Label::OnCreate(), scale = int(Engine::getTempScale()); }
float GUI_Engine_Temp_Label::getTargetValue01() { return EngineAt(engineIndex)->getCurrentTempFactor(); }

// ---- Tanks ------------------------------------------------------------------------------------------------------------------------------
using Tank = FuelManager::TankPosition;
static float Pressure(Tank tank) { auto& fuel = *FlownAircraft()->fuelManager; return tank == Tank::Left ? fuel.leftPSI : fuel.rightPSI; }
static float Quantity(Tank tank) { return FlownAircraft()->fuelManager->getTankRatio(tank); }

void GUI_Fuel_Display::OnCreate() { m_sprite = node->Get<Box>(); }
void GUI_Fuel_Display::OnUpdate() {
    if (!FlownAircraft() || !m_sprite) return;
    if (const float value = Step(getTargetValue()); std::exchange(m_currentAmount, value) != value) setGraphics();
}
void GUI_Fuel_Display::setGraphics() {
    node->Rectangle()->SetAnchors({0, 0}, {1, m_currentAmount});
    m_sprite->SetLook(m_currentAmount < m_low ? m_lowLook : m_look);
}
float GUI_Fuel_Display_PSI::getTargetValue() { return Pressure(tankTarget); }
float GUI_Fuel_Display_Qty::getTargetValue() { return Quantity(tankTarget); }
float GUI_Fuel_Display_PSI_Analog::getTargetValue() { return Pressure(tankTarget) / 0.57375f; }
float GUI_Fuel_Display_Qty_Analog::getTargetValue() { return Quantity(tankTarget); }

std::string GUI_Fuel_Label::Read() {
    const float value = getTargetValue01();
    if (!m_gradient.colorKeys.empty()) label->SetColor(m_gradient.Evaluate(value));
    return m_showDecimal ? "." + std::to_string(int(value * 999) % 10) : std::to_string(int(value * 99.9f));
}
float GUI_Fuel_Label_PSI::getTargetValue01() { return Pressure(targetTank); }
float GUI_Fuel_Label_Qty::getTargetValue01() { return Quantity(targetTank); }

// ---- Refuelling -------------------------------------------------------------------------------------------------------------------------
using Refuel = FuelManager::RefuelStateEnum;
std::string GUI_Refuel_Label::Status() const {
    const FuelManager& fuel = *FlownAircraft()->fuelManager;
    switch (fuel.RefuelState()) {
        case Refuel::InZoneButEngineOn: return Localization::Get("REFUEL_TURNOFF");
        case Refuel::InZoneStarting: return Format(Localization::Get("REFUEL_START"), fuel.RefuelTimeLeftToStart());
        case Refuel::InZoneRefueling: return Format(Localization::Get("REFUEL_DOING"), fuel.RefuelPercentage());
        default: return Localization::Get("REFUEL_COMPLETED");
    }
}
void GUI_Refuel_Label::UpdateEvery() {
    if (!FlownAircraft() || !label) return;
    const Refuel state = FlownAircraft()->fuelManager->RefuelState();
    if (!Master::Paused() && !Master::Replay && state != Refuel::NonInZone) {
        const std::string text = Status();
        if (state == Refuel::InZoneRefuelComplete && text != label->Text()) m_timeRefuelCompleted = Time::now + 2;
        label->SetText(text);
    }
    const bool debriefed = Master::GameState == eGameState::WIN || Master::GameState == eGameState::GAMEOVER;
    const auto* flight = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
    const bool ends = flight && flight->AircraftStatus() >= Level_LiveBase::Status::TAXI_END;            // at his gate he needs no fuel
    const bool hide = debriefed || ends || state == Refuel::NonInZone
        || (state == Refuel::InZoneRefuelComplete && Time::now > m_timeRefuelCompleted);
    if (m_hider && m_hider->isHide() != hide) m_hider->SetIsHide(hide);
}

}  // namespace game
