#include "engine/input/input.h"
#include "engine/platform/app.h"
#include "engine/scene/world.h"
#include "engine/text/format.h"
#include "engine/ui/widgets.h"

#include <algorithm>

namespace engine {

COMPONENT(InputField, Selectable)

static constexpr double never = std::numeric_limits<double>::infinity();

// ---- Text -----------------------------------------------------------------------------------------------------------------
void InputField::SetTextSilently(std::string t) {
    if (t == text_) return;
    text_ = std::move(t);
    const int length = int(Length(text_));
    caret_ = focused_ ? std::min(caret_, length) : length;
    anchor_ = std::min(anchor_, length);
    if (anchor_ != caret_ && !focused_) anchor_ = caret_;
    ShowText();
}
void InputField::SetText(std::string t) {
    if (t == text_) return;
    const Pin pin(this);
    SetTextSilently(std::move(t));
    changed(text_);
}

// What of it may stand in the field, as one text: line breaks become spaces where there is one line.
std::string InputField::Allowed(std::string_view typed) const {
    std::u32string good;
    for (char32_t c : Decode(upper ? Upper(typed) : std::string(typed))) {
        if (c == '\r' || (c < ' ' && c != '\n') || c == 127) continue;
        if (c == '\n' && !multiLine) c = ' ';
        const bool number = contentType == Content::Integer || contentType == Content::Decimal;
        const bool fits = (c >= '0' && c <= '9') || (c == '-' && caret_ == 0 && anchor_ == 0 && good.empty()) ||
                          (c == '.' && contentType == Content::Decimal && text_.find('.') == text_.npos && good.find(U'.') == good.npos);
        if (!number || fits) good += c;
    }
    const int selected = std::abs(caret_ - anchor_);
    if (limit > 0) good.resize(std::min(good.size(), size_t(std::max(0, limit - int(Length(text_)) + selected))));
    return Encode(good);
}
void InputField::Replace(std::string_view with) {
    const int from = std::min(caret_, anchor_), to = std::max(caret_, anchor_);
    if (from == to && with.empty()) return;
    std::string t = Part(text_, 0, size_t(from)) + std::string(with) + Part(text_, size_t(to));
    caret_ = anchor_ = from + int(Length(with));
    if (t == text_) return ShowCaret();
    const Pin pin(this);
    text_ = std::move(t);
    ShowText();
    changed(text_);
}
void InputField::Type(std::string_view typed) { if (const std::string good = Allowed(typed); !good.empty()) Replace(good); }

// ---- Focus ----------------------------------------------------------------------------------------------------------------
// A controller types nothing: all that it does leads out of the field again, except the key that has led into it.
static bool IsLeftWithController() {
    for (const Input::Controller& c : Input::Controllers()) {
        if (!c.IsPad()) continue;
        const bool pushed = glm::length(Vec2(c.axes[0], c.axes[1])) > 0.6f;
        if (pushed || std::find(c.pressed.begin() + 1, c.pressed.end(), true) != c.pressed.end()) return true;
    }
    return false;
}
void InputField::Focus() {
    if (focused_ || !IsInteractable()) return;
    focused_ = true;
    caret_ = int(Length(text_));
    anchor_ = caret_;
    EventSystem::Select(node);
    EventSystem::GiveKeysTo(this);
    App::ShowKeyboard(!readOnly);
    Refresh();
    ShowText();
}
void InputField::Unfocus() {
    if (!std::exchange(focused_, false)) return;
    const Pin pin(this);
    EventSystem::GiveKeysTo({});
    App::ShowKeyboard(false);
    anchor_ = caret_;
    Refresh();
    ShowText();
    ended(text_);
}
void InputField::OnEnable() {
    if (label_) label_->SetRich(false);
    ShowText();
    Selectable::OnEnable();
}
void InputField::OnDisable() {
    Unfocus();
    Selectable::OnDisable();
}
void InputField::OnDeselect() {
    Unfocus();
    Selectable::OnDeselect();
}
void InputField::OnSubmit() {
    Focus();
    held_ = Input::AnyKeyDown();
    next_ = never;
}
bool InputField::OnMove(Vec2 direction) { return focused_ || Selectable::OnMove(direction); }

// ---- Fingers --------------------------------------------------------------------------------------------------------------
int InputField::CharacterAt(Vec2 pixels) const {
    Vec2 local;
    if (!label_ || !label_->Rectangle()->ScreenToLocal(pixels, local)) return 0;
    return std::min(int(engine::CharacterAt(label_->Layout(), local - label_->TextCorner())), int(Length(text_)));
}
void InputField::OnPointerDown(PointerEvent& e) {
    Selectable::OnPointerDown(e);
    if (focused_) MoveCaret(CharacterAt(e.position), Input::Key("LeftShift") || Input::Key("RightShift"));
}
void InputField::OnDrag(PointerEvent& e) { if (focused_) MoveCaret(CharacterAt(e.position), true); }
void InputField::OnPointerClick(PointerEvent& e) {
    if (!focused_) {
        Focus();
        MoveCaret(CharacterAt(e.position), false);
    } else if (e.clicks == 2) {
        MoveCaret(0, false);
        MoveCaret(int(Length(text_)), true);
    }
}

// ---- Keys -----------------------------------------------------------------------------------------------------------------
void InputField::OnUpdate() {
    const bool hasChosenIt = next_ == never && !held_.empty() && Input::Key(held_);      // that key types nothing, and sends nothing
    if (!focused_ || hasChosenIt) return;
    const bool shift = Input::Key("LeftShift") || Input::Key("RightShift"), control = Input::Key("LeftCtrl") || Input::Key("RightCtrl");
    if (!Input::typed.empty() && !readOnly && !control) Type(Input::typed);
    if (IsLeftWithController()) return Unfocus();
    const std::string pressed = Input::AnyKeyDown();
    if (!pressed.empty()) {
        held_ = pressed;
        next_ = Time::real + 0.4;
        Command(pressed, shift, control);
    } else if (!held_.empty() && !Input::Key(held_)) {
        held_.clear();
    } else if (!held_.empty() && Time::real >= next_) {
        next_ = Time::real + 0.04;
        Command(held_, shift, control);
    }
    if (focused_ && Time::real >= blink_) {
        blink_ = Time::real + 0.5;
        caretShows_ = !caretShows_;
        ShowCaret();
    }
}
void InputField::MoveCaret(int to, bool select) {
    caret_ = std::clamp(to, 0, int(Length(text_)));
    if (!select) anchor_ = caret_;
    ShowText();
}
void InputField::Command(std::string_view key, bool shift, bool control) {
    const int length = int(Length(text_));
    const bool selected = caret_ != anchor_;
    const std::string chosen = Part(text_, size_t(std::min(caret_, anchor_)), size_t(std::abs(caret_ - anchor_)));
    auto line = [&](float way) {                      // the same place, one line up or down
        const TextLayout& l = label_->Layout();
        MoveCaret(int(engine::CharacterAt(
                      l, CaretAt(l, uint32_t(caret_)) + Vec2(0, way * label_->ResolvedStyle().size * label_->ResolvedStyle().lineHeight))),
            shift);
    };
    if (key == "LeftArrow") MoveCaret(selected && !shift ? std::min(caret_, anchor_) : caret_ - 1, shift);
    else if (key == "RightArrow") MoveCaret(selected && !shift ? std::max(caret_, anchor_) : caret_ + 1, shift);
    else if (key == "Home") MoveCaret(0, shift);
    else if (key == "End") MoveCaret(length, shift);
    else if (key == "UpArrow" && multiLine && label_) line(1);
    else if (key == "DownArrow" && multiLine && label_) line(-1);
    else if (control && key == "A") { anchor_ = 0; MoveCaret(length, true); }
    else if (control && key == "C" && selected && contentType != Content::Password) App::SetClipboard(chosen);
    else if (key == "Escape") Unfocus();
    else if ((key == "Return" || key == "KeypadEnter") && !multiLine) {
        const Pin pin(this);
        Unfocus();
        submitted(text_);
    }
    if (readOnly || !focused_) return;
    if (key == "Backspace" || key == "Delete") {
        if (!selected) anchor_ = std::clamp(caret_ + (key == "Delete" ? 1 : -1), 0, length);
        Replace({});
    } else if ((key == "Return" || key == "KeypadEnter") && multiLine) Type("\n");
    else if (control && key == "V") Type(App::Clipboard());
    else if (control && key == "X" && selected && contentType != Content::Password) { App::SetClipboard(chosen); Replace({}); }
}

// ---- What it shows ----------------------------------------------------------------------------------------------------------
void InputField::ShowText() {
    std::string shown = text_;
    if (contentType == Content::Password) { shown.clear(); for (size_t i = Length(text_); i--;) shown += "•"; }
    if (label_) label_->SetText(shown);
    if (placeholder_) placeholder_->node->SetActive(text_.empty());
    caretShows_ = true;
    blink_ = Time::real + 0.5;
    ShowCaret();
}
void InputField::ShowCaret() {
    if (!marks_ || !label_) return;
    marks_->Clear();
    const TextLayout& layout = label_->Layout();
    const TextStyle style = label_->ResolvedStyle();
    constexpr float caret = 3;                        // units wide
    auto place = [&](int character) { return label_->TextCorner() + CaretAt(layout, uint32_t(character)); };
    if (!multiLine) {                                 // a long text begins left of the field, so that the caret stays in sight
        const Rect all = label_->Rectangle()->LocalRect();
        const float now = label_->Rectangle()->OffsetMin().x, room = all.Width() + now;
        const float at = place(focused_ ? caret_ : 0).x - all.min.x, end = place(int(Length(text_))).x - all.min.x + caret;
        const float least = std::min(0.0f, room - end), shown = std::max(-at, std::min(now, room - caret - at));
        // Its right edge stays: what lies outside with all of its rectangle isn't drawn.
        for (auto& r : {label_->Rectangle(), marks_->Rectangle()})
            r->SetOffsets({std::clamp(shown, least, 0.0f), r->OffsetMin().y}, r->OffsetMax());
    }
    if (!focused_) return;
    const float low = -style.size * 0.25f, high = style.size * 0.95f;
    auto block = [&](Vec2 from, float to, Color color) {
        marks_->Shape({{from.x, from.y + low}, {from.x, from.y + high}, {to, from.y + high}, {to, from.y + low}}, color);
    };
    const int first = std::min(caret_, anchor_), last = std::max(caret_, anchor_);
    for (auto& line : layout.lines) {
        const int start = std::max(first, int(line.firstCharacter)), end = std::min(last, int(line.firstCharacter + line.characters));
        if (start < end)
            block(place(start), start == end ? place(start).x : label_->TextCorner().x + CaretAt(layout, uint32_t(end)).x,
                Color("cyan").WithAlpha(0.35f));
    }
    if (caretShows_ && !readOnly) block(place(caret_), place(caret_).x + caret, Color("cyan"));
}

}  // namespace engine
