#include "engine/text/format.h"
#include "engine/ui/widgets.h"

#include <algorithm>

namespace engine {

COMPONENT(Slider, Selectable)

void Slider::OnEnable() {
    value = Fit(value);
    Place();
    Selectable::OnEnable();
}
float Slider::Fit(float v) const {
    v = std::max(min, std::min(v, max));              // a range without room has one value; not-a-number is the lowest
    if (steps > 0 && max > min) v = min + Round((v - min) / (max - min) * float(steps)) / float(steps) * (max - min);
    return wholeNumbers ? Round(v) : v;
}
void Slider::SetValueSilently(float v) {
    v = Fit(v);
    if (v == value) return;
    value = v;
    Place();
}
void Slider::SetValue(float v) {
    const float before = value;
    SetValueSilently(v);
    if (value == before) return;
    const Pin pin(this);
    Call(change, {value, {}});
    changed(value);
}
void Slider::SetRange(float low, float high) {
    min = low;
    max = high;
    SetValue(value);
    Place();
}

void Slider::Place() {
    Tweens::Kill(this);
    PlaceHandle(InverseLerp(min, max, value));
    if (number) number->SetText(Format(format, value));
}
void Slider::PlaceHandle(float part) {
    if (reverse) part = 1 - part;
    if (fill) {
        Vec2 low = fill->AnchorMin(), high = fill->AnchorMax();
        (reverse ? low : high)[vertical] = part;
        fill->SetAnchors(low, high);
    }
    if (handle) {
        Vec2 low = handle->AnchorMin(), high = handle->AnchorMax();
        low[vertical] = high[vertical] = part;
        handle->SetAnchors(low, high);
    }
}
void Slider::GlideTo(float mark) {
    const float from = InverseLerp(min, max, value);
    SetValue(mark);
    Tweens::Value(this, from, InverseLerp(min, max, value), 0.14f, [this](float part) { PlaceHandle(part); });
}

// The handle keeps the place under the finger where it was gripped; a touch beside it brings it there.
void Slider::Follow(const PointerEvent& e) {
    auto* way = handle ? handle->node->Parent()->Rectangle() : node->Rectangle();
    Vec2 local;
    if (!way || !way->ScreenToLocal(e.position, local)) return;
    const Rect& room = way->LocalRect();
    if (room.Size()[vertical] <= 0) return;
    const float part = Clamp01((local[vertical] - room.min[vertical]) / room.Size()[vertical] - grip_);
    SetValue(Lerp(min, max, reverse ? 1 - part : part));
}
void Slider::OnPointerDown(PointerEvent& e) {
    Selectable::OnPointerDown(e);
    if (!IsInteractable()) return;
    const Pin pin(this);
    pressed();
    Vec2 local;
    grip_ = 0;
    if (handle && handle->ScreenToLocal(e.position, local) && handle->LocalRect().Contains(local)) {
        const float room = handle->node->Parent()->Rectangle()->Size()[vertical];
        if (room > 0) grip_ = (local[vertical] - handle->LocalRect().Center()[vertical]) / room;
    } else if (!node->GetAbove<ScrollRect>()) {
        Follow(e);
    }
}
void Slider::OnDrag(PointerEvent& e) { if (IsInteractable()) Follow(e); }
void Slider::OnPointerUp(PointerEvent& e) {
    Selectable::OnPointerUp(e);
    if (!IsInteractable()) return;
    if (!e.dragging) Follow(e);                       // in a list a finger may have wanted to scroll: only a tap counts
    if (!marks.empty()) {
        auto nearer = [this](float a, float b) { return std::abs(a - value) < std::abs(b - value); };
        GlideTo(*std::min_element(marks.begin(), marks.end(), nearer));
    }
    released();
}
bool Slider::OnMove(Vec2 direction) {
    if (direction[vertical] == 0) return Selectable::OnMove(direction);
    if (!IsInteractable()) return true;
    const float way = reverse ? -direction[vertical] : direction[vertical];
    if (marks.empty()) {
        const float step = (max - min) / float(steps > 0 ? steps : 20);
        SetValue(value + way * (wholeNumbers ? std::max(1.0f, Round(step)) : step));
    } else {
        std::vector<float> sorted(marks);
        std::sort(sorted.begin(), sorted.end());
        auto next = std::upper_bound(sorted.begin(), sorted.end(), value);
        if (way > 0) GlideTo(next == sorted.end() ? sorted.back() : *next);
        else GlideTo(*std::prev(std::max(sorted.begin() + 1, std::lower_bound(sorted.begin(), sorted.end(), value))));
    }
    return true;
}
// Held: its number is live.
void Slider::Show(State state, Animate animate) {
    Selectable::Show(state, animate);
    if (!number || (handle && number->node->Parent() == handle->node)) return;           // on the pale handle cyan could not be read
    const Color live("cyan");
    if (state == State::Pressed) number->SetColor(live); else number->ResetColor();
}

}  // namespace engine
