#include "flight/steps/gear_steps.h"

#include "aircraft/systems/damages_manager.h"
#include "flight/base_level.h"
#include "flight/controls/input_manager.h"
#include "flight/controls/level_panels.h"
#include "flight/controls/single_control_manager.h"
#include "flight/overlay/manager.h"

namespace game {

LevelStep_GearDown::LevelStep_GearDown(Message message, std::string control, std::string verb, bool solicitMessages)
    : LevelStep(std::move(message), std::move(control), std::move(verb)) {
    if (solicitMessages) solicitMessagesPool = TextMessagePool::Of(20, {"msg_geardown_sol_a", "msg_geardown_sol_b"});
}
bool LevelStep_GearDown::isAccomplished() {
    const eGearState gear = Plane().LandingGearState;
    if (gear == eGearState::TODOWN && !std::exchange(m_tutorialStopped, true)) {
        StopTutorial();
        TextMessageEntity::Hide();
        solicitMessagesPool = nullptr;
    }
    return gear == eGearState::DOWN;
}

LevelStep_GearUp::LevelStep_GearUp(Message message, std::string control, std::string verb, bool solicitMessages)
    : LevelStep(std::move(message), std::move(control), std::move(verb)) {
    if (solicitMessages) solicitMessagesPool = TextMessagePool::Of(20, {"msg_mss_01_gear_sol_a", "msg_mss_01_gear_sol_b"});
}
bool LevelStep_GearUp::isAccomplished() {
    const eGearState gear = Plane().LandingGearState;
    if (gear == eGearState::TOUP && !std::exchange(m_tutorialStopped, true)) {
        StopTutorial();
        TextMessageEntity::Hide();
    }
    return gear == eGearState::UP;
}

bool LevelStep_WaitGearDown::isAccomplished() { return Plane().LandingGearState == eGearState::DOWN; }
bool LevelStep_GearRepair::isAccomplished() {
    return !Plane().damageManager.gear.isCurrentyDamaged || (m_tryingIsEnought && Plane().LandingGearState == eGearState::UNLOCK);
}

bool LevelStep_FlapsDown::isAccomplished() {
    return Plane().Flaps > m_minimumFlapAperture || (m_onlyForTakeOff && Plane().Flies());
}
bool LevelStep_FlapsSlider::isAccomplished() { return std::abs(Hands().Flaps() - m_minimumFlapAperture) < 1; }
bool LevelStep_FlapsUp::isAccomplished() { return Plane().Flaps <= 0.001f; }

// ---- After the landing ------------------------------------------------------------------------------------------------------------------
void BrakeHints::Show(bool brake, bool reversers) {
    static constexpr struct { const char *brake, *verb, *thrust; } levers[LevelPanels::Panels] = {
        {"0_Gear_And_AirBrakeBR", "brake", "0_Throttle"}, {nullptr, nullptr, "1_Engine1"}, {"2_SimpleBrakeBR", "down", "2_Throttle"}, {},
        {"4_Gear_And_AirBrakeBR", "brake", "4_Throttle"}, {"5_Gear_And_AirBrakeBR", "brake", "5_Throttle"}};
    const auto& there = levers[size_t(FlownLevel()->panels.CurrentPanelIndex())];
    auto point = [](const char* name, const char* verb) {
        auto control = name && Manager::instance ? Manager::instance->getControl(name) : Ref<SingleControlManager>();
        if (control) control->Evidence(verb);
        return control;
    };
    Hide();
    if (brake) m_brakeControl = point(there.brake, there.verb);
    if (reversers) m_inversoriControl = point(there.thrust, "down");
}
void BrakeHints::Hide() {
    for (auto* control : {&m_brakeControl, &m_inversoriControl}) if (*control) std::exchange(*control, nullptr)->StopEvidence();
}

bool LevelStep_Inversor::isAccomplished() {
    const bool pullsInTheAir = Plane().Flies() && Hands().Potenza() < 0.01f;         // they are locked there: more he can't do
    return Hands().Inversori() >= m_inversoriTarget || pullsInTheAir || Plane().Stands();
}
bool LevelStep_InversoriTutorial::isAccomplished() { return Plane().Stands() && Plane().AtterratoIn == m_target; }
void LevelStep_UseInversor::Init() {
    m_inversorUsedTime = 0;
    m_hints.Show(false, true);
}
bool LevelStep_UseInversor::isAccomplished() {
    if (Hands().Inversori() > 0) m_inversorUsedTime += Time::dt;
    return m_inversorUsedTime > 0.5f && Plane().Velocita < m_targetSpeed;
}
bool LevelStep_UseGearBrake::isAccomplished() { return Plane().GearBrake > 0 && Plane().Stato == eAereoState::ATERRA; }

void LevelStep_FastBreak::Init() {
    LevelStep::Init();
    m_startBreak = 0;
}
bool LevelStep_FastBreak::isAccomplished() {
    const float height = Plane().node->Position().y;
    if (m_startBreak == 0) {
        if (Hands().Inversori() > 0 && Hands().Airbrake() > 0) {
            m_startAlt = height;
            m_startBreak = Time::now;
        }
        return false;
    }
    return Time::now - m_startBreak <= 13 && Plane().Velocita < 154.33319f && height - m_startAlt > 914.4f;
}

}  // namespace game
