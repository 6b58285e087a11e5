#include "engine/ui/widgets.h"

#include <algorithm>

namespace engine {

COMPONENT(Toggle, Selectable)
COMPONENT(ToggleGroup)

// ---- Toggle ---------------------------------------------------------------------------------------------------------------
void Toggle::SetGroup(Ref<ToggleGroup> g) {
    if (group_) std::erase(group_->toggles_, this);
    group_ = g;
    if (group_ && Running()) group_->toggles_.emplace_back(this);
}
void Toggle::OnEnable() {
    SetGroup(group_);
    ShowValue(Animate::No);
    Selectable::OnEnable();
}
void Toggle::OnDisable() {
    if (group_) std::erase(group_->toggles_, this);
    Selectable::OnDisable();
}

void Toggle::SetOnSilently(bool on) {
    if (on == isOn_) return;
    if (on && group_) for (auto& other : std::vector(group_->toggles_)) if (other && other != this) other->SetOnSilently(false);
    isOn_ = on;
    ShowValue(Animate(Running()));
}
void Toggle::SetOn(bool on) {
    if (on == isOn_) return;
    const Pin pin(this);
    if (on && group_) for (auto& other : std::vector(group_->toggles_)) if (other && other != this) other->SetOn(false);
    isOn_ = on;
    ShowValue(Animate(Running()));
    Tell();
}
void Toggle::Tell() {
    const Pin pin(this);
    Call(change_, {double(isOn_), {}});
    changed(isOn_);
}
void Toggle::Flip() {
    if (!isOn_ || !group_ || group_->allowNone) SetOn(!isOn_);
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
    if (mark_) mark_->SetActive(isOn_);
    if (auto box = OwnBox(); box && !onLook_.empty()) {
        if (offLook_.empty()) offLook_ = box->Look();
        box->SetLook(isOn_ ? onLook_ : offLook_, animate == Animate::Yes ? 0.16f : 0);
    }
    if (!knob_) return;
    if (margin_ < 0) margin_ = std::abs(knob_->AnchoredPosition()[vertical_]);
    if (animate == Animate::Yes) Tweens::Value(this, place_, isOn_, 0.16f, [this](float to) { PlaceKnob(to); }).SetEase(Ease::InOut);
    else PlaceKnob(isOn_);
}
void Toggle::PlaceKnob(float to) {
    place_ = to;
    if (!knob_) return;
    if (reverse_) to = 1 - to;
    Vec2 anchor = knob_->AnchorMin(), pivot = knob_->Pivot(), at = knob_->AnchoredPosition();
    anchor[vertical_] = pivot[vertical_] = to;
    at[vertical_] = margin_ * (1 - 2 * to);
    knob_->SetPivot(pivot);
    knob_->SetAnchors(anchor, anchor);
    knob_->SetAnchoredPosition(at);
}

// ---- Group ----------------------------------------------------------------------------------------------------------------
Ref<Toggle> ToggleGroup::Active() const {
    for (auto& toggle : toggles_) if (toggle && toggle->IsOn()) return toggle;
    return {};
}

}  // namespace engine
