#pragma once
#include "engine/motion/curve.h"
#include "flight/controls/single_control_manager.h"

namespace engine { class Slider; class Toggle; }

namespace game {

// A lever on the screen. 0 is below or at the left, 1 at the other end; whoever it moves hears its slider.
class SingleControlManager_Slider : public SingleControlManager {
public:
    Ref<engine::Slider> slider;                                          // found here or below
    float getWidgetSlidePosition() const;
    void KeyCommand() { lastKeyCommand = Time::now; }                    // a key holds it: call it each frame

protected:
    void OnCreate() override;
    void showEvidenceVerb(const std::string& verb) override;             // "up", "down": arrows beside the handle
    void setEvidence(float evidence, const std::string& verb) override;
    void hideEvidenceVerb(const std::string& verb) override;
    // Glides there unless it is held. `within` is near enough.
    void SpringBack(float to, float velocity, float within);
    double lastKeyCommand = -1;
    METHODS(KeyCommand)

private:
    float m_evidenceArrowMoveAmount = 30;                                // units
    Ref<Node> m_upEvidenceWidget, m_downEvidenceWidget;
    Vec3 m_upOriginalPosition{0}, m_downOriginalPosition{0};
    FIELDS(m_evidenceArrowMoveAmount)
};

// Goes back by itself when it is let go: the rudder, the fuel pump.
class SingleControlManager_SliderAutoReturn : public SingleControlManager_Slider {
protected:
    void OnEnable() override;
    void OnUpdate() override;
private:
    float m_ReleasePosition = 0, m_ReturnVelocity = 5;                   // the second: parts of the way a second
    FIELDS(m_ReleasePosition, m_ReturnVelocity)
};

// Thrust. Above the release position it stays where it is left; below lie the reversers, from which it springs back. Pulled all the way
// down on the ground it takes the other engines' levers along.
class SingleControlManager_SliderZoneAutoReturn : public SingleControlManager_Slider {
public:
    float PrimaryZoneValue() const;                                      // thrust, 0 to 1
    void SetPrimaryZoneValue(float value);
    float SecondaryZoneValue() const;                                    // reverse, 0 to 1 at the bottom
    void CopyState(const SingleControlManager_SliderZoneAutoReturn& other);
protected:
    void OnUpdate() override;
private:
    float m_ReleasePosition = 0.2f, m_LinkedPosition = 0.025f, m_ReturnVelocity = 10;
    std::vector<Ref<SingleControlManager_SliderZoneAutoReturn>> m_linkedSlider;      // the other engines'
    bool m_linked = false, m_haveLinked = false;                         // another one holds it; it holds others
    FIELDS(m_ReleasePosition, m_LinkedPosition, m_ReturnVelocity, m_linkedSlider)
};

// What makes a brake lever brake. Disabled, it moves and does nothing.
class BrakeLever : public Component {};

// The brake lever and the gear's handle beside it.
class SingleControlManager_Slider_And_Switch : public SingleControlManager_Slider {
public:
    bool Checked() const { return m_checked; }                           // the gear's handle is down
    void SetChecked(bool checked);
    void OnSwitchClick();                                                // a tap on the handle
    void SwitchDrag() { OnSwitchClick(); }
protected:
    void OnCreate() override;
    void OnUpdate() override;
    void showEvidenceVerb(const std::string& verb) override;             // "brake", "gear"
    void setEvidence(float evidence, const std::string& verb) override;
    void hideEvidenceVerb(const std::string& verb) override;
private:
    void Flipped(bool on);
    float m_ReleasePosition = 0, m_ReturnVelocity = 10, m_evidenceArrowMoveAmount = 30;
    bool m_AutoReturn = true, m_startChecked = false, m_checked = true;
    Curve m_brakeCurve = Curve::Linear(0, 0, 1, 1);                      // how far the arrow is, in parts of its way
    double m_lastClickTime = -1;
    Ref<engine::Toggle> m_handle;
    Ref<Node> m_brakeEvidenceWidget, m_gearEvidenceWidget;
    Vec3 m_brakeEvidenceOriginalPosition{0};
    FIELDS(m_ReleasePosition, m_ReturnVelocity, m_AutoReturn, m_startChecked, m_evidenceArrowMoveAmount, m_brakeCurve, m_handle)
    METHODS(OnSwitchClick, SwitchDrag, KeyCommand)
};

}  // namespace game
