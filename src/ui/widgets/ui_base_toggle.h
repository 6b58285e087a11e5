#pragma once
#include "engine/ui_kit.h"

namespace game {

class GraphicTransitionBehaviour;
using UIToggleGroup = ToggleGroup;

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

// The game's toggle, which the shared blocks are made of: switches, tabs, rockers. A page binds it in code:
//     m_music->Init({this, &SettingsContent::OnMusic}, RPlayerSettings::MusicEnabled);
class UIBaseToggle : public Toggle {
public:
    Event<bool>& OnToggleValueChanged = changed;

    // The callback takes the place of earlier ones and hears the first value, too, but for InitWithGraphicToggle and single ones.
    void Init(Callback<bool> onToggleValueChanged, bool startsSelected, Ref<UIToggleGroup> toggleGroup = {});
    void Init(Callback<bool> onToggleValueChanged, Ref<UIToggleGroup> toggleGroup = {});
    void InitWithGraphicToggle(Callback<bool> onToggleValueChanged, bool isSelectedAtStart, Ref<UIToggleGroup> toggleGroup = {});
    void InitSingleToggle(Callback<bool> onToggleValueChanged);

    bool isSelected() const { return IsOn(); }
    void Toggle(bool active, bool sendCallback = true);                  // tells of it even when nothing changes
    void SetIsOnWithoutNotify(bool value) { SetOnSilently(value); }
    void GraphicToggle(bool active);                                     // silent; what is on gets the focus
    void SetInteractable(bool on) override;                              // what is not available is off, silently
    void SetLabelKey(const std::string& key);
    void SetLabelString(const std::string& text);
    void SetImage(const SpriteAtlas& atlas, std::string_view spriteName);
    void ReinitGraphicsTransition();                                     // after its looks were changed by code

protected:
    void ShowValue(Animate animate) override;
    void Show(State state, Animate animate) override;

private:
    void Join(Callback<bool> changed, const Ref<UIToggleGroup>& group);
    std::vector<Ref<ToggleBehaviour>> m_toggleBehaviours;
    std::vector<Ref<GraphicTransitionBehaviour>> m_transitions;          // looks beside those of its box, as a button has them
    Ref<Image> m_image;
    FIELDS(m_toggleBehaviours, m_transitions, m_image)
};

}  // namespace game
