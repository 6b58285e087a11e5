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
    float evidenceArrowMoveAmount = 30;                                  // units
    Ref<Node> upEvidenceWidget, downEvidenceWidget;
    Vec3 upOriginalPosition{0}, downOriginalPosition{0};
    FIELDS(evidenceArrowMoveAmount)
};

// Goes back by itself when it is let go: the rudder, the fuel pump.
class SingleControlManager_SliderAutoReturn : public SingleControlManager_Slider {
protected:
    void OnEnable() override;
    void OnUpdate() override;
private:
    float ReleasePosition = 0, ReturnVelocity = 5;                       // the second: parts of the way a second
    FIELDS(ReleasePosition, ReturnVelocity)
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
    float ReleasePosition = 0.2f, LinkedPosition = 0.025f, ReturnVelocity = 10;
    std::vector<Ref<SingleControlManager_SliderZoneAutoReturn>> linkedSlider;        // the other engines'
    bool linked = false, haveLinked = false;                             // another one holds it; it holds others
    FIELDS(ReleasePosition, LinkedPosition, ReturnVelocity, linkedSlider)
};

// What makes a brake lever brake. Disabled, it moves and does nothing.
class BrakeLever : public Component {};

// The brake lever and the gear's handle beside it.
class SingleControlManager_Slider_And_Switch : public SingleControlManager_Slider {
public:
    bool Checked() const { return _checked; }                            // the gear's handle is down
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
    float ReleasePosition = 0, ReturnVelocity = 10, evidenceArrowMoveAmount = 30;
    bool AutoReturn = true, startChecked = false, _checked = true;
    Curve brakeCurve = Curve::Linear(0, 0, 1, 1);                        // how far the arrow is, in parts of its way
    double lastClickTime = -1;
    Ref<engine::Toggle> handle;
    Ref<Node> brakeEvidenceWidget, gearEvidenceWidget;
    Vec3 brakeEvidenceOriginalPosition{0};
    FIELDS(ReleasePosition, ReturnVelocity, AutoReturn, startChecked, evidenceArrowMoveAmount, brakeCurve, handle)
    METHODS(OnSwitchClick, SwitchDrag, KeyCommand)
};

}  // namespace game
