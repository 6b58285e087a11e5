#pragma once
#include "ui/ui_content.h"
#include "ui/ui_messages.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

class TutorialContent;

// What one step of a tutorial does. A step is a template; several of these on it run side by side, and the first that is done ends it.
class TutorialStep : public Component {
public:
    void Execute(TutorialContent& content, Callback<> completed);
protected:
    virtual void OnExecute() = 0;
    Callback<> StepCompleted;
    Ref<TutorialContent> m_tutorial;
private:
    std::string m_stepName;                           // for reports of what players do
    float m_executeAfterSecs = 0;                     // real time
    FIELDS(m_stepName, m_executeAfterSecs)
};

// Somebody says something.
class TutorialStepDialogue : public TutorialStep {
protected:
    void OnExecute() override;
    void OnDestroy() override;
private:
    std::string m_dialogueKey;
    Dialogue::CharacterSide m_side = Dialogue::CharacterSide::RIGHT;
    int m_dialogWidth = -1;                           // canvas units; -1: as the words need
    bool m_completeStepWithDialogueEnd = true;        // else the words stay, and a tap does not end them
    FIELDS(m_dialogueKey, m_side, m_dialogWidth, m_completeStepWithDialogueEnd)
    Ref<UIContent> m_dialogue;
};

// A hand shows a key: only that can be tapped, and does what it always does.
class TutorialStepButtonClick : public TutorialStep {
public:
    // "WorldMapContent/Toggle": a page, and a node anywhere in it. The button is there, or below.
    std::string buttonName;
    FIELDS(buttonName)
protected:
    void OnExecute() override;
    void OnUpdate() override;
    void OnDestroy() override;
private:
    void OnAreaClick();
    Ref<Node> Area() const;
    Ref<Button> m_target;
    Ref<Canvas> m_addedCanvas;                        // lifts the key above the dark
};

// Leads through something new, step by step, while the rest of the page is dark. The steps are the templates of a folder of content/Tutorials.
//     TutorialContent::Start("ChallengeButtonTutorial", {this, &Page::Next});
class TutorialContent : public UIContent {
public:
    static Ref<TutorialContent> Start(const std::string& name, Callback<> ended);
    Event<> TutorialEnd;                              // all steps are done, or skipped
    const Ref<Node>& Area() const { return m_area; }  // around the key that a hand shows

    void ContentDidLoad() override;
    void ContentWillBeUnloaded() override;

protected:
    void ContentWillAppear() override;
    void ContentWillDisappear() override;

private:
    void ExecuteCurrStep();
    void OnStepEnd(int index);
    void End();                                       // also for who skips the rest
    std::vector<std::string> m_tutorialSteps;         // templates
    int m_stepIdx = -1;
    Ref<Node> m_current;
    Ref<Node> m_area;
    FIELDS(m_area)
    METHODS(End)
};

}  // namespace game
