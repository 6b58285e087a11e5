#include "ui/widgets/ui_base_toggle.h"

namespace game {

COMPONENT(UIToggleGroup)
COMPONENT(ToggleBehaviour)
COMPONENT(ColorToggleBehaviour, ToggleBehaviour)
COMPONENT(UIBaseToggle, UIBaseButton)

void UIToggleGroup::Select(UIBaseToggle& toggle) {
    if (selectedToggle) selectedToggle->Toggle(false);
    selectedToggle = &toggle;
    toggle.Toggle(true);
}
void UIToggleGroup::GraphicSelect(UIBaseToggle& toggle) {
    if (selectedToggle) selectedToggle->GraphicToggle(false);
    selectedToggle = &toggle;
    toggle.GraphicToggle(true);
}

void UIBaseToggle::OnCreate() {
    UIBaseButton::OnCreate();
    clicked.Add(this, &UIBaseToggle::Click);
    if (m_toggleImage) m_toggleImage->SetActive(m_isSelected);
}
void UIBaseToggle::Init(Callback<bool> changed, bool startsSelected, Ref<UIToggleGroup> group) {
    m_isSelected = startsSelected;
    Init(std::move(changed), group);
}
void UIBaseToggle::Init(Callback<bool> changed, Ref<UIToggleGroup> group) {
    InitToggle(std::move(changed), &UIBaseToggle::ToggleLoudly, group);
}
void UIBaseToggle::InitWithGraphicToggle(Callback<bool> changed, bool selected, Ref<UIToggleGroup> group) {
    m_isSelected = selected;
    InitToggle(std::move(changed), &UIBaseToggle::GraphicToggle, group);
}
void UIBaseToggle::InitSingleToggle(Callback<bool> changed) {
    OnToggleValueChanged.RemoveAll();
    OnToggleValueChanged.Add(std::move(changed));
}
void UIBaseToggle::InitToggle(Callback<bool> changed, void (UIBaseToggle::*first)(bool), const Ref<UIToggleGroup>& group) {
    InitSingleToggle(std::move(changed));
    if (group) m_toggleGroup = group;
    if (!m_toggleGroup) (this->*first)(m_isSelected);
    else if (m_isSelected) m_toggleGroup->Select(*this);
}

void UIBaseToggle::Toggle(bool active, bool sendCallback) {
    m_isSelected = active;
    if (sendCallback) OnToggleValueChanged(active);
    for (auto& b : m_toggleBehaviours) if (b) b->ToggleChange(active);
    if (m_toggleImage) m_toggleImage->SetActive(active);
}
void UIBaseToggle::GraphicToggle(bool active) {
    Toggle(active, false);
    if (m_toggleImage) m_toggleImage->SetActive(active && Interactable());
    if (active) EventSystem::Select(node);
}
void UIBaseToggle::Click() {
    if (!m_toggleGroup) Toggle(!m_isSelected);
    else if (!m_isSelected) m_toggleGroup->Select(*this);
    else if (m_toggleGroup->isAllowSwitchOff()) Toggle(false);
}
void UIBaseToggle::SetInteractable(bool on) {
    if (!on) GraphicToggle(false);
    UIBaseButton::SetInteractable(on);
}

}  // namespace game
