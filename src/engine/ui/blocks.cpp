/*
 * Small widgets that turn a stored value into what their child nodes show: text, icon, colour,
 * anchors or rotation. Setters store the value first and then redraw, skipping child references
 * that are not set. Selector and Knob split this in two: a silent setter limits the value and
 * redraws, and SetValue calls it and fires `changed` only if the stored value really moved.
 */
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
    if (!text_.empty()) SetText(text_);
    if (!icon_.empty()) SetIcon(icon_);
    if (iconGivesWay_) RectTransform::Of(*node).sizeChanged.Add(this, &Caption::Fit);
}
void Caption::Fit() {
    if (!iconGivesWay_ || icon_.empty() || !picture_ || !label_) return;
    // Switched on before measuring so that the preferred width includes the icon; otherwise the
    // answer would depend on whether it was hidden last time. An exact fit keeps it.
    picture_->node->SetActive(true);
    picture_->node->SetActive(Layout::SizesOf(*node->Rectangle(), 0).preferred <= node->Rectangle()->Size().x);
}
void Caption::SetText(std::string t) {
    text_ = std::move(t);
    if (!label_) return;
    label_->SetText(text_);
    label_->node->SetActive(!text_.empty());
    Fit();
}
void Caption::SetIcon(std::string name) {
    icon_ = std::move(name);
    if (!picture_) return;
    picture_->SetName(icon_);
    // Fit comes after this and may hide the icon again for lack of room.
    picture_->node->SetActive(!icon_.empty());
    Fit();
}

// ---- ProgressBar ----------------------------------------------------------------------------------------------------------
void ProgressBar::OnEnable() { Show(value_); }
void ProgressBar::SetRange(float low, float high) {
    min_ = low;
    max_ = high;
    Show(value_);
}
void ProgressBar::SetValue(float v, float seconds) {
    value_ = v;
    // The old tween has to go first, or it would keep drawing towards its own target. The new one
    // starts at shown_, so a change halfway continues from where the bar stands.
    Tweens::Kill(this);
    if (seconds > 0 && Running()) Tweens::Value(this, shown_, value_, seconds, [this](float now) { Show(now); });
    else Show(value_);
}
void ProgressBar::Show(float now) {
    shown_ = now;
    const std::string* look = nullptr;
    // The last band reached wins, so bands must be sorted by rising `from`. With 0, 30 and 70, a
    // value of 50 takes the one at 30. The first also serves values below its own start.
    for (const Band& band : bands_) if (!look || now >= band.from) look = &band.look;
    if (fill_) {
        fill_->Rectangle()->SetAnchors({0, 0}, {InverseLerp(min_, max_, now), 1});
        if (look) fill_->SetLook(*look);
    }
    if (!number_) return;
    number_->SetText(Format(format_, now, max_));
    if (look) number_->SetColor(Look::TextColor(*look));
}

// ---- CabinWindows ---------------------------------------------------------------------------------------------------------
void CabinWindows::SetLit(int count, std::string look) {
    lit_ = count;
    light_ = std::move(look);
    // Windows light up by sibling index: a count of 3 lights 0, 1 and 2. A child without a Box
    // still uses up its index.
    for (Node* window : node->Children())
        if (auto box = window->Get<Box>()) box->SetLook(window->SiblingIndex() < lit_ ? light_ : "window");
}

// ---- TimerText ------------------------------------------------------------------------------------------------------------
std::string TimerText::Write(int64_t s) {
    // Negative time reads as zero. 3599 gives 59:59, 3600 gives 1:00:00.
    s = std::max<int64_t>(s, 0);
    return s < 3600 ? Format("{0:00}:{1:00}", s / 60, s % 60) : Format("{0}:{1:00}:{2:00}", s / 3600, s / 60 % 60, s % 60);
}
void TimerText::Tint(Graphic& text, int64_t s) {
    if (s > 300) text.ResetColor();
    else text.SetColor(Color(s <= 0 ? "green" : s <= 60 ? "red" : "amber").WithAlpha(text.Color().a));               // it may be blinking
}
void TimerText::SetSeconds(double s) {
    seconds_ = s;
    // Rounded up, so 0.2 seconds left still shows 00:01 and "done" waits for zero.
    const int64_t whole = ToInt<int64_t>(std::ceil(s));
    const bool done = whole <= 0;
    if (label_) {
        label_->SetText(done && !ready_.empty() ? ready_ : Write(whole));
        Tint(*label_, whole);
    }
    if (picture_) {
        picture_->SetName(done ? "check" : whole <= 60 && icon_ == "clock" ? "clock-alert" : icon_);
        Tint(*picture_, whole);
        // Must follow Tint, which has just reset the colour for times this long.
        if (whole > 300) picture_->SetColor(Color("soft"));
    }
}

