#include "cockpit/levers/thrust_levers.h"

#include "cockpit/flown.h"
#include "engine/ui_kit.h"
#include "flight/controls/control_sliders.h"

#include <ranges>

namespace game {

COMPONENT(GUI_ThrottleSlider_Widget)
COMPONENT(GUI_Throttle_Single_Widget, GUI_ThrottleSlider_Widget)

using Lever = GUI_ThrottleSlider_Widget;

// parts of the thrust; parts of the way a second
static constexpr float kSame = 0.001f, kNear = 0.01f, kFollows = 2, kAutopilotMoves = 0.5f;
static constexpr float kMark = 30;                     // units: a word's height

void Lever::OnCreate() {
    slider = node->Get<SingleControlManager_SliderZoneAutoReturn>();
    if (!slider || !slider->slider)
        return LogError(node->name + ": a thrust lever needs a SingleControlManager_SliderZoneAutoReturn before it, and a slider");
    if (auto plane = FlownAircraft()) ExponentialAction = plane->ExponentialThrottle;
    slider->slider->changed.Add(this, [this](float) { OnSlideChange(); });
}
void Lever::OnEnable() { if (slider && FlownAircraft()) FollowState(), Show(); }

float Lever::Current() const { return Hands()->Potenza(); }
void Lever::Ask(float power) { Hands()->SetPotenza(power); }
void Lever::SetLever(float position) { for (int i = 0; i < 4; ++i) Hands()->SetEngineThrootlePosition(i, position); }

void Lever::FollowState() {
    Potenza = written = Current();
    lockOnChange = true;
    const float forward = Hands()->Inversori() > 0 ? 0 : Potenza;        // keys reverse
    slider->SetPrimaryZoneValue(ExponentialAction ? std::sqrt(forward) : forward);
    lockOnChange = false;
    SetLever(slider->slider->Value());
}

void Lever::OnSlideChange() {
    auto plane = FlownAircraft();
    if (lockOnChange || !plane) return;
    SetLever(slider->slider->Value());
    if (const float reverse = slider->SecondaryZoneValue(); reverse > 0) { Potenza = Hands()->Reverse(reverse); return; }
    if (Hands()->Inversori() > 0) Hands()->SetInversori(0);
    const float forward = slider->PrimaryZoneValue();
    Potenza = Round((ExponentialAction ? forward * forward : forward) * 1000) / 1000;
}

void Lever::OnUpdate() {
    auto plane = FlownAircraft();
    if (!slider || !plane || Master::Paused()) return;
    const float current = Current();
    if (Hands()->isAutoPilot_SPD_On()) {
        const float shows = slider->PrimaryZoneValue(), power = ExponentialAction ? std::sqrt(Hands()->Potenza()) : Hands()->Potenza();
        slider->SetPrimaryZoneValue(shows + (power - shows) * Clamp01(kAutopilotMoves * Time::dt));
        written = current;
    } else if (std::abs(current - written) > kSame && !slider->isCurrentlyPressed) {
        FollowState();                                // a key, a controller or a script has moved it
    } else {
        // It has just touched down.
        if (plane->Stato == eAereoState::ATERRA && Hands()->Inversori() == 0 && slider->SecondaryZoneValue() > 0) OnSlideChange();
        const float left = Potenza - current;
        if (std::abs(left) > kSame) Ask(std::abs(left) < kNear ? Potenza : current + left * Clamp01(kFollows * Time::dt));
        written = Current();
    }
    Show();
}
void Lever::OnDisable() {
    if (slider && FlownAircraft() && Hands() && std::abs(Current() - Potenza) > kSame && std::abs(Current() - written) < kSame)
        Ask(Potenza);
}

void Lever::Show() {
    const int percent = int(Round((slider->SecondaryZoneValue() > 0 ? -slider->SecondaryZoneValue() : slider->PrimaryZoneValue()) * 100));
    if (std::exchange(shown, percent) == percent) return;
    if (number) number->SetText(percent < 0 ? Format("\u2212{0}%", -percent) : Format("{0}%", percent));
    if (travel) travel->SetActive(percent > 0);
    if (!marks) return;
    // Two that touch can't be read: the lower one stays.
    const float way = RectTransform::Of(*marks).Size().y;
    float last = -kMark;
    for (Node* mark : marks->Children() | std::views::reverse) {
        const float place = RectTransform::Of(*mark).AnchorMin().y;
        const bool room = place * way - last >= kMark;
        mark->SetActive(room);
        if (room) last = place * way;
    }
}

// ---- One engine -------------------------------------------------------------------------------------------------------------------------
using Single = GUI_Throttle_Single_Widget;

void Single::OnCreate() {
    auto plane = FlownAircraft();
    if (plane && EngineIndex >= int(plane->goEngineManager->engines.size())) return node->SetActive(false);
    Lever::OnCreate();
}
float Single::Current() const { return Hands()->getEngineRequestPower(EngineIndex); }
void Single::Ask(float power) { Hands()->SetEngineRequestPower(EngineIndex, power); }
void Single::SetLever(float position) { Hands()->SetEngineThrootlePosition(EngineIndex, position); }

}  // namespace game
