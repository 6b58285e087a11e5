#pragma once
#include "pages/tutorial/tutorial_step.h"
#include "world/airports/rw_airport.h"

namespace game {

// Steps that wait for something, and end with it.

class TutorialStepWaitSeconds : public TutorialStep {
    void OnExecute() override;
    float m_secondsToWait = 0;                         // real time
    FIELDS(m_secondsToWait)
};

// Until no page comes or goes any more.
class TutorialStepWaitForUIIdle : public TutorialStep { void OnExecute() override; };

// Until that content has come or gone.
class TutorialStepWaitForContentTransition : public TutorialStep {
    void OnExecute() override;
    std::string m_contentName;
    FIELDS(m_contentName)
};

// Until something is ready of which the game reminds the player, such as an exam.
class TutorialStepWaitForOperation : public TutorialStep { void OnExecute() override; };

// Until a flight of the list shows all about itself.
class TutorialStepWaitExpandEnd : public TutorialStep { void OnExecute() override; };

// Until he opens the list of an airport that the chosen airplane flies from.
class TutorialStepWaitAirportSelection : public TutorialStep {
    void OnExecute() override;
    void Selected(const std::shared_ptr<RW_Airport>& airport);
};

// Until the airplane stands in the hangar.
class TutorialStepWairForAircraftLoad : public TutorialStep { void OnExecute() override; };

// Until the debrief has counted all that a flight has earned.
class TutorialStepWaitDebriefAnimation : public TutorialStep { void OnExecute() override; };

}  // namespace game
