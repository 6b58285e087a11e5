#include "engine/ui/widgets.h"

#include <algorithm>

namespace engine {

COMPONENT(Toggle, Selectable)
COMPONENT(ToggleGroup)

// ---- Toggle ---------------------------------------------------------------------------------------------------------------
void Toggle::SetGroup(Ref<ToggleGroup> g) {
    if (group) std::erase(group->toggles_, this);
    group = g;
    if (group && Running()) group->toggles_.emplace_back(this);
}
void Toggle::OnEnable() {
    SetGroup(group);
    ShowValue(Animate::No);
    Selectable::OnEnable();
}
void Toggle::OnDisable() {
    if (group) std::erase(group->toggles_, this);
    Selectable::OnDisable();
}

void Toggle::SetOnSilently(bool on) {
    if (on == isOn) return;
    if (on && group) for (auto& other : std::vector(group->toggles_)) if (other && other != this) other->SetOnSilently(false);
    isOn = on;
    ShowValue(Animate(Running()));
}
void Toggle::SetOn(bool on) {
    if (on == isOn) return;
    const Pin pin(this);
    if (on && group) for (auto& other : std::vector(group->toggles_)) if (other && other != this) other->SetOn(false);
    isOn = on;
    ShowValue(Animate(Running()));
    Tell();
}
void Toggle::Tell() {
    const Pin pin(this);
    Call(change, {double(isOn), {}});
    changed(isOn);
}
void Toggle::Flip() {
    if (!isOn || !group || group->allowNone) SetOn(!isOn);
}
void Toggle::OnPointerClick(PointerEvent&) {
    if (!IsInteractable()) return;
    chosen();
    Flip();
}
void Toggle::OnSubmit() {
    if (!IsInteractable()) return;
    Flash();
    chosen();
    Flip();
}

void Toggle::ShowValue(Animate animate) {
    if (mark) mark->SetActive(isOn);
    if (auto box = OwnBox(); box && !onLook.empty()) {
        if (offLook_.empty()) offLook_ = box->Look();
        box->SetLook(isOn ? onLook : offLook_, animate == Animate::Yes ? 0.16f : 0);
    }
    if (!knob) return;
    if (margin_ < 0) margin_ = std::abs(knob->AnchoredPosition()[vertical]);
    if (animate == Animate::Yes) Tweens::Value(this, place_, isOn, 0.16f, [this](float to) { PlaceKnob(to); }).SetEase(Ease::InOut);
    else PlaceKnob(isOn);
}
void Toggle::PlaceKnob(float to) {
    place_ = to;
    if (!knob) return;
    if (reverse) to = 1 - to;
    Vec2 anchor = knob->AnchorMin(), pivot = knob->Pivot(), at = knob->AnchoredPosition();
    anchor[vertical] = pivot[vertical] = to;
    at[vertical] = margin_ * (1 - 2 * to);
    knob->SetPivot(pivot);
    knob->SetAnchors(anchor, anchor);
    knob->SetAnchoredPosition(at);
}

// ---- Group ----------------------------------------------------------------------------------------------------------------
Ref<Toggle> ToggleGroup::Active() const {
    for (auto& toggle : toggles_) if (toggle && toggle->IsOn()) return toggle;
    return {};
}

}  // namespace engine
