#pragma once
#include "ui/widgets/ui_base_button.h"

namespace game {

class UIBaseToggle;

// Keeps at most one of its toggles on.
class UIToggleGroup : public Component {
public:
    bool isAllowSwitchOff() const { return m_AllowSwitchOff; }           // the one that is on can be clicked off
    void Register(UIBaseToggle& toggle, bool defaulSelected) { if (defaulSelected) Select(toggle); }
    void Select(UIBaseToggle& toggle);                                   // the old one hears "off" before the new one hears "on"
    void GraphicSelect(UIBaseToggle& toggle);                            // and nobody hears of it
private:
    bool m_AllowSwitchOff = false;
    Ref<UIBaseToggle> selectedToggle;
    FIELDS(m_AllowSwitchOff)
};

// Changes something else with a toggle's value.
class ToggleBehaviour : public Component {
public:
    virtual void ToggleChange(bool value) {}
};
class ColorToggleBehaviour : public ToggleBehaviour {
public:
    void ToggleChange(bool value) override { for (auto& g : m_graphicTargets) g->SetColor(value ? m_toggleColor : m_untoggleColor); }
private:
    std::vector<Ref<Graphic>> m_graphicTargets;
    Color m_toggleColor, m_untoggleColor{0, 0, 0};
    FIELDS(m_graphicTargets, m_toggleColor, m_untoggleColor)
};

// A button that stays on or off.
class UIBaseToggle : public UIBaseButton {
public:
    Event<bool> OnToggleValueChanged;

    // The callback takes the place of earlier ones and hears the first value, too, but for InitWithGraphicToggle and single ones.
    void Init(Callback<bool> onToggleValueChanged, bool startsSelected, Ref<UIToggleGroup> toggleGroup = {});
    void Init(Callback<bool> onToggleValueChanged, Ref<UIToggleGroup> toggleGroup = {});
    void InitWithGraphicToggle(Callback<bool> onToggleValueChanged, bool isSelectedAtStart, Ref<UIToggleGroup> toggleGroup = {});
    void InitSingleToggle(Callback<bool> onToggleValueChanged);

    bool isSelected() const { return m_isSelected; }
    void Toggle(bool active, bool sendCallback = true);
    void SetIsOnWithoutNotify(bool value) { Toggle(value, false); }
    void GraphicToggle(bool active);                                     // silent; what is on gets the focus
    void Click();
    void SetInteractable(bool on);                                       // what is not available is off, silently

protected:
    void OnCreate() override;

private:
    void InitToggle(Callback<bool> changed, void (UIBaseToggle::*first)(bool), const Ref<UIToggleGroup>& group);
    void ToggleLoudly(bool active) { Toggle(active); }
    Ref<Node> m_toggleImage;                                             // shown while it is on
    std::vector<Ref<ToggleBehaviour>> m_toggleBehaviours;
    Ref<UIToggleGroup> m_toggleGroup;
    bool m_isSelected = false;
    FIELDS(m_toggleImage, m_toggleBehaviours, m_toggleGroup, m_isSelected)
};

}  // namespace game
