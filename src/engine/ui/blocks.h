#pragma once
#include "engine/ui/widgets.h"

namespace engine {

// What the shared blocks of content/UI/Blocks can do beyond the widgets they are made of.

// The words and the icon of a block, so that a page gives them in one place: {"type": "Caption", "text": "Fly", "icon": "airplane"}.
class Caption : public Component {
public:
    void SetText(std::string text);                                      // what is empty takes no room
    void SetIcon(std::string name);
    const std::string& Text() const { return text_; }
protected:
    void OnCreate() override;
private:
    void Fit();
    std::string text_, icon_;
    Ref<Label> label_;
    Ref<Icon> picture_;
    bool iconGivesWay_ = false;                                          // before the text wraps or shrinks
    FIELDS(text_, icon_, label_, picture_, iconGivesWay_)
};

// How far something is: a bar that fills, and its number. Its colour goes by the value.
class ProgressBar : public Component {
public:
    struct Band { float from = 0; std::string look; FIELDS(from, look) };
    float Value() const { return value_; }
    void SetValue(float value, float seconds = 0);                       // counts there; the guide's time is 0.6
    void SetRange(float min, float max);
    void SetLook(const std::string& look) { bands_ = {{0, look}}, Show(shown_); }        // of its fill, however full it is
protected:
    void OnEnable() override;
private:
    void Show(float shown);
    float value_ = 0, min_ = 0, max_ = 1;
    std::vector<Band> bands_;                                            // from the lowest on
    Ref<Box> fill_;
    Ref<Label> number_;
    std::string format_ = "{0:0}";
    float shown_ = 0;
    FIELDS(value_, min_, max_, bands_, fill_, number_, format_)
};

// Difficulty, rating, loading: as many of the windows below it are lit.
class CabinWindows : public Component {
public:
    int Lit() const { return lit_; }
    void SetLit(int count) { SetLit(count, light_); }
    void SetLit(int count, std::string look);
protected:
    void OnEnable() override { SetLit(lit_); }
private:
    int lit_ = 0;
    std::string light_ = "window.lit";                 // how those look
    FIELDS(lit_, light_)
};

// What is left of a time: amber below five minutes, red in the last one, then it is ready.
class TimerText : public Component {
public:
    void SetSeconds(double seconds);
    static std::string Write(int64_t seconds);                           // "2:40:00", "04:12"
    static void Tint(Graphic& text, int64_t seconds);                    // above five minutes it keeps the colour that suits it
protected:
    void OnEnable() override { SetSeconds(seconds_); }
private:
    double seconds_ = 0;
    std::string icon_ = "clock", ready_;                         // the word for it; empty: the number stays
    Ref<Label> label_;
    Ref<Icon> picture_;
    FIELDS(seconds_, icon_, ready_, label_, picture_)
};

// How many things are new. Nobody sees a 0.
class CountBadge : public Component {
public:
    void SetCount(int count);                                            // above 99 it is "99+"
protected:
    void OnCreate() override { SetCount(count_); }
private:
    int count_ = 0;
    Ref<Label> label_;
    Ref<Node> shown;
    FIELDS(count_, label_, shown)
};

// One of a few values, between two arrows.
class Selector : public Component {
public:
    const std::vector<std::string>& Options() const { return options_; }
    void SetOptions(std::vector<std::string> options);
    int Value() const { return value_; }
    void SetValue(int value);                                            // raises `changed` when it changes
    void SetValueSilently(int value);
    Event<int> changed;
protected:
    void OnEnable() override;
private:
    void Before() { SetValue(value_ - 1); }
    void After() { SetValue(value_ + 1); }
    std::vector<std::string> options_;
    int value_ = 0;
    Ref<Label> label_;
    Ref<Button> previous_, next_;
    FIELDS(options_, value_, label_, previous_, next_)
};

// A round handle that is turned: up, or to the right, is more.
class Knob : public Selectable, public IPotentialDrag, public IDrag {
public:
    float Value() const { return value_; }
    void SetValue(float value);                                          // raises `changed` when it changes
    void SetValueSilently(float value);
    Event<float> changed;
    void OnPotentialDrag(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    bool OnMove(Vec2 direction) override;
protected:
    void OnEnable() override;
    void Show(State state, Animate animate) override;
    bool HeldUntilRelease() const override { return true; }
private:
    void Place();
    float value_ = 0, min_ = 0, max_ = 1, step_ = 0;                     // step 0: any value
    float sweep_ = 270;                                                  // degrees from the lowest to the highest value
    Ref<RectTransform> pointer_;
    Ref<Drawing> ticks_;
    Ref<Label> number_;
    std::string format_ = "{0:0}";
    float start_ = 0;                                                    // value when the drag began
    FIELDS(value_, min_, max_, step_, sweep_, pointer_, ticks_, number_, format_)
};

}  // namespace engine
