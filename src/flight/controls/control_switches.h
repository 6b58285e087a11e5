#pragma once
#include "flight/controls/single_control_manager.h"

namespace engine { class Toggle; }

namespace game {

// Acts while it is held: the starter, the fuel drain. Sends "OnSwitch" with what it is.
class SingleControlManager_Button : public SingleControlManager {
public:
    bool Checked() const { return _checked; }
    void SetChecked(bool checked);
    void OnPress(bool pressed) override;
private:
    bool startChecked = false, _checked = false;
protected:
    void OnCreate() override;
    FIELDS(startChecked)
    METHODS(OnPress)
};

// Stays up or down. Sends "OnSwitch" with what it is after a tap.
class SingleControlManager_Switch : public SingleControlManager {
public:
    bool Checked() const { return _checked; }
    void SetChecked(bool checked);                                       // tells nobody
    void OnClick();                                                      // by a key
protected:
    void OnCreate() override;
private:
    void Flipped(bool on);
    bool StartChecked = false, _checked = false;
    double lastClick = -1;
    Ref<engine::Toggle> toggle;
    FIELDS(StartChecked)
    METHODS(OnClick)
};

// Goes through a few places, and begins anew after the last one. Sends "OnSwitch" with the number of the place.
class SingleControlManager_RotatingSwitch : public SingleControlManager, public IPointerClick {
public:
    int CurrentIndex() const { return _currentIndex; }
    void SetCurrentIndex(int index);
    void OnClick();
    void OnPointerClick(PointerEvent&) override { OnClick(); }
private:
    Ref<Node> RotorPivot;
    std::vector<float> Angles;                                           // degrees
    int _currentIndex = 0;
    double nextEnableClick = 0;
    FIELDS(RotorPivot, Angles)
    METHODS(OnClick)
};

// One of three places, 0 to 2 from the top: which panel shows. Choose by a tap on its icon, or drag the handle. Sends "OnSelectionChange".
class SingleControlManager_Selector : public SingleControlManager, public IDrag, public IEndDrag {
public:
    static constexpr int NOSELECTION = -99;
    int SelectedIndex() const { return _selectedIndex; }
    void SetSelectedIndex(int index);                                    // tells nobody
    void Select(int index);                                              // as the player does
    void OnDrag(PointerEvent& e) override;
    void OnEndDrag(PointerEvent& e) override { node->Send("OnSelectionChange"); }
protected:
    void OnCreate() override;
    void OnStart() override { PlaceHandle(); }                           // on a phone the places have moved by now
    void showEvidenceVerb(const std::string& verb) override;             // "Tut0" to "Tut2"
    void setEvidence(float evidence, const std::string& verb) override;
    void hideEvidenceVerb(const std::string& verb) override;
private:
    Ref<Node> Place(int index) const;
    void PlaceHandle();
    int SelectedIndexAtStart = 1, _selectedIndex = -1;
    Ref<Node> handle, fingerWidget;                                      // on the chosen one; shows where to tap
    Ref<AudioSource> sound;
    FIELDS(SelectedIndexAtStart, handle)
    METHODS(Select)
};

// The handle that floods an engine. Two taps lift it and pull it, so that none does it by mistake; who drags it down means it. It blinks
// while its engine burns. Over an engine that runs well the co-pilot holds his hand back, once.
class SingleControlManager_Fire : public SingleControlManager, public IPointerClick, public IDrag {
public:
    INNER_ENUM(State, Unknow, Closed, Open, Pressed)
    State state = State::Closed;
    int engineIndex = 0;
    void OnClick();
    void OnClose() { state = State::Closed; }
    void OnPress(bool pressed) override;
    void OnPointerClick(PointerEvent&) override { if (!m_pulled) OnClick(); }
    void OnDrag(PointerEvent& e) override;
protected:
    void OnUpdate() override;
private:
    bool Burns() const;
    bool IsHeldBack();
    void Show();
    State lastState = State::Unknow;
    bool onEffect = false, lastOnEffect = false;
    bool m_pulled = false, m_warned = false;                             // by the finger that is still there; in this flight
    FIELDS(engineIndex)
    METHODS(OnClick, OnClose)
};

}  // namespace game
