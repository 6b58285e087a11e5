/*
 * Declares the parts of a lesson that live in a scene: its texts, the box that shows them, steps
 * placed as components, and moving pictures. A manager derived from TutorialStepperManager builds
 * a stepper, and the frame update of the base drives it. Steps and the box share the same kind of
 * tip animation, so how a tip appears can be exchanged without touching either. What FIELDS lists
 * belongs to the stored data; the other members arise while the lesson runs.
 */
#pragma once
#include "engine/motion/tween.h"
#include "flight/tutorial/tutorial_steps.h"

namespace engine {
// Declared only, since this header merely holds references to them; the source file includes the
// real types.
class CanvasGroup;
class Graphic;
class Label;
class RectTransform;
}

namespace game {

// ---- Tips -------------------------------------------------------------------------------------------------------------------------------
struct TutorialInformationData {
    std::string Id, TranslationId, EnglishFallback;
    std::string VisualTip;                                               // a template that shows it moving; empty: none
    FIELDS(Id, TranslationId, EnglishFallback, VisualTip)
};
// content/Tutorials/TutorialGyro.json
class TutorialSequence : public DataAsset {
public:
    const TutorialInformationData* GetDataFromId(const std::string& id) const;       // null: there is no such tip
private:
    std::vector<TutorialInformationData> m_tutorialDatas;
    FIELDS(m_tutorialDatas)
};

// How a tip comes and goes.
class SceneTipAnimation : public Component {
public:
    // Both may be called while the other is still under way, so an implementation has to cope with
    // being turned round halfway.
    virtual void Display() = 0;
    virtual void Hide() = 0;
};
class FadeInOutTipAnimation : public SceneTipAnimation {
public:
    void Display() override;
    void Hide() override;
private:
    Tween Fade(float alpha);
    Ref<CanvasGroup> m_canvasGroup;
    float m_fadeDuration = 0.24f;                                        // seconds
    bool m_workAlsoOnPause = true;
    // The running fade, kept so that the next one can stop it.
    Tween m_fade;
    FIELDS(m_canvasGroup, m_fadeDuration, m_workAlsoOnPause)
};

// The box with a text, and perhaps a picture below it.
class TutorialSceneTip : public Component {
public:
    void DisplayInformation(const TutorialInformationData& data);
    // Changes text and picture only; a hidden box stays hidden. DisplayInformation shows it as
    // well.
    void SetTipInformation(const TutorialInformationData& data);
    void Display();
    void Hide();
private:
    void SetVisualTip(const std::string& picture);
    Ref<Label> m_tip;
    Ref<Node> m_visualTipHolder, m_separator;
    float m_initialTextBoxWidth = 640, m_cuttedTextBoxWidth = 460;       // without a picture, and beside one
    Ref<SceneTipAnimation> m_tipAnimation;
    // Made from the template of the current tip and destroyed when the next tip is set; null while
    // there is no picture.
    Ref<Node> m_currentVisualTip;
    FIELDS(m_tip, m_visualTipHolder, m_separator, m_initialTextBoxWidth, m_cuttedTextBoxWidth, m_tipAnimation)
};

// ---- Steps that stand in a scene --------------------------------------------------------------------------------------------------------
class TutorialStepScene : public Component, public ITutorialStep {
public:
    // Call it before the step is entered, since Enter already uses the callback. It replaces
    // action and callbacks together, so an empty argument clears what was there.
    void Init(std::shared_ptr<ITutorialAction> action, std::function<void()> onEnter, std::function<void()> onExit);
    void Enter() override;
    // Unlike the base step it doesn't call OnTick.
    void Tick() override { AskAction(); }
    void Exit() override;
protected:
    // The id is stored under m_id and copied here to the member that is reported on Exit. A
    // derived step with an OnCreate of its own has to call this one, or its id stays empty and
    // nothing is reported.
    void OnCreate() override { ITutorialStep::Id = m_id; }
private:
    std::string m_id;
    Ref<SceneTipAnimation> m_tipToDisplay;
    FIELDS(m_id, m_tipToDisplay)
};
class ButtonClickTutorialStep : public TutorialStepScene {
public:
    void Enter() override;
private:
    Ref<Button> m_button;
    FIELDS(BASE(TutorialStepScene), m_button)
};

// Plays a lesson in its scene.
class TutorialStepperManager : public Component {
public:
    // A derived manager fills m_tutorialStepper here and starts it; the base has no steps to play.
    virtual void StartTutorial() {}
protected:
    void OnUpdate() override { if (m_tutorialStepper) m_tutorialStepper->Tick(); }
    std::unique_ptr<TutorialStepper> m_tutorialStepper;                   // none until it starts
};

// ---- Pictures that move -----------------------------------------------------------------------------------------------------------------
// Something is turned to and fro.
class LeftRightAnimation : public Component {
protected:
    void OnCreate() override;
    // Pausing keeps the place, so a picture that is shown again goes on from where it stood.
    void OnEnable() override { m_turn.Resume(); }
    void OnDisable() override { m_turn.Pause(); }
    // The tween repeats without end and its function uses this component, so it must not outlive
    // it.
    void OnDestroy() override { m_turn.Kill(); }
private:
    Ref<Node> m_image;
    // With these values it turns 30 degrees in 0.8 s, and is back where it began after 1.6 s.
    float m_stepDuration = 0.8f, m_firstRotationAngle = -15, m_secondRotationAngle = 15;         // seconds, degrees
    Tween m_turn;
    FIELDS(m_image, m_stepDuration, m_firstRotationAngle, m_secondRotationAngle)
};
// One picture becomes another one and comes back.
class TiltAnimation : public Component {
protected:
    void OnCreate() override;
    void OnEnable() override { m_change.Resume(); }
    void OnDisable() override { m_change.Pause(); }
    void OnDestroy() override { m_change.Kill(); }
private:
    Ref<Graphic> m_image, m_imageTransparent;
    // Seconds for one way; there and back takes twice as long.
    float m_stepDuration = 0.8f;
    Tween m_change;
    FIELDS(m_image, m_imageTransparent, m_stepDuration)
};

}  // namespace game
