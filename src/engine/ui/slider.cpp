#include "engine/text/format.h"
#include "engine/ui/widgets.h"

#include <algorithm>

namespace engine {

COMPONENT(Slider, Selectable)

void Slider::OnEnable() {
    value_ = Fit(value_);
    Place();
    Selectable::OnEnable();
}
float Slider::Fit(float v) const {
    v = std::max(min_, std::min(v, max_));            // a range without room has one value; not-a-number is the lowest
    if (steps_ > 0 && max_ > min_) v = min_ + Round((v - min_) / (max_ - min_) * float(steps_)) / float(steps_) * (max_ - min_);
    return wholeNumbers_ ? Round(v) : v;
}
void Slider::SetValueSilently(float v) {
    v = Fit(v);
    if (v == value_) return;
    value_ = v;
    Place();
}
void Slider::SetValue(float v) {
    const float before = value_;
    SetValueSilently(v);
    if (value_ == before) return;
    const Pin pin(this);
    Call(change_, {value_, {}});
    changed(value_);
}
void Slider::SetRange(float low, float high) {
    min_ = low;
    max_ = high;
    SetValue(value_);
    Place();
}

void Slider::Place() {
    Tweens::Kill(this);
    PlaceHandle(InverseLerp(min_, max_, value_));
    if (number_) number_->SetText(Format(format_, value_));
}
void Slider::PlaceHandle(float part) {
    if (reverse_) part = 1 - part;
    if (fill_) {
        Vec2 low = fill_->AnchorMin(), high = fill_->AnchorMax();
        (reverse_ ? low : high)[vertical_] = part;
        fill_->SetAnchors(low, high);
    }
    if (handle_) {
        Vec2 low = handle_->AnchorMin(), high = handle_->AnchorMax();
        low[vertical_] = high[vertical_] = part;
        handle_->SetAnchors(low, high);
    }
}
void Slider::GlideTo(float mark) {
    const float from = InverseLerp(min_, max_, value_);
    SetValue(mark);
    Tweens::Value(this, from, InverseLerp(min_, max_, value_), 0.14f, [this](float part) { PlaceHandle(part); });
}

// The handle keeps the place under the finger where it was gripped; a touch beside it brings it there.
void Slider::Follow(const PointerEvent& e) {
    auto* way = handle_ ? handle_->node->Parent()->Rectangle() : node->Rectangle();
    Vec2 local;
    if (!way || !way->ScreenToLocal(e.position, local)) return;
    const Rect& room = way->LocalRect();
    if (room.Size()[vertical_] <= 0) return;
    const float part = Clamp01((local[vertical_] - room.min[vertical_]) / room.Size()[vertical_] - grip_);
    SetValue(Lerp(min_, max_, reverse_ ? 1 - part : part));
}
void Slider::OnPointerDown(PointerEvent& e) {
    Selectable::OnPointerDown(e);
    if (!IsInteractable()) return;
    const Pin pin(this);
    pressed();
    Vec2 local;
    grip_ = 0;
    if (handle_ && handle_->ScreenToLocal(e.position, local) && handle_->LocalRect().Contains(local)) {
        const float room = handle_->node->Parent()->Rectangle()->Size()[vertical_];
        if (room > 0) grip_ = (local[vertical_] - handle_->LocalRect().Center()[vertical_]) / room;
    } else if (!node->GetAbove<ScrollRect>()) {
        Follow(e);
    }
}
void Slider::OnDrag(PointerEvent& e) { if (IsInteractable()) Follow(e); }
void Slider::OnPointerUp(PointerEvent& e) {
    Selectable::OnPointerUp(e);
    if (!IsInteractable()) return;
    if (!e.dragging) Follow(e);                       // in a list a finger may have wanted to scroll: only a tap counts
    if (!marks_.empty()) {
        auto nearer = [this](float a, float b) { return std::abs(a - value_) < std::abs(b - value_); };
        GlideTo(*std::min_element(marks_.begin(), marks_.end(), nearer));
    }
    released();
}
bool Slider::OnMove(Vec2 direction) {
    if (direction[vertical_] == 0) return Selectable::OnMove(direction);
    if (!IsInteractable()) return true;
    const float way = reverse_ ? -direction[vertical_] : direction[vertical_];
    if (marks_.empty()) {
        const float step = (max_ - min_) / float(steps_ > 0 ? steps_ : 20);
        SetValue(value_ + way * (wholeNumbers_ ? std::max(1.0f, Round(step)) : step));
    } else {
        std::vector<float> sorted(marks_);
        std::sort(sorted.begin(), sorted.end());
        auto next = std::upper_bound(sorted.begin(), sorted.end(), value_);
        if (way > 0) GlideTo(next == sorted.end() ? sorted.back() : *next);
        else GlideTo(*std::prev(std::max(sorted.begin() + 1, std::lower_bound(sorted.begin(), sorted.end(), value_))));
    }
    return true;
}
// Held: its number is live.
void Slider::Show(State state, Animate animate) {
    Selectable::Show(state, animate);
    if (!number_ || (handle_ && number_->node->Parent() == handle_->node)) return;       // on the pale handle cyan could not be read
    const Color live("cyan");
    if (state == State::Pressed) number_->SetColor(live); else number_->ResetColor();
}

}  // namespace engine
