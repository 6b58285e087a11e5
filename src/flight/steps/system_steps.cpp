#include "flight/steps/system_steps.h"

#include "aircraft/systems/damages_manager.h"
#include "flight/base_level.h"
#include "flight/controls/gui_alarm_manager.h"
#include "flight/controls/input_manager.h"
#include "flight/controls/level_panels.h"
#include "flight/controls/single_control_manager.h"
#include "flight/overlay/manager.h"

namespace game {

using Tank = FuelManager::TankPosition;
static constexpr int kLeftChooser = 3;                 // its first panel
static bool Alarm(const std::string& key) { return GUI_Alarm_Manager::instance && GUI_Alarm_Manager::instance->isInAlarm(key); }

LevelStep_QrChangePanel::LevelStep_QrChangePanel(Message message, int panel, bool lockPanelAfterChange)
    : LevelStep(std::move(message), panel < kLeftChooser ? "SwitchR" : "SwitchL", "Tut" + std::to_string(panel % kLeftChooser)),
      m_panelTarget(panel), m_lockPanelAfterChange(lockPanelAfterChange) {
    const std::string number = std::to_string(panel);
    solicitMessagesPool = TextMessagePool::Of(20, {"msg_panel_sol_a" + number, "msg_panel_sol_b" + number});
}
void LevelStep_QrChangePanel::Init() {
    LevelStep::Init();
    const bool left = m_panelTarget >= kLeftChooser;
    if (auto manager = Manager::instance; manager && manager->AirplaneControls)
        manager->showPanelSelector(left || manager->isLeftPanelActive(), !left || manager->isRightPanelActive());
}
bool LevelStep_QrChangePanel::isAccomplished() {
    if (Flight().panels.CurrentPanelIndex() != m_panelTarget) return false;
    if (m_lockPanelAfterChange) Manager::instance->showPanelSelector(false, false);
    return true;
}

bool LevelStep_QrThrottleUp::isAccomplished() { return Hands().Potenza() >= m_potenzaTarget; }
bool LevelStep_QrThrottleDown::isAccomplished() { return Hands().Potenza() <= m_potenzaTarget; }
bool LevelStep_ApuOn::isAccomplished() { return Hands().isApuOn(); }
bool LevelStep_AntiIce_Ok::isAccomplished() { return Plane().AntiIceOn; }
bool LevelStep_ASM_Ok::isAccomplished() { return Plane().AsmOn && !Plane().damageManager.asm_.isCurrentyDamaged; }

// ---- Fuel -------------------------------------------------------------------------------------------------------------------------------
bool LevelStep_ASY::isAccomplished() { return !Plane().fuelManager->isAsyState(); }

LevelStep_Defuel::LevelStep_Defuel(Message message, Tank tank, float level) :
    LevelStep(std::move(message), "4_FuelPanel", tank == Tank::Left ? "click_defuelLeft" : "click_defuelRight"),
    m_tankPosition(tank),
    m_targetLevel(level) {}
// It doesn't point at a valve that is open already: he would shut it.
bool LevelStep_Defuel::isAccomplished() {
    const bool open = m_tankPosition == Tank::Left ? Hands().isDefuelingLeft() : Hands().isDefuelingRight();
    if (auto control = getTutorialControl()) {
        const bool points = control->showState == SingleControlManager::ShowState::Evidence;
        if (open && points) control->StopEvidence(), m_tutorialStopped = true;
        else if (!open && std::exchange(m_tutorialStopped, false)) control->Evidence(tutorialVerb);
    }
    return Plane().fuelManager->getTankRatio(m_tankPosition) < m_targetLevel + tollerance;
}

float LevelStep_MoveFuel::Level() const { return Plane().fuelManager->getTankRatio(m_tankPosition); }
void LevelStep_MoveFuel::Init() {
    LevelStep::Init();
    m_increaseToReach = Level() < m_targetLevel;
}
bool LevelStep_MoveFuel::isAccomplished() { return m_increaseToReach ? Level() >= m_targetLevel : Level() <= m_targetLevel; }

void LevelStep_RemoveFuel::Init() {
    LevelStep::Init();
    (m_tank == Tank::Left ? Plane().fuelManager->leftQuantity : Plane().fuelManager->rightQuantity) = 0;
}

// ---- What goes wrong --------------------------------------------------------------------------------------------------------------------
void LevelStep_ReverseAilerons::Init() {
    LevelStep::Init();
    Plane().ReverseHorizontalInput(m_allowedAirplaneStates);
}
bool LevelStep_WaitFail::isAccomplished() {
    if (Plane().Stands()) return true;
    return m_alarm.empty() ? GUI_Alarm_Manager::instance && GUI_Alarm_Manager::instance->isAlarmOn : Alarm(m_alarm);
}
bool LevelStep_WaitAirbrakeFail::isAccomplished() { return Alarm(GUI_Alarm_Manager::ALR_AIRBRAKE); }
bool LevelStep_WaitForStall::isAccomplished() { return Alarm(GUI_Alarm_Manager::ALR_STALL); }
std::shared_ptr<LevelStep_Stall> LevelStep_Stall::getWithDefaultMessages() {
    return std::make_shared<LevelStep_Stall>(
        TextMessageEntity::CreateLocalized("msg_mss_stall", {.character = TextMessageEntity::Teacher()}), "", "",
        TextMessagePool::Of(5, {"msg_mss_stall_sol1", "msg_mss_stall_sol2"}));
}
bool LevelStep_Stall::isAccomplished() { return GUI_Alarm_Manager::instance && !Alarm(GUI_Alarm_Manager::ALR_STALL); }

}  // namespace game
