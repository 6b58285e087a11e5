#pragma once
#include "model/player_records.h"
#include "pages/tutorial/tutorial_step.h"
#include "ui/ui_content.h"

namespace game {

// Leads through something, step by step: the page is dark but for one key, a hand points to it, and somebody says why. The steps are the
// templates of a folder of content/Tutorials, in the order of their names.
//     TutorialContent::Start("ChallengeButtonTutorial", {this, &Page::Next});
// The main one leads a newcomer from the first touch to his first route. He can leave it at any moment, and comes back to where the server
// knows him to be.
class TutorialContent : public UIContent {
public:
    static constexpr const char *CHECKPOINT_ID = "tut_cpt", *CHECHPOINT_SOFT_CURR = "tut_cpt_scr", *CHECHPOINT_PREM_CURR = "tut_cpt_pcr",
                                // stored on the device: what was reached, and with how much
                                *CHECHPOINT_FLIGHTPOINTS = "tut_cpt_fp";
    static constexpr const char *CHECKPOINT1_NAME = "A1_L1", *CHECKPOINT2_NAME = "A1_L2", *CHECKPOINT3_NAME = "1ST_ACT";
    static constexpr const char* Legacy = "legacy";    // as the server knows the main one

    static Ref<TutorialContent> Start(const std::string& name, Callback<> ended);        // a short one
    static Ref<TutorialContent> StartMain(Callback<> ended);
    static void ClearPPrefs();
    static bool IsAnyCheckpointReached() { return !Preferences::GetString(CHECKPOINT_ID).empty(); }

    Event<> StepEndOneShot;                            // for `Once`: the step that runs now
    Event<> TutorialEnd;                               // all steps are done, or skipped
    const Ref<Node>& Area() const { return m_area; }   // around the key that a hand shows
    int currStepIdx() const { return m_stepIdx; }
    int lastStepIdx() const { return m_lastStepIdx; }

    void SetLockInput(bool lockInput);                 // nothing can be tapped but what is lit
    void DarkBGFade(bool activateDarkBG);
    void SetBackground(const TutorialStep& step);
    enum class Canvas { OfMenu, OverAll };
    void MoveTo(Canvas canvas);                        // over all it outlives a flight's scene
    int SortingOrder() const;                          // of its canvas
    void Resume();                                     // from where the server knows him to be
    void OnSkipTutorialPressed();

    void ContentDidLoad() override;
    void ContentWillBeUnloaded() override;

    // What the server knows of a newcomer, and which of the eight points that means.
    struct ServerProgress {
        bool A1L1Completed = false, A1L2Bought = false, A1L2Waiting = false, A1L2Completed = false;
        bool FirstContractActive = false, FirstContractFlown = false, FirstActivityReached = false;
    };
    INNER_ENUM(ResumePoint, Start, AfterA1L1Exam, A1L2Waiting, A1L2Exam, AfterA1L2Exam, FirstContractActive, FirstContractFlown,
        FirstContractCollected)
    static ServerProgress GetServerProgress();
    static ResumePoint GetResumePoint(const ServerProgress& progress);

protected:
    void ContentWillAppear() override;
    void ContentWillDisappear() override;

private:
    void LoadSteps(const std::string& name);
    void StartFirstStep();
    void ExecuteCurrStep();
    bool SpeakBefore(const TutorialStep& step);        // the words before it; false: there are none, or he has heard them
    void MakeStep();
    void OnStepEnd(int index);
    void CheckpointReached(const std::string& checkPointID);
    void ShowStartAd();
    void End();
    bool MustWait() const;                             // something is celebrated, or asked
    static void Report(const std::string& stepName);

    // Where to go on: tutorial_resume.cpp
    void CheckStartingCheckpoint();
    void ResumeFromCheckpoint(const std::string& checkPointID);
    bool ResumeFromStep(const std::string& stepName, int offset, const std::string& checkPointID);
    void InitializeForCheckpoint(const std::string& checkPointID);
    void ApplyFirstActivitySetup();

    std::vector<std::string> m_tutorialSteps;          // templates
    bool m_miniTutorial = true;
    int m_stepIdx = 0, m_lastStepIdx = -1;             // the next one; the last one whose end was heard
    std::vector<Ref<TutorialStep>> m_currentSteps;
    std::string m_spoken;
    bool m_ended = false;
    bool m_waitUIIdleBeforeFirstStep = false;

    Ref<Node> m_area, m_skipTutorial;
    Ref<Graphic> m_darkBG;
    FIELDS(m_area, m_skipTutorial, m_darkBG)
    METHODS(OnSkipTutorialPressed)
};

}  // namespace game
