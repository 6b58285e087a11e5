#include "engine/ui/blocks.h"

#include "engine/text/format.h"
#include "engine/ui/look.h"

#include <algorithm>

namespace engine {

COMPONENT(Caption)
COMPONENT(ProgressBar)
COMPONENT(CabinWindows)
COMPONENT(TimerText)
COMPONENT(CountBadge)
COMPONENT(Selector)
COMPONENT(Knob, Selectable)

// ---- Caption --------------------------------------------------------------------------------------------------------------
void Caption::OnCreate() {
    if (!text.empty()) SetText(text);
    if (!icon.empty()) SetIcon(icon);
    if (iconGivesWay) RectTransform::Of(*node).sizeChanged.Add(this, &Caption::Fit);
}
void Caption::Fit() {
    if (!iconGivesWay || icon.empty() || !picture || !label) return;
    picture->node->SetActive(true);
    picture->node->SetActive(Layout::SizesOf(*node->Rectangle(), 0).preferred <= node->Rectangle()->Size().x);
}
void Caption::SetText(std::string t) {
    text = std::move(t);
    if (!label) return;
    label->SetText(text);
    label->node->SetActive(!text.empty());
    Fit();
}
void Caption::SetIcon(std::string name) {
    icon = std::move(name);
    if (!picture) return;
    picture->SetName(icon);
    picture->node->SetActive(!icon.empty());
    Fit();
}

// ---- ProgressBar ----------------------------------------------------------------------------------------------------------
void ProgressBar::OnEnable() { Show(value); }
void ProgressBar::SetRange(float low, float high) {
    min = low;
    max = high;
    Show(value);
}
void ProgressBar::SetValue(float v, float seconds) {
    value = v;
    Tweens::Kill(this);
    if (seconds > 0 && Running()) Tweens::Value(this, shown_, value, seconds, [this](float now) { Show(now); });
    else Show(value);
}
void ProgressBar::Show(float now) {
    shown_ = now;
    const std::string* look = nullptr;
    for (const Band& band : bands) if (!look || now >= band.from) look = &band.look;
    if (fill) {
        fill->Rectangle()->SetAnchors({0, 0}, {InverseLerp(min, max, now), 1});
        if (look) fill->SetLook(*look);
    }
    if (!number) return;
    number->SetText(Format(format, now, max));
    if (look) number->SetColor(Look::TextColor(*look));
}

// ---- CabinWindows ---------------------------------------------------------------------------------------------------------
void CabinWindows::SetLit(int count, std::string look) {
    lit = count;
    light = std::move(look);
    for (Node* window : node->Children())
        if (auto box = window->Get<Box>()) box->SetLook(window->SiblingIndex() < lit ? light : "window");
}

// ---- TimerText ------------------------------------------------------------------------------------------------------------
std::string TimerText::Write(int64_t s) {
    s = std::max<int64_t>(s, 0);
    return s < 3600 ? Format("{0:00}:{1:00}", s / 60, s % 60) : Format("{0}:{1:00}:{2:00}", s / 3600, s / 60 % 60, s % 60);
}
void TimerText::Tint(Graphic& text, int64_t s) {
    if (s > 300) text.ResetColor();
    else text.SetColor(Color(s <= 0 ? "green" : s <= 60 ? "red" : "amber").WithAlpha(text.Color().a));               // it may be blinking
}
void TimerText::SetSeconds(double s) {
    seconds = s;
    const int64_t whole = ToInt<int64_t>(std::ceil(s));
    const bool done = whole <= 0;
    if (label) {
        label->SetText(done && !ready.empty() ? ready : Write(whole));
        Tint(*label, whole);
    }
    if (picture) {
        picture->SetName(done ? "check" : whole <= 60 && icon == "clock" ? "clock-alert" : icon);
        Tint(*picture, whole);
        if (whole > 300) picture->SetColor(Color("soft"));
    }
}

// ---- CountBadge -----------------------------------------------------------------------------------------------------------
void CountBadge::SetCount(int n) {
    count = n;
    if (label) label->SetText(count > 99 ? "99+" : ToText(count));
    if (shown) shown->SetActive(count > 0);
}

// ---- Selector -------------------------------------------------------------------------------------------------------------
void Selector::OnEnable() {
    if (previous) previous->clicked.Add(this, &Selector::Before);
    if (next) next->clicked.Add(this, &Selector::After);
    SetValueSilently(value);
}
void Selector::SetOptions(std::vector<std::string> all) {
    options = std::move(all);
    SetValueSilently(value);
}
void Selector::SetValueSilently(int v) {
    const int last = std::max(0, int(options.size()) - 1);
    value = std::clamp(v, 0, last);
    if (label) label->SetText(options.empty() ? std::string() : options[size_t(value)]);
    if (previous) previous->SetInteractable(value > 0);
    if (next) next->SetInteractable(value < last);
}
void Selector::SetValue(int v) {
    const int before = value;
    SetValueSilently(v);
    if (value != before) changed(value);
}

// ---- Knob -----------------------------------------------------------------------------------------------------------------
void Knob::OnEnable() {
    Selectable::OnEnable();
    Place();
}
void Knob::SetValueSilently(float v) {
    v = std::max(min, std::min(v, max));
    value = step > 0 ? min + Round((v - min) / step) * step : v;
    Place();
}
void Knob::SetValue(float v) {
    const float before = value;
    SetValueSilently(v);
    if (value != before) changed(value);
}
void Knob::OnPotentialDrag(PointerEvent&) { start_ = value; }
void Knob::OnDrag(PointerEvent& e) {
    constexpr float way = 600;                        // units from the lowest to the highest value
    const Vec2 moved = (e.position - e.press) / node->GetAbove<Canvas>()->ScaleFactor();
    if (IsInteractable()) SetValue(start_ + (moved.x + moved.y) / way * (max - min));
}
bool Knob::OnMove(Vec2 direction) {
    if (direction.x == 0) return Selectable::OnMove(direction);
    if (IsInteractable()) SetValue(value + direction.x * std::max(step, (max - min) / 36));
    return true;
}
void Knob::Show(State state, Animate animate) {
    Selectable::Show(state, animate);
    Place();
}
void Knob::Place() {
    const float part = InverseLerp(min, max, value);
    if (pointer) pointer->node->SetLocalEuler({0, 0, sweep * (0.5f - part)});
    if (number) number->SetText(Format(format, value));
    if (!ticks) return;
    constexpr int count = 11;
    const bool on = Current() != State::Off;
    const float radius = ticks->Rectangle()->Size().x / 2;
    ticks->Clear();
    for (int i = 0; i < count; ++i) {
        const float at = float(i) / (count - 1), angle = Radians(sweep * (at - 0.5f));
        const Vec2 way(std::sin(angle), std::cos(angle));
        ticks->Line({way * (radius - 11), way * (radius - 3)}, 6, on && at <= part + 0.001f ? Color("cyan") : Color("#495C92"));
    }
}

}  // namespace engine
