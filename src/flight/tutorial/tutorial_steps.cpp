#include "flight/tutorial/tutorial_steps.h"

#include "aircraft/aircraft.h"
#include "backend/client/server_playfab.h"
#include "backend/client/tutorial_api.h"
#include "foundation/logger.h"

namespace game {

void ITutorialStep::Enter() { Call(OnEnter); }
void ITutorialStep::AskAction() { if (TutorialAction) IsFinished = TutorialAction->DoAction() || IsFinished; }
void ITutorialStep::Tick() {
    Call(OnTick);
    AskAction();
}
void ITutorialStep::Exit() {
    SetTutorialStepCompleted();
    Call(OnExit);
}
// The lesson goes on whatever the server says.
void ITutorialStep::SetTutorialStepCompleted() {
    auto server = ServerPlayFab::current();
    if (Id.empty() || !server || !server->tutorialAPI) return;
    server->tutorialAPI->SetTutorialStepCompleted("TutorialGyro", Id,
        {nullptr, [id = Id](auto&) { LogVerbose(typeid(ITutorialStep), "Success SetTutorialStepCompleted stepId: " + id); }},
        {nullptr, [](auto& error) { LogError("Error SetTutorialStepCompleted: " + std::string(error.what())); }});
}

void TutorialStepper::StartTutorial() {
    if (_steps.empty()) { IsFinished = true; return; }
    _currentStepIndex = 0;
    _currentStep = _steps.front();
    _currentStep->Enter();
}
void TutorialStepper::Tick() {
    if (!_currentStep) return;
    _currentStep->Tick();
    if (_currentStep->IsFinished) TakeNextStep();
}
void TutorialStepper::TakeNextStep() {
    if (_currentStep) _currentStep->Exit();
    if (++_currentStepIndex < _steps.size()) {
        _currentStep = _steps[_currentStepIndex];
        _currentStep->Enter();
    } else {
        _currentStep = nullptr;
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
    TutorialStepGyro::Enter();
    if (_fillInfo) _fillInfo(Id);
}

TutorialRollAircraftStep::TutorialRollAircraftStep(FillInfo fillInfo, Then onExit, Ref<Aircraft> aircraft) :
    TutorialStepInformation(std::move(fillInfo), "", nullptr, {}, onExit),
    _axisValue([aircraft] { return aircraft ? aircraft->AsseH() : 0; }),
    _onExit(std::move(onExit)),
    _stepper({std::make_shared<TutorialStepInformation>(_fillInfo, "TutorialGyro_RollRotation",
        std::make_shared<AircraftRollDetectionTutorialAction>(_axisValue, ROTATION_GOAL, [this](bool turnLeft) { Opposite(turnLeft); }),
        Then(), _onExit)}) {}
void TutorialRollAircraftStep::Opposite(bool turnLeft) {
    _stepper.AddStep(std::make_shared<TutorialStepGyro>(std::make_shared<WaitForSecondsTutorialAction>(1.f)));
    _stepper.AddStep(std::make_shared<TutorialStepInformation>(_fillInfo, turnLeft ? TILT_LEFT_ID : TILT_RIGHT_ID,
        std::make_shared<AircraftTiltDetectionTutorialAction>(_axisValue, turnLeft ? -ROTATION_GOAL : ROTATION_GOAL), Then(), _onExit));
}
void TutorialRollAircraftStep::Enter() {
    TutorialStepInformation::Enter();
    _stepper.StartTutorial();
}
void TutorialRollAircraftStep::Tick() {
    _stepper.Tick();
    IsFinished = IsFinished || _stepper.IsFinished;
}

}  // namespace game
