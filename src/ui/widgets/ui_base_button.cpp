/*
 * Gives a button one callback bound in code at a time and passes its visual state on to further
 * transitions. The indexed kind puts its own handler in that place, which calls back with the
 * stored index. The click sound is hooked once, at start, to the choice of any selectable.
 */
#include "ui/widgets/ui_base_button.h"

#include "engine/ui/blocks.h"
#include "model/localized.h"
#include "ui/ui_sounds.h"
#include "ui/widgets/graphic_transition_behaviour.h"

namespace game {

COMPONENT(UIBaseButton, Button)
COMPONENT(UIIndexedButton, UIBaseButton)
ENGINE_AT_START((Selectable::chosen.Add(nullptr, [] { UISounds::Click(); }), true))

void UIBaseButton::Init(Callback<> onButtonClicked) {
    clicked.RemoveAll();
    clicked.Add(std::move(onButtonClicked));
}
void UIBaseButton::SetLabelKey(const std::string& key) { SetLabelString(Localized(key)); }
void UIBaseButton::SetLabelString(const std::string& text) { if (auto caption = node->Get<Caption>()) caption->SetText(text); }
void UIBaseButton::SetImage(const SpriteAtlas& atlas, std::string_view spriteName) {
    // Without an image the call does nothing; with one it also switches the node on, so a picture
    // hidden until now appears with its sprite.
    if (!m_image) return;
    m_image->SetSprite(atlas.Get(spriteName));
    m_image->node->SetActive(true);
}

void UIBaseButton::Show(State state, Animate animate) {
    Button::Show(state, animate);
    for (auto& t : m_transitions) if (t) t->Show(state, animate);
}
void UIBaseButton::ReinitGraphicsTransition() { for (auto& t : m_transitions) if (t) t->Init(); }

void UIIndexedButton::Init(Callback<int> onClickIdx, int index) {
    m_onClickIdx = std::move(onClickIdx);
    m_index = index;
    clicked.RemoveAll();
    clicked.Add(this, &UIIndexedButton::OnClick);
}
void UIIndexedButton::OnPointerClick(PointerEvent& e) {
    // The hook at start sounds for what is chosen; this one answers a press on a button that is
    // not interactable.
    if (!IsInteractable()) UISounds::Click();
    UIBaseButton::OnPointerClick(e);
}

}  // namespace game
