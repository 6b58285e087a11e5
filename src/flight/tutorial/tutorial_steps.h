#pragma once
#include "flight/tutorial/tutorial_actions.h"

namespace game {

// One thing to learn: it begins, is asked each frame, and ends. A step with an id is told to the server, so that nobody learns it twice.
class ITutorialStep {
public:
    virtual ~ITutorialStep() = default;
    std::string Id;
    std::shared_ptr<ITutorialAction> TutorialAction;                     // none: it never ends by itself
    std::function<void()> OnEnter, OnTick, OnExit;
    bool IsFinished = false;

    virtual void Enter();
    virtual void Tick();
    virtual void Exit();

protected:
    void AskAction();
    void SetTutorialStepCompleted();
    static void Call(const std::function<void()>& what) { if (what) what(); }
};

// Goes through them, one a frame at most.
class TutorialStepper {
public:
    using Steps = std::vector<std::shared_ptr<ITutorialStep>>;
    explicit TutorialStepper(Steps steps) : m_steps(std::move(steps)) {}
    void StartTutorial();
    void Tick();
    void TakeNextStep();
    void AddStep(std::shared_ptr<ITutorialStep> step) { m_steps.push_back(std::move(step)); }    // also while it runs
    const std::shared_ptr<ITutorialStep>& CurrentStep() const { return m_currentStep; }          // none before the start and after the end
    bool IsFinished = false;
private:
    Steps m_steps;
    std::shared_ptr<ITutorialStep> m_currentStep;
    size_t m_currentStepIndex = 0;
};

class TutorialStepGyro : public ITutorialStep {
public:
    using Action = std::shared_ptr<ITutorialAction>;
    using Then = std::function<void()>;
    TutorialStepGyro(Action action, Then onEnter = {}, Then onExit = {}) :
        TutorialStepGyro("", std::move(action), std::move(onEnter), std::move(onExit)) {}
    TutorialStepGyro(std::string id, Action action, Then onEnter = {}, Then onExit = {});
};
// It explains itself: fillInfo shows the tip of its id.
class TutorialStepInformation : public TutorialStepGyro {
public:
    using FillInfo = std::function<void(const std::string&)>;
    TutorialStepInformation(FillInfo fillInfo, std::string id, Action action, Then onEnter = {}, Then onExit = {})
        : TutorialStepGyro(std::move(id), std::move(action), std::move(onEnter), std::move(onExit)), m_fillInfo(std::move(fillInfo)) {}
    void Enter() override;
protected:
    FillInfo m_fillInfo;
};
// Roll to whichever side; and now to the other one.
class TutorialRollAircraftStep : public TutorialStepInformation {
public:
    static constexpr float ROTATION_GOAL = 12;
    static constexpr const char *TILT_LEFT_ID = "TutorialGyro_TiltLeft", *TILT_RIGHT_ID = "TutorialGyro_TiltRight";
    TutorialRollAircraftStep(FillInfo fillInfo, Then onExit, Ref<Aircraft> aircraft);
    void Enter() override;
    void Tick() override;
private:
    void Opposite(bool turnLeft);
    std::function<float()> m_axisValue;
    Then m_onExit;
    TutorialStepper m_stepper;
};

}  // namespace game
