#pragma once
#include "aircraft/pilot_input.h"
#include "flight/controls/gui_update_every.h"
#include "ui/widgets/ui_base_toggle.h"

namespace engine {
class Box;
class Icon;
}

namespace game {

// What the gear's handle does, whoever moves it: only in flight, not too fast once the pilot has learned to watch that, and not with a
// broken wheel. False: refused.
bool MoveGear();
float GearSpeedLimit();                                                  // m/s, that he has to keep below; 0: nobody minds

// The gear's handle: a switch that is on while the gear is down or on its way there. Refused, it goes back.
class GUI_Gear_Widget : public UpdateEveryBase {
protected:
    void OnCreate() override;
    void OnEnable() override;
    void UpdateEvery() override;
    virtual bool Checked() const;
    virtual void SetChecked(bool down);
private:
    void OnSwitch();
    Ref<AudioSource> m_gearAudioFail;
    Ref<engine::Icon> m_arrow;                                           // where the handle goes next
    FIELDS(m_arrow)
    METHODS(OnSwitch)
};
// The same on the control that has the brakes, too. Who has not learned to use them has a plate half as wide.
class GUI_Gear_WithBrake_Widget : public GUI_Gear_Widget {
    void UpdateEvery() override;
    bool Checked() const override;
    void SetChecked(bool down) override;
};

// The handle itself: a tap moves it, and so does a push towards its other end.
class GUI_GearHandle : public UIBaseToggle, public IDrag {
public:
    void OnPointerDown(PointerEvent& e) override;
    void OnPointerClick(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
private:
    bool m_pushed = false;                                               // by the finger that is still there
};

// A window for one leg.
class GUI_GearLight : public UpdateEveryBase {
public:
    INNER_ENUM(State, UNKNOW, UP, MOVING, DOWN, UNLOCK)                  // the last: it is stuck
    GearInvolved gearInvolved = GearInvolved::Front;
protected:
    void OnCreate() override;
    void UpdateEvery() override;
private:
    void Show();
    Ref<engine::Box> m_widget;
    float m_blinkCicleTime = 0.5f;                                       // seconds
    std::string m_GearUpLook = "window", m_GearDownLook = "window.green", m_GearMovingLook = "window.lit", m_AllarmLook = "window.red";
    bool m_checkOnlyAllarm = false;                                      // shows nothing but the stuck leg
    State m_currentState = State::UNKNOW;
    bool m_currentBlinkState = false;
    FIELDS(m_blinkCicleTime, m_GearUpLook, m_GearDownLook, m_GearMovingLook, m_AllarmLook, m_checkOnlyAllarm, gearInvolved)
};

// Blinks while the gear goes up, or down.
class GUI_Gear_MovingLight : public UpdateEveryBase {
protected:
    void UpdateEvery() override;
private:
    bool m_isForUp = false;
    float m_blinkCicleTime = 0.5f;
    FIELDS(m_isForUp, m_blinkCicleTime)
};

// Shakes a stuck leg free.
class GUI_GearRepair : public UpdateEveryBase {
protected:
    void OnStart() override;
    void UpdateEvery() override;                                         // there only while its leg is stuck
private:
    void OnSwitch(bool pressed);
    GearInvolved m_gearInvolved = GearInvolved::Front;
    Ref<Node> m_shown;
    FIELDS(m_gearInvolved, m_shown)
    METHODS(OnSwitch)
};

// "Move it below 220 kn".
class GUI_Gear_VLO : public Component {
    void OnStart() override;
};

}  // namespace game
