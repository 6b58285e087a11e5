#pragma once
#include "engine/engine.h"

namespace engine { class Label; }

namespace game {

class SingleControlManager_SliderZoneAutoReturn;

// The thrust lever: moves the engines slowly after itself, the reversers at once. Beside a SingleControlManager_SliderZoneAutoReturn.
// While the autopilot holds the speed, and when somebody else sets the thrust, the lever follows.
class GUI_ThrottleSlider_Widget : public Component {
public:
    float Potenza = 0;                                                   // that it asks for, 0 to 1

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;
    virtual float Current() const;                                       // what is asked of the engines now
    virtual void Ask(float power);
    virtual void SetLever(float position);                               // of the one in the airplane's cockpit

private:
    void FollowState();
    void OnSlideChange();
    void Show();
    Ref<SingleControlManager_SliderZoneAutoReturn> m_slider;
    Ref<engine::Label> m_number;                                         // on its handle: per cent, below 0 for the reversers
    Ref<Node> m_travel;                                                  // the lit part of its way, above idle
    Ref<Node> m_marks;                                                   // beside its way
    bool m_exponentialAction = false, m_lockOnChange = false;
    float m_written = -1;                                                // what it asked for last
    int m_shown = -1000;                                                 // per cent
    FIELDS(m_number, m_travel, m_marks)
};

// The same for one engine.
class GUI_Throttle_Single_Widget : public GUI_ThrottleSlider_Widget {
public:
    int EngineIndex = 0;
protected:
    void OnCreate() override;
    float Current() const override;
    void Ask(float power) override;
    void SetLever(float position) override;
    FIELDS(EngineIndex)
};

}  // namespace game
