#pragma once
#include "engine/engine.h"
#include "engine/ui/events.h"
#include "flight/overlay/single_control_manager_hider.h"

namespace engine {
class Box;
class CanvasGroup;
}

namespace game {

// A control of the cockpit on the screen: it has its place on phones and tablets, steps back while nobody touches it, and a script can
// point the player at it:
//     Manager::instance->getControl("0_Throttle")->Evidence("up");
// What it sets is the work of the widgets beside it, which hear its messages ("OnSwitch", "OnSelectionChange").
class SingleControlManager : public Component, public IPointerDown, public IPointerUp, public ISized {
public:
    INNER_ENUM(Side, BottomLeft, Left, TopLeft, Top, TopRight, Right, BottomRight, Bottom, Center, BetweenOrizontal, BetweenVertical)
    INNER_ENUM(ShowState, Dynamics, Evidence, Solid, Sustain)
    static constexpr float WIDGET_CAMERA_HEIGHT = 768;                   // units of the screen's height, for places and sizes here

    bool ForceShow = false;                                              // never steps back
    bool Inizialized = false;
    bool evidenceNeverEnd = true;                                        // else the hint ends by itself, after these seconds:
    float timeDurationOfEvidence = 2;

    // Points at a part of it: the child of that name ("up", "gear"), by tapping on it when it begins with "click".
    void Evidence(const std::string& verb);
    void StopEvidence();
    const std::string& ShownVerb() const { return m_evidenceVerb; }      // the last one

    bool ControlsDisabled() const { return m_controlsDisabled; }
    void SetControlsDisabled(bool disabled);
    virtual void setIsControlEnabled(bool enabled);                      // takes touches
    virtual void OnPress(bool pressed);                                  // by a finger, or by keys in its place
    bool isCurrentlyPressed = false;

    ShowState showState = ShowState::Dynamics;
    float getVisibilityRatio() const { return (m_currentAlpha - m_alphaOffAmount) / (1 - m_alphaOffAmount); } // 0 idle, 1 all there

    virtual Vec2 getTargetSize();                                        // on the screen
    float getScaleRatio();                                               // of its template, there
    Vec2 SizeOnScreen() override { return getTargetSize() * getScaleRatio(); }
    Vec3 getTargetPos();                                                 // of its bound widget's pivot, from the middle of the screen
    virtual void SetupPositionAndScale();
    virtual Ref<RectTransform> getBoundWidget();                         // what has its size: the child "Background", or itself

    void OnPointerDown(PointerEvent&) override { OnPress(true); }
    void OnPointerUp(PointerEvent&) override { OnPress(false); }

protected:
    virtual bool LightsPlate() const { return true; }                    // the hint outlines the plate that it stands on
    virtual void showEvidenceVerb(const std::string& verb);
    virtual void setEvidence(float evidence, const std::string& verb);   // 0 to 1: pulses
    virtual void hideEvidenceVerb(const std::string& verb);
    virtual void setAlpha(float alpha);                                  // needs a CanvasGroup beside it
    void setSpriteForClickSimulation(const Ref<Node>& finger, bool isUp);
    void ManageShowState();
    void SetupShowState();
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override { ManageShowState(); }
    static void SetAlphaOf(const Ref<Node>& node, float alpha);

    Ref<Node> evidenceWidgetTarget;

private:
    struct Area { Vec2 center, half; float depth; };
    Area AreaOf(SingleControlManager& control);
    void ShowCue(bool show);

    bool m_manageSizeAndPos = true;
    Side m_side = Side::BottomLeft;
    Ref<SingleControlManager> m_relativeTo, m_relativeFrom, m_ProportionalHeight;    // beside, between, as large as
    Vec2 m_phonePosition{0}, m_tabletPosition{0};                        // from there, in its own units
    float m_phoneHeight = 0.3f, m_tabletHeight = 0.5f;                   // parts of the screen's
    float m_alphaOffAmount = 0.3f, m_timeForAlphaIn = 0.1f, m_timeForAlphaOut = 0.4f, m_sustainTime = 0.5f; // seconds
    float m_timeForPulseOnEvidence = 0.25f, m_minPulseValueOnEvidence = 0;
    bool m_startDisabled = false, m_controlsDisabled = false, m_isClickEvidence = false;
    double m_sustainEndTime = 0, m_timeOfLastEvidenceStart = 0;          // real time
    float m_currentAlphaTarget = 0, m_currentAlpha = 0;
    std::string m_evidenceVerb;
    Ref<Box> m_cue;                                                      // the plate that it stands on
    FIELDS(m_manageSizeAndPos, m_side, m_relativeTo, m_relativeFrom, m_ProportionalHeight, m_phonePosition, m_tabletPosition,
        m_phoneHeight, m_tabletHeight, ForceShow, m_alphaOffAmount, m_timeForAlphaIn, m_timeForAlphaOut, m_sustainTime, evidenceNeverEnd,
        timeDurationOfEvidence, m_timeForPulseOnEvidence, m_minPulseValueOnEvidence, m_startDisabled)
    METHODS(OnPress, Evidence, StopEvidence)
};

}  // namespace game
