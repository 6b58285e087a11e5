#include "cockpit/levers/levers.h"

#include "cockpit/flown.h"
#include "engine/ui_kit.h"
#include "flight/levels/level.h"

namespace game {

COMPONENT(GUI_FlapsSlider_Widget, UpdateEveryBase)
COMPONENT(GUI_BrakeSlider_Widget, BrakeLever)
COMPONENT(GUI_Rudder)
COMPONENT(GUI_FuelMove)

// ---- Flaps ------------------------------------------------------------------------------------------------------------------------------
void GUI_FlapsSlider_Widget::OnCreate() {
    updateEvery = 0.2f;
    m_slider = node->GetBelow<Slider>();
    if (m_slider) m_slider->changed.Add(this, &GUI_FlapsSlider_Widget::OnSlideChange);
}
void GUI_FlapsSlider_Widget::OnEnable() {
    UpdateEveryBase::OnEnable();
    UpdateEvery();
}
void GUI_FlapsSlider_Widget::UpdateEvery() {
    if (!m_slider || !FlownAircraft() || m_slider->Current() == Selectable::State::Pressed) return;
    const float degrees = Hands()->Flaps();
    if (degrees != m_requestedFlapsAngle) Show(degrees);
}
// On the way between two places it stands between them.
void GUI_FlapsSlider_Widget::Show(float degrees) {
    static constexpr float places[][2] = {{0, 1}, {10, 0.75f}, {15, 0.5f}, {25, 0.25f}, {40, 0}};
    m_requestedFlapsAngle = degrees;
    size_t next = 1;
    while (next < 4 && degrees > places[next][0]) ++next;
    const auto &low = places[next - 1], &high = places[next];
    m_slider->SetValueSilently(Lerp(low[1], high[1], InverseLerp(low[0], high[0], degrees)));
    if (m_number) m_number->SetText(Format("{0:0}", degrees));
}
void GUI_FlapsSlider_Widget::OnSlideChange(float value) {
    const float out = 1 - value, before = m_requestedFlapsAngle;
    m_requestedFlapsAngle = out < 0.125f ? 0 : out < 0.375f ? 10 : out < 0.625f ? 15 : out < 0.785f ? 25 : 40;
    if (auto notch = node->Get<AudioSource>(); notch && m_requestedFlapsAngle != before) notch->Play();
    if (m_number) m_number->SetText(Format("{0:0}", m_requestedFlapsAngle));
    if (FlownAircraft()) Hands()->SetFlaps(m_requestedFlapsAngle);
}

// ---- Brakes -----------------------------------------------------------------------------------------------------------------------------
void GUI_BrakeSlider_Widget::OnCreate() {
    m_slider = node->GetBelow<Slider>();
    if (m_slider) m_slider->changed.Add(this, &GUI_BrakeSlider_Widget::OnSlideChange);
    if (Hands()) m_requestedAirBrakeValue = m_written = Hands()->Airbrake();
}
void GUI_BrakeSlider_Widget::OnSlideChange(float value) { m_requestedAirBrakeValue = 1 - Round(value * value * 1000) / 1000; }
void GUI_BrakeSlider_Widget::OnUpdate() {
    if (!m_slider || !FlownAircraft() || Level::ActiveLevel->AutoGearBreak) return;
    const float now = Hands()->Airbrake();
    if (std::abs(now - m_written) > 0.001f) {         // somebody else brakes
        m_requestedAirBrakeValue = m_written = now;
        m_slider->SetValueSilently(std::sqrt(1 - Clamp01(now)));
        node->Send("KeyCommand");
        return;
    }
    const float left = m_requestedAirBrakeValue - now;
    if (left == 0) return;
    Hands()->SetAirbrake(std::abs(left) < 0.01f ? m_requestedAirBrakeValue : now + left * Clamp01(Time::dt / 0.1f));
    m_written = Hands()->Airbrake();
}

// ---- To both sides ----------------------------------------------------------------------------------------------------------------------
void GUI_Rudder::OnCreate() {
    auto slider = node->GetBelow<Slider>();
    if (slider) slider->changed.Add(this, [](float value) { if (FlownAircraft()) Hands()->setRudder((value - 0.5f) * 2); });
}
void GUI_FuelMove::OnCreate() {
    m_slider = node->GetBelow<Slider>();
    if (m_slider) m_slider->changed.Add(this, [this](float value) { if (FlownAircraft()) Hands()->setMoveFuel(m_written = (value - 0.5f) * 2); });
}
// While somebody else pumps, the lever stands where he would hold it.
void GUI_FuelMove::OnUpdate() {
    const float now = FlownAircraft() ? Hands()->moveFuelValue() : m_written;
    if (!m_slider || now == m_written) return;
    if (now == 0) return void(m_written = 0);         // it springs back
    m_slider->SetValueSilently(0.5f + now / 2);
    node->Send("KeyCommand");
}

}  // namespace game
