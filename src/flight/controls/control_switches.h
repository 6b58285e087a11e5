#pragma once
#include "flight/controls/single_control_manager.h"

namespace engine { class Toggle; }

namespace game {

// Acts while it is held: the starter, the fuel drain. Sends "OnSwitch" with what it is.
class SingleControlManager_Button : public SingleControlManager {
public:
    bool Checked() const { return m_checked; }
    void SetChecked(bool checked);
    void OnPress(bool pressed) override;
private:
    bool m_startChecked = false, m_checked = false;
protected:
    void OnCreate() override;
    FIELDS(m_startChecked)
    METHODS(OnPress)
};

// Stays up or down. Sends "OnSwitch" with what it is after a tap.
class SingleControlManager_Switch : public SingleControlManager {
public:
    bool Checked() const { return m_checked; }
    void SetChecked(bool checked);                                       // tells nobody
    void OnClick();                                                      // by a key
protected:
    void OnCreate() override;
private:
    void Flipped(bool on);
    bool m_StartChecked = false, m_checked = false;
    double m_lastClick = -1;
    Ref<engine::Toggle> m_toggle;
    FIELDS(m_StartChecked)
    METHODS(OnClick)
};

// Goes through a few places, and begins anew after the last one. Sends "OnSwitch" with the number of the place.
class SingleControlManager_RotatingSwitch : public SingleControlManager, public IPointerClick {
public:
    int CurrentIndex() const { return m_currentIndex; }
    void SetCurrentIndex(int index);
    void OnClick();
    void OnPointerClick(PointerEvent&) override { OnClick(); }
private:
    Ref<Node> m_RotorPivot;
    std::vector<float> m_Angles;                                         // degrees
    int m_currentIndex = 0;
    double m_nextEnableClick = 0;
    FIELDS(m_RotorPivot, m_Angles)
    METHODS(OnClick)
};

// One of three places, 0 to 2 from the top: which panel shows. Choose by a tap on its icon, or drag the handle. Sends "OnSelectionChange".
class SingleControlManager_Selector : public SingleControlManager, public IDrag, public IEndDrag {
public:
    static constexpr int NOSELECTION = -99;
    int SelectedIndex() const { return m_selectedIndex; }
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
    int m_SelectedIndexAtStart = 1, m_selectedIndex = -1;
    Ref<Node> m_handle, m_fingerWidget;                                  // on the chosen one; shows where to tap
    Ref<AudioSource> m_sound;
    FIELDS(m_SelectedIndexAtStart, m_handle)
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
    State m_lastState = State::Unknow;
    bool m_onEffect = false, m_lastOnEffect = false;
    bool m_pulled = false, m_warned = false;                             // by the finger that is still there; in this flight
    FIELDS(engineIndex)
    METHODS(OnClick, OnClose)
};

}  // namespace game
