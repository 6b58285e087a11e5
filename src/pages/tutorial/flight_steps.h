#pragma once
#include "career/session_menu_value.h"
#include "pages/tutorial/tutorial_step.h"

namespace game {

// The flight that the player has just begun: the tutorial is there again over its debrief, to praise or to comfort him. Who failed flies
// again.
class TutorialStepWaitMissionEnd : public TutorialStep {
public:
    void Init() override;
protected:
    void OnExecute() override;
    void OnUpdate() override;
private:
    void OnMissionEnd(bool success);
    void ShowAd(bool failure) const;
    void Leave();
    void Restart();
    void End();
    Ref<TutorialSubSteps> m_succesSubSteps, m_failureSubSteps;
    ComingFromScene m_destinationPage = ComingFromScene::MENU;           // where the menu opens then
    bool m_restartOnFailure = true;
    FIELDS(m_succesSubSteps, m_failureSubSteps, m_destinationPage, m_restartOnFailure)
    bool m_waiting = false;
    double m_inMenuSince = 0;                          // real time
};

// A training mission, from the menu and back.
class TutorialStepMission : public TutorialStep {
    void OnExecute() override;
    Task<> Fly();
    void OnMissionEnd(const std::string& words);
    int m_tutorialID = 0;
    std::string m_aircraftID, m_successDebriefDialogueKey, m_failDebriefDialogueKey;
    int m_debriefCharID = 0;
    FIELDS(m_tutorialID, m_aircraftID, m_successDebriefDialogueKey, m_failDebriefDialogueKey, m_debriefCharID)
};

}  // namespace game
