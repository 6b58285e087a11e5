#pragma once
#include "flight/controls/control_sliders.h"
#include "ui/update_every_base.h"

namespace engine {
class Label;
class Slider;
}

namespace game {

// The flaps' lever, from 0 degrees at the top to 40 at the bottom. It follows keys, scripts and the crew.
class GUI_FlapsSlider_Widget : public UpdateEveryBase {
protected:
    void OnCreate() override;
    void OnEnable() override;
    void UpdateEvery() override;
private:
    void OnSlideChange(float value);
    void Show(float degrees);
    float m_requestedFlapsAngle = -1;                                    // degrees
    Ref<engine::Slider> m_slider;
    Ref<engine::Label> m_number;
    FIELDS(m_number)
};

// Air brakes, which on the ground are the wheels' brakes: none at the top, all at the bottom.
class GUI_BrakeSlider_Widget : public BrakeLever {
protected:
    void OnCreate() override;
    void OnUpdate() override;
private:
    void OnSlideChange(float value);
    float m_requestedAirBrakeValue = 0, m_written = 0;                   // 0 to 1
    Ref<engine::Slider> m_slider;
};

// Levers that spring back to the middle: to the left, and to the right.
class GUI_Rudder : public Component {
protected:
    void OnCreate() override;
};
class GUI_FuelMove : public Component {
protected:
    void OnCreate() override;
    void OnUpdate() override;
private:
    float m_written = 0;                                                 // -1 to 1
    Ref<engine::Slider> m_slider;
};

}  // namespace game
