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
    Color offColor, onColor;
    bool pulse = false, lastState = false;
    float pulseFrequency = 0.4f;                                         // seconds from light to light
    Ref<Graphic> widget;
    FIELDS(offColor, onColor, pulse, pulseFrequency)
};

class GUI_Alarm_ASM : public GUI_Alarm_Base { bool isInAlarm() override; };
class GUI_Alarm_FlapMoving : public GUI_Alarm_Base { bool isInAlarm() override; };
class GUI_Alarm_Manager_Led : public GUI_Alarm_Base { bool isInAlarm() override; };          // an alarm that nobody has answered

class GUI_Alarm_Fuel : public GUI_Alarm_Base {
    INNER_ENUM(AlarmType, left, right, asy)                              // nearly empty; far from each other
    bool isInAlarm() override;
    AlarmType alarmType = AlarmType::left;
    FIELDS(alarmType)
};

}  // namespace game
