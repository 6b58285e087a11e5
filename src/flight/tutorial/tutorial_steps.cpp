/*
 * Carries a lesson from step to step. The stepper enters a step, ticks it each frame and, once it
 * is finished, leaves it and enters the next. A step ends when its action says so or when
 * something else sets IsFinished; on leaving, one with an id is reported to the server. The roll
 * step is a step with a stepper inside, whose list grows once it is known which way he rolled.
 */
#include "flight/tutorial/tutorial_steps.h"

#include "aircraft/aircraft.h"
#include "backend/client/server_playfab.h"
#include "backend/client/tutorial_api.h"
#include "foundation/logger.h"

namespace game {

void ITutorialStep::Enter() { Call(OnEnter); }
// Once finished it stays finished, even if the action says no later or a click has set the flag.
// The action stands first in the condition, so it is asked in any case.
void ITutorialStep::AskAction() { if (TutorialAction) IsFinished = TutorialAction->DoAction() || IsFinished; }
void ITutorialStep::Tick() {
    Call(OnTick);
    AskAction();
}
// The report goes out before OnExit, which may end the lesson.
void ITutorialStep::Exit() {
    SetTutorialStepCompleted();
    Call(OnExit);
}
// The lesson goes on whatever the server says.
void ITutorialStep::SetTutorialStepCompleted() {
    auto server = ServerPlayFab::current();
    if (Id.empty() || !server || !server->tutorialAPI) return;
    // The answer comes later, when the step may be gone; so the callback has its own copy of the
    // id.
    server->tutorialAPI->SetTutorialStepCompleted("TutorialGyro", Id,
        {nullptr, [id = Id](auto&) { LogVerbose(typeid(ITutorialStep), "Success SetTutorialStepCompleted stepId: " + id); }},
        {nullptr, [](auto& error) { LogError("Error SetTutorialStepCompleted: " + std::string(error.what())); }});
}

void TutorialStepper::StartTutorial() {
    if (m_steps.empty()) { IsFinished = true; return; }
    m_currentStepIndex = 0;
    m_currentStep = m_steps.front();
    m_currentStep->Enter();
}
void TutorialStepper::Tick() {
    if (!m_currentStep) return;
    m_currentStep->Tick();
    // The next step is entered now but first asked on the following tick.
    if (m_currentStep->IsFinished) TakeNextStep();
}
void TutorialStepper::TakeNextStep() {
    if (m_currentStep) m_currentStep->Exit();
    // The size is read anew each time, so steps added meanwhile are reached too.
    if (++m_currentStepIndex < m_steps.size()) {
        m_currentStep = m_steps[m_currentStepIndex];
        m_currentStep->Enter();
    } else {
        m_currentStep = nullptr;
        IsFinished = true;
    }
}

TutorialStepGyro::TutorialStepGyro(std::string id, Action action, Then onEnter, Then onExit) {
    Id = std::move(id);
    TutorialAction = std::move(action);
    OnEnter = std::move(onEnter);
    OnExit = std::move(onExit);
}
void TutorialStepInformation::Enter() {
    // OnEnter runs before the tip is shown, so a button it switches on is there when the text
    // speaks of it.
    TutorialStepGyro::Enter();
    if (m_fillInfo) m_fillInfo(Id);
}

// It has no action itself; the inner stepper ends it. The first inner step uses m_axisValue and
// m_onExit, so both must stay declared before m_stepper.
TutorialRollAircraftStep::TutorialRollAircraftStep(FillInfo fillInfo, Then onExit, Ref<Aircraft> aircraft) :
    TutorialStepInformation(std::move(fillInfo), "", nullptr, {}, onExit),
    m_axisValue([aircraft] { return aircraft ? aircraft->AsseH() : 0; }),
    m_onExit(std::move(onExit)),
    m_stepper({std::make_shared<TutorialStepInformation>(m_fillInfo, "TutorialGyro_RollRotation",
        std::make_shared<AircraftRollDetectionTutorialAction>(m_axisValue, ROTATION_GOAL, [this](bool turnLeft) { Opposite(turnLeft); }),
        Then(), m_onExit)}) {}
// Called from inside the action of the running step, before the stepper looks for the next one;
// added later, these steps would find it already at its end. A roll summed to 12.3 gives turnLeft,
// and the goal is then -12.
void TutorialRollAircraftStep::Opposite(bool turnLeft) {
    m_stepper.AddStep(std::make_shared<TutorialStepGyro>(std::make_shared<WaitForSecondsTutorialAction>(1.f)));
    m_stepper.AddStep(std::make_shared<TutorialStepInformation>(m_fillInfo, turnLeft ? TILT_LEFT_ID : TILT_RIGHT_ID,
        std::make_shared<AircraftTiltDetectionTutorialAction>(m_axisValue, turnLeft ? -ROTATION_GOAL : ROTATION_GOAL), Then(), m_onExit));
}
void TutorialRollAircraftStep::Enter() {
    TutorialStepInformation::Enter();
    m_stepper.StartTutorial();
}
void TutorialRollAircraftStep::Tick() {
    m_stepper.Tick();
    // The end of the inner stepper becomes the end of this step, which the outer one then leaves.
    IsFinished = IsFinished || m_stepper.IsFinished;
}

}  // namespace game
