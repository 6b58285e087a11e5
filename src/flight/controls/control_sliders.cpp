#include "flight/controls/control_sliders.h"

#include "app/master.h"
#include "engine/ui_kit.h"
#include "flight/controls/input_manager.h"

namespace game {

COMPONENT(BrakeLever)
COMPONENT(SingleControlManager_Slider, SingleControlManager)
COMPONENT(SingleControlManager_SliderAutoReturn, SingleControlManager_Slider)
COMPONENT(SingleControlManager_SliderZoneAutoReturn, SingleControlManager_Slider)
COMPONENT(SingleControlManager_Slider_And_Switch, SingleControlManager_Slider)

static constexpr double kKeyHolds = 0.05, kClickPause = 0.25;            // seconds

static Vec3 PlaceOf(const Ref<Node>& node) { return node ? node->LocalPosition() : Vec3(0); }

// ---- Slider -----------------------------------------------------------------------------------------------------------------------------
void SingleControlManager_Slider::OnCreate() {
    slider = node->GetBelow<engine::Slider>();
    if (slider && slider->node != node) {             // its own node hears no finger then
        slider->pressed.Add(this, [this] { OnPress(true); });
        slider->released.Add(this, [this] { OnPress(false); });
    }
    upEvidenceWidget = node->FindBelow("up"), downEvidenceWidget = node->FindBelow("down");
    upOriginalPosition = PlaceOf(upEvidenceWidget), downOriginalPosition = PlaceOf(downEvidenceWidget);
    SingleControlManager::OnCreate();
}
float SingleControlManager_Slider::getWidgetSlidePosition() const { return slider->Value(); }

void SingleControlManager_Slider::SpringBack(float to, float velocity, float within) {
    if (isCurrentlyPressed || !slider || slider->Value() == to || Time::now - lastKeyCommand <= kKeyHolds) return;
    const float value = slider->Value() + (to - slider->Value()) * Clamp01(Time::unscaledDt * velocity);
    slider->SetValue(std::abs(to - value) < within ? to : value);
}

void SingleControlManager_Slider::showEvidenceVerb(const std::string& verb) {
    SetActive(upEvidenceWidget, verb == "up");
    SetActive(downEvidenceWidget, verb == "down");
}
void SingleControlManager_Slider::setEvidence(float p, const std::string&) {
    const Vec3 way = Vec3(0, evidenceArrowMoveAmount * p, 0);
    for (auto& [arrow, from, to] :
        {std::tuple(upEvidenceWidget, upOriginalPosition, way), std::tuple(downEvidenceWidget, downOriginalPosition, -way)}) {
        if (!arrow || !arrow->ActiveSelf()) continue;
        SetAlphaOf(arrow, p);
        arrow->SetLocalPosition(from + to);
    }
}
void SingleControlManager_Slider::hideEvidenceVerb(const std::string&) {
    SetActive(upEvidenceWidget, false);
    SetActive(downEvidenceWidget, false);
}

void SingleControlManager_SliderAutoReturn::OnEnable() {
    SingleControlManager_Slider::OnEnable();
    if (slider) slider->SetValue(ReleasePosition);
}
void SingleControlManager_SliderAutoReturn::OnUpdate() {
    if (Master::Paused()) return;
    ManageShowState();
    SpringBack(ReleasePosition, ReturnVelocity, 0.01f);
}

// ---- Thrust -----------------------------------------------------------------------------------------------------------------------------
using Thrust = SingleControlManager_SliderZoneAutoReturn;

float Thrust::PrimaryZoneValue() const { return Clamp01((slider->Value() - ReleasePosition) / (1 - ReleasePosition)); }
void Thrust::SetPrimaryZoneValue(float value) { slider->SetValue(Clamp01(ReleasePosition + (1 - ReleasePosition) * value)); }
float Thrust::SecondaryZoneValue() const { return 1 - std::min(slider->Value() / ReleasePosition, 1.f); }
void Thrust::CopyState(const Thrust& other) { slider->SetValue(other.slider->Value()); }

void Thrust::OnUpdate() {
    ManageShowState();
    if (!slider) return;
    const float value = slider->Value();
    if (isCurrentlyPressed && value < ReleasePosition) {
        if (value < LinkedPosition || haveLinked) {
            auto input = InputManager::ActiveInputManager;
            if (input && input->statoAereo() == eAereoState::ATERRA)
                for (auto& other : linkedSlider)
                    if (other) other->CopyState(*this), other->linked = true;
            haveLinked = true;
        }
    } else if (haveLinked) {
        for (auto& other : linkedSlider) if (other) other->linked = false;
        haveLinked = false;
    }
    if (value < ReleasePosition && !linked) SpringBack(ReleasePosition, ReturnVelocity, 0.005f);
}

// ---- Brakes and gear --------------------------------------------------------------------------------------------------------------------
using Brakes = SingleControlManager_Slider_And_Switch;

void Brakes::OnCreate() {
    brakeEvidenceWidget = node->FindBelow("brakeEvidence"), gearEvidenceWidget = node->FindBelow("gearEvidence");
    brakeEvidenceOriginalPosition = PlaceOf(brakeEvidenceWidget);
    if (handle) handle->changed.Add(this, &Brakes::Flipped);
    SetChecked(startChecked);
    SingleControlManager_Slider::OnCreate();
}
void Brakes::SetChecked(bool checked) {
    _checked = checked;
    if (handle) handle->SetOnSilently(checked);
}
void Brakes::OnSwitchClick() { Flipped(!_checked); }
void Brakes::Flipped(bool on) {
    const bool takes = lastClickTime < 0 || Time::now - lastClickTime > kClickPause;
    SetChecked(takes ? on : _checked);
    if (!takes) return;
    lastClickTime = Time::now;
    node->Send("OnSwitch");
}
void Brakes::OnUpdate() {
    if (Master::Paused()) return;
    ManageShowState();
    if (AutoReturn) SpringBack(ReleasePosition, ReturnVelocity, 0.01f);
}
void Brakes::showEvidenceVerb(const std::string& verb) {
    SetActive(gearEvidenceWidget, verb == "gear");
    SetActive(brakeEvidenceWidget, verb == "brake");
}
void Brakes::setEvidence(float p, const std::string& verb) {
    if (verb != "brake") return SetAlphaOf(gearEvidenceWidget, p);
    SetAlphaOf(brakeEvidenceWidget, p);
    if (brakeEvidenceWidget)
        brakeEvidenceWidget->SetLocalPosition(brakeEvidenceOriginalPosition - Vec3(0, evidenceArrowMoveAmount * brakeCurve.Evaluate(p), 0));
}
void Brakes::hideEvidenceVerb(const std::string&) {
    SetActive(gearEvidenceWidget, false);
    SetActive(brakeEvidenceWidget, false);
}

}  // namespace game