// ---- CountBadge -----------------------------------------------------------------------------------------------------------
void CountBadge::SetCount(int n) {
    count_ = n;
    if (label_) label_->SetText(count_ > 99 ? "99+" : ToText(count_));
    if (shown) shown->SetActive(count_ > 0);
}

// ---- Selector -------------------------------------------------------------------------------------------------------------
void Selector::OnEnable() {
    if (previous_) previous_->clicked.Add(this, &Selector::Before);
    if (next_) next_->clicked.Add(this, &Selector::After);
    SetValueSilently(value_);
}
void Selector::SetOptions(std::vector<std::string> all) {
    options_ = std::move(all);
    SetValueSilently(value_);
}
void Selector::SetValueSilently(int v) {
    // Stays 0 for an empty list, since clamp needs an upper bound no lower than its lower one.
    const int last = std::max(0, int(options_.size()) - 1);
    value_ = std::clamp(v, 0, last);
    if (label_) label_->SetText(options_.empty() ? std::string() : options_[size_t(value_)]);
    if (previous_) previous_->SetInteractable(value_ > 0);
    if (next_) next_->SetInteractable(value_ < last);
}
void Selector::SetValue(int v) {
    const int before = value_;
    SetValueSilently(v);
    if (value_ != before) changed(value_);
}

// ---- Knob -----------------------------------------------------------------------------------------------------------------
void Knob::OnEnable() {
    Selectable::OnEnable();
    Place();
}
void Knob::SetValueSilently(float v) {
    v = std::max(min_, std::min(v, max_));
    // Steps count from min_, not from zero: with min_ 5 and step_ 10, 22 becomes 25.
    value_ = step_ > 0 ? min_ + Round((v - min_) / step_) * step_ : v;
    Place();
}
void Knob::SetValue(float v) {
    const float before = value_;
    SetValueSilently(v);
    if (value_ != before) changed(value_);
}
// Drags are measured from this value and the press point, so movements smaller than a step add up
// instead of being rounded away each time.
void Knob::OnPotentialDrag(PointerEvent&) { start_ = value_; }
void Knob::OnDrag(PointerEvent& e) {
    constexpr float way = 600;                        // units from the lowest to the highest value
    const Vec2 moved = (e.position - e.press) / node->GetAbove<Canvas>()->ScaleFactor();
    if (IsInteractable()) SetValue(start_ + (moved.x + moved.y) / way * (max_ - min_));
}
bool Knob::OnMove(Vec2 direction) {
    if (direction.x == 0) return Selectable::OnMove(direction);
    // At least 1/36 of the range, or a whole step if that is larger, so rounding cannot swallow
    // the move.
    if (IsInteractable()) SetValue(value_ + direction.x * std::max(step_, (max_ - min_) / 36));
    return true;
}
void Knob::Show(State state, Animate animate) {
    Selectable::Show(state, animate);
    // Tick colours depend on the state, so a change of state redraws them.
    Place();
}
void Knob::Place() {
    const float part = InverseLerp(min_, max_, value_);
    // Half the sweep to either side: with 270, the lowest value stands at +135 and the highest at
    // -135. Ticks use the opposite sign because their sine and cosine run clockwise from the top.
    if (pointer_) pointer_->node->SetLocalEuler({0, 0, sweep_ * (0.5f - part)});
    if (number_) number_->SetText(Format(format_, value_));
    if (!ticks_) return;
    constexpr int count = 11;
    const bool on = Current() != State::Off;
    const float radius = ticks_->Rectangle()->Size().x / 2;
    ticks_->Clear();
    for (int i = 0; i < count; ++i) {
        const float at = float(i) / (count - 1), angle = Radians(sweep_ * (at - 0.5f));
        const Vec2 way(std::sin(angle), std::cos(angle));
        // The small margin keeps a tick lit when float rounding leaves `part` just below it. At
        // half the range, six of the eleven are lit.
        ticks_->Line({way * (radius - 11), way * (radius - 3)}, 6, on && at <= part + 0.001f ? Color("cyan") : Color("#495C92"));
    }
}

}  // namespace engine
