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
    m_upEvidenceWidget = node->FindBelow("up");
    m_downEvidenceWidget = node->FindBelow("down");
    m_upOriginalPosition = PlaceOf(m_upEvidenceWidget);
    m_downOriginalPosition = PlaceOf(m_downEvidenceWidget);
    SingleControlManager::OnCreate();
}
float SingleControlManager_Slider::getWidgetSlidePosition() const { return slider->Value(); }

void SingleControlManager_Slider::SpringBack(float to, float velocity, float within) {
    if (isCurrentlyPressed || !slider || slider->Value() == to || Time::now - lastKeyCommand <= kKeyHolds) return;
    const float value = slider->Value() + (to - slider->Value()) * Clamp01(Time::unscaledDt * velocity);
    slider->SetValue(std::abs(to - value) < within ? to : value);
}

void SingleControlManager_Slider::showEvidenceVerb(const std::string& verb) {
    SetActive(m_upEvidenceWidget, verb == "up");
    SetActive(m_downEvidenceWidget, verb == "down");
}
void SingleControlManager_Slider::setEvidence(float p, const std::string&) {
    const Vec3 way = Vec3(0, m_evidenceArrowMoveAmount * p, 0);
    for (auto& [arrow, from, to] :
        {std::tuple(m_upEvidenceWidget, m_upOriginalPosition, way), std::tuple(m_downEvidenceWidget, m_downOriginalPosition, -way)}) {
        if (!arrow || !arrow->ActiveSelf()) continue;
        SetAlphaOf(arrow, p);
        arrow->SetLocalPosition(from + to);
    }
}
void SingleControlManager_Slider::hideEvidenceVerb(const std::string&) {
    SetActive(m_upEvidenceWidget, false);
    SetActive(m_downEvidenceWidget, false);
}

void SingleControlManager_SliderAutoReturn::OnEnable() {
    SingleControlManager_Slider::OnEnable();
    if (slider) slider->SetValue(m_ReleasePosition);
}
void SingleControlManager_SliderAutoReturn::OnUpdate() {
    if (Master::Paused()) return;
    ManageShowState();
    SpringBack(m_ReleasePosition, m_ReturnVelocity, 0.01f);
}

// ---- Thrust -----------------------------------------------------------------------------------------------------------------------------
using Thrust = SingleControlManager_SliderZoneAutoReturn;

float Thrust::PrimaryZoneValue() const { return Clamp01((slider->Value() - m_ReleasePosition) / (1 - m_ReleasePosition)); }
void Thrust::SetPrimaryZoneValue(float value) { slider->SetValue(Clamp01(m_ReleasePosition + (1 - m_ReleasePosition) * value)); }
float Thrust::SecondaryZoneValue() const { return 1 - std::min(slider->Value() / m_ReleasePosition, 1.f); }
void Thrust::CopyState(const Thrust& other) { slider->SetValue(other.slider->Value()); }

void Thrust::OnUpdate() {
    ManageShowState();
    if (!slider) return;
    const float value = slider->Value();
    if (isCurrentlyPressed && value < m_ReleasePosition) {
        if (value < m_LinkedPosition || m_haveLinked) {
            auto input = InputManager::ActiveInputManager;
            if (input && input->statoAereo() == eAereoState::ATERRA)
                for (auto& other : m_linkedSlider)
                    if (other) other->CopyState(*this), other->m_linked = true;
            m_haveLinked = true;
        }
    } else if (m_haveLinked) {
        for (auto& other : m_linkedSlider) if (other) other->m_linked = false;
        m_haveLinked = false;
    }
    if (value < m_ReleasePosition && !m_linked) SpringBack(m_ReleasePosition, m_ReturnVelocity, 0.005f);
}

// ---- Brakes and gear --------------------------------------------------------------------------------------------------------------------
using Brakes = SingleControlManager_Slider_And_Switch;

void Brakes::OnCreate() {
    m_brakeEvidenceWidget = node->FindBelow("brakeEvidence");
    m_gearEvidenceWidget = node->FindBelow("gearEvidence");
    m_brakeEvidenceOriginalPosition = PlaceOf(m_brakeEvidenceWidget);
    if (m_handle) m_handle->changed.Add(this, &Brakes::Flipped);
    SetChecked(m_startChecked);
    SingleControlManager_Slider::OnCreate();
}
void Brakes::SetChecked(bool checked) {
    m_checked = checked;
    if (m_handle) m_handle->SetOnSilently(checked);
}
void Brakes::OnSwitchClick() { Flipped(!m_checked); }
void Brakes::Flipped(bool on) {
    const bool takes = m_lastClickTime < 0 || Time::now - m_lastClickTime > kClickPause;
    SetChecked(takes ? on : m_checked);
    if (!takes) return;
    m_lastClickTime = Time::now;
    node->Send("OnSwitch");
}
void Brakes::OnUpdate() {
    if (Master::Paused()) return;
    ManageShowState();
    if (m_AutoReturn) SpringBack(m_ReleasePosition, m_ReturnVelocity, 0.01f);
}
void Brakes::showEvidenceVerb(const std::string& verb) {
    SetActive(m_gearEvidenceWidget, verb == "gear");
    SetActive(m_brakeEvidenceWidget, verb == "brake");
}
void Brakes::setEvidence(float p, const std::string& verb) {
    if (verb != "brake") return SetAlphaOf(m_gearEvidenceWidget, p);
    SetAlphaOf(m_brakeEvidenceWidget, p);
    const Vec3 down{0, m_evidenceArrowMoveAmount * m_brakeCurve.Evaluate(p), 0};
    if (m_brakeEvidenceWidget) m_brakeEvidenceWidget->SetLocalPosition(m_brakeEvidenceOriginalPosition - down);
}
void Brakes::hideEvidenceVerb(const std::string&) {
    SetActive(m_gearEvidenceWidget, false);
    SetActive(m_brakeEvidenceWidget, false);
}

}  // namespace game
