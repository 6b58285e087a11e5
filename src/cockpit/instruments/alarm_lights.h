#pragma once
#include "engine/ui/graphic.h"
#include "ui/update_every_base.h"

namespace game {

// A light on the panel: it colours the graphic beside it while something is the matter.
class GUI_Alarm_Base : public UpdateEveryBase {
protected:
    virtual bool isInAlarm() { return false; }
    void OnCreate() override;
    void UpdateEvery() override;
private:
    Color m_offColor, m_onColor;
    bool m_pulse = false, m_lastState = false;
    float m_pulseFrequency = 0.4f;                                       // seconds from light to light
    Ref<Graphic> m_widget;
    FIELDS(m_offColor, m_onColor, m_pulse, m_pulseFrequency)
};

class GUI_Alarm_ASM : public GUI_Alarm_Base { bool isInAlarm() override; };
class GUI_Alarm_FlapMoving : public GUI_Alarm_Base { bool isInAlarm() override; };
class GUI_Alarm_Manager_Led : public GUI_Alarm_Base { bool isInAlarm() override; };          // an alarm that nobody has answered

class GUI_Alarm_Fuel : public GUI_Alarm_Base {
    INNER_ENUM(AlarmType, left, right, asy)                              // nearly empty; far from each other
    bool isInAlarm() override;
    AlarmType m_alarmType = AlarmType::left;
    FIELDS(m_alarmType)
};

}  // namespace game
