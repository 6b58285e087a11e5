/*
 * Binds a toggle to one listener and, if given, a group, then sets the first value, either
 * silently or by telling the listener. The listener and group come first because the first value
 * may be told at once and depends on whether there is a group. ShowValue and Show extend the base
 * toggle's look to the attached behaviours and transitions.
 */
#include "ui/widgets/ui_base_toggle.h"

#include "engine/ui/blocks.h"
#include "model/localized.h"
#include "ui/widgets/graphic_transition_behaviour.h"

namespace game {

COMPONENT(ToggleBehaviour)
COMPONENT(ColorToggleBehaviour, ToggleBehaviour)
COMPONENT(UIBaseToggle, Toggle)

void UIBaseToggle::InitSingleToggle(Callback<bool> listener) {
    changed.RemoveAll();
    changed.Add(std::move(listener));
}
void UIBaseToggle::Join(Callback<bool> listener, const Ref<UIToggleGroup>& group) {
    InitSingleToggle(std::move(listener));
    // Null keeps the group that the toggle has already.
    if (group) SetGroup(group);
}
void UIBaseToggle::Init(Callback<bool> listener, bool startsSelected, Ref<UIToggleGroup> group) {
    Join(std::move(listener), group);
    // In a group, a toggle that starts off is set silently, so among a row of tabs the listener of
    // the selected one is called and the rest stay quiet. Without a group, false is told as well.
    if (startsSelected || !Group()) Toggle(startsSelected); else SetOnSilently(false);
}
void UIBaseToggle::Init(Callback<bool> listener, Ref<UIToggleGroup> group) { Init(std::move(listener), IsOn(), group); }
void UIBaseToggle::InitWithGraphicToggle(Callback<bool> listener, bool selected, Ref<UIToggleGroup> group) {
    Join(std::move(listener), group);
    if (selected && Group()) Toggle(true); else GraphicToggle(selected);
}

void UIBaseToggle::Toggle(bool active, bool sendCallback) {
    if (!sendCallback) SetOnSilently(active);
    else if (active == IsOn()) Tell();
    else SetOn(active);
}
void UIBaseToggle::GraphicToggle(bool active) {
    SetOnSilently(active);
    if (active) EventSystem::Select(node);
}
void UIBaseToggle::SetInteractable(bool on) {
    // The value from before is not kept: a toggle made available again stays off until it is set.
    if (!on) SetOnSilently(false);
    Toggle::SetInteractable(on);
}
void UIBaseToggle::ShowValue(Animate animate) {
    Toggle::ShowValue(animate);
    for (auto& b : m_toggleBehaviours) if (b) b->ToggleChange(IsOn());
}

void UIBaseToggle::Show(State state, Animate animate) {
    Toggle::Show(state, animate);
    for (auto& t : m_transitions) if (t) t->Show(state, animate);
}
void UIBaseToggle::ReinitGraphicsTransition() { for (auto& t : m_transitions) if (t) t->Init(); }

void UIBaseToggle::SetImage(const SpriteAtlas& atlas, std::string_view spriteName) {
    if (m_image) m_image->SetSprite(atlas.Get(spriteName));
}
void UIBaseToggle::SetLabelKey(const std::string& key) { SetLabelString(Localized(key)); }
void UIBaseToggle::SetLabelString(const std::string& text) { if (auto caption = node->Get<Caption>()) caption->SetText(text); }

}  // namespace game
