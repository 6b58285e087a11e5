#include "cockpit/instruments/alarm_lights.h"

#include "aircraft/systems/damages_manager.h"
#include "aircraft/systems/fuel_manager.h"
#include "cockpit/flown.h"
#include "flight/controls/gui_alarm_manager.h"

namespace game {

COMPONENT(GUI_Alarm_Base, UpdateEveryBase)
COMPONENT(GUI_Alarm_ASM, GUI_Alarm_Base)
COMPONENT(GUI_Alarm_FlapMoving, GUI_Alarm_Base)
COMPONENT(GUI_Alarm_Manager_Led, GUI_Alarm_Base)
COMPONENT(GUI_Alarm_Fuel, GUI_Alarm_Base)

void GUI_Alarm_Base::OnCreate() {
    m_widget = node->Get<Graphic>();
    if (m_widget) m_widget->SetColor(m_offColor);
}
void GUI_Alarm_Base::UpdateEvery() {
    const bool dark = m_pulse && std::fmod(Time::now, double(m_pulseFrequency)) < m_pulseFrequency / 2;
    const bool on = !dark && FlownAircraft() && isInAlarm();
    if (!m_widget || on == std::exchange(m_lastState, on)) return;
    m_widget->SetColor(on ? m_onColor : m_offColor);
}

bool GUI_Alarm_ASM::isInAlarm() { return FlownAircraft()->damageManager.asm_.isCurrentyDamaged; }
bool GUI_Alarm_FlapMoving::isInAlarm() { return FlownAircraft()->flapsIsMoving; }
bool GUI_Alarm_Manager_Led::isInAlarm() { return GUI_Alarm_Manager::instance && GUI_Alarm_Manager::instance->isAlarmOn; }
bool GUI_Alarm_Fuel::isInAlarm() {
    static constexpr float limit = 0.05f;
    const auto fuel = [](auto tank) { return FlownAircraft()->fuelManager->getTankRatio(tank); };
    const float left = fuel(FuelManager::TankPosition::Left), right = fuel(FuelManager::TankPosition::Right);
    return m_alarmType == AlarmType::asy ? std::abs(left - right) > limit : (m_alarmType == AlarmType::left ? left : right) < limit;
}

}  // namespace game
