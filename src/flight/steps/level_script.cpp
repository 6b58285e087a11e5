#include "flight/steps/level_script.h"

#include "aircraft/sounds/audio_radio.h"
#include "aircraft/systems/damages_manager.h"
#include "flight/controls/single_control_manager.h"
#include "flight/overlay/gui_message.h"
#include "flight/overlay/manager.h"
#include "flight/steps/engine_steps.h"
#include "flight/steps/flow_steps.h"
#include "flight/steps/gear_steps.h"
#include "flight/steps/navigation_steps.h"
#include "flight/steps/system_steps.h"
#include "world/rw_main.h"

namespace game {

static bool IsOver() { return Master::GameState == eGameState::WIN || Master::GameState == eGameState::GAMEOVER; }

// ---- From step to step ------------------------------------------------------------------------------------------------------------------
void LevelScript::SetStep(int StepIndex) {
    CurrentStepIndex = StepIndex;
    auto step = Steps.at(size_t(StepIndex));
    if (step->message && CurrentStep && CurrentStep->message) Manager::EndCurrentMessage();
    CurrentStep = step;

    if (!phaseLog.contains(step->levelPhaseID)) {
        ClosePhases();
        phaseLog[step->levelPhaseID] = 0;
    }

    step->Init();
    const bool replaced = CurrentStep != step;                           // it may have put others before itself
    if (replaced || IsOver()) return;

    if (step->isAccomplished()) NextStep();
    else step->DisplayStartMessage();
}

void LevelScript::NextStep() {
    if (CurrentStepIndex < int(Steps.size()) - 1) return SetStep(CurrentStepIndex + 1);
    ClosePhases();
    CurrentStep = nullptr;
    m_level.ScriptEnded();
}

void LevelScript::InsertSteps(const std::vector<std::shared_ptr<LevelStep>>& steps) {
    if (CurrentStep) CurrentStep->Stop();
    Steps.insert(Steps.begin() + CurrentStepIndex, steps.begin(), steps.end());
    SetStep(CurrentStepIndex);
}

void LevelScript::Replace(std::vector<std::shared_ptr<LevelStep>> steps) {
    if (CurrentStep) CurrentStep->Stop();
    Steps = std::move(steps);
    SetStep(0);
}

void LevelScript::ClosePhases() { for (auto& [id, closed] : phaseLog) closed = 1; }
void LevelScript::ifCanSkipCurrentMessage() { if (CurrentStep) CurrentStep->skipIfCan(); }

// ---- What comes in between --------------------------------------------------------------------------------------------------------------
// Out of the stall first; then the task begins anew.
bool LevelScript::isStallInProgress() {
    if (!CurrentStep) return false;
    if (!m_stepStall) {
        m_stepStall = LevelStep_Stall::getWithDefaultMessages();
        m_stepStallOk = std::make_shared<LevelStep>(
            TextMessageEntity::CreateLocalized("msg_mss_stall_ok", {.character = TextMessageEntity::Teacher()}));
        m_stepStall->levelPhaseID = m_stepStallOk->levelPhaseID = PHASESTALLPROCEDURE;
    }
    if (CurrentStep == m_stepStall || m_stepStall->isAccomplished()) return CurrentStep->levelPhaseID == PHASESTALLPROCEDURE;
    InsertSteps({m_stepStall, m_stepStallOk});
    return true;
}

static std::shared_ptr<LevelStep> StepOf(const FailureStep& f, const Ref<Aircraft>& plane) {
    using Message = TextMessageEntity;
    switch (f.kind) {
        case FailureStep::Wait: return std::make_shared<LevelStep_Wait>(f.amount);
        case FailureStep::BreakEngine:
            return std::make_shared<LevelStep_DamageMotor>(f.engine, LevelStep_DamageMotor::DamageType::Damage, f.amount);
        case FailureStep::Say:
            return std::make_shared<LevelStep>(
                Message::CreateLocalized(f.text, {.character = Message::Teacher(), .urgency = Message::MessageUrgency::Priority}));
        case FailureStep::NearRunway: return std::make_shared<LevelStep_ReachAirportRunwayDistance>(nullptr, f.amount, Reach::Falling);
        case FailureStep::GearDown:                                      // a flight that ends in the air will not need it
            if (!RW_Main::Activity || !RW_FlightActivityEnum::HasLanding(RW_Main::Activity->Type)) return nullptr;
            return std::make_shared<LevelStep_WaitGearDown>();
        case FailureStep::DeflateTyres:
            return std::make_shared<LevelStep_Do>([plane] { plane->damageManager.wheelDeflated.isCurrentyDamaged = true; });
    }
    return nullptr;
}

void LevelScript::PlayFailure(const std::vector<FailureStep>& failure, bool behindScripted) {
    std::vector<std::shared_ptr<LevelStep>> steps;
    for (const FailureStep& f : failure) if (auto step = StepOf(f, m_level.ActiveAircraft)) steps.push_back(step);

    const bool flightIsOver = m_level.Started && !CurrentStep;
    if (flightIsOver) return;

    const bool behind = behindScripted && dynamic_cast<LevelStep_Damage*>(CurrentStep.get());
    if (CurrentStep && !behind) return InsertSteps(steps);
    Steps.insert(Steps.begin() + CurrentStepIndex + behind, steps.begin(), steps.end());
}

// ---- What a step says -------------------------------------------------------------------------------------------------------------------
engine::Started LevelScript::StartDisplayCurrentstepMessage(float startDelay, std::string audioclipName, float delayFromAudioClip,
    std::shared_ptr<TextMessageEntity> message, Ref<SingleControlManager> tutorialControl, std::string tutorialVerb) {
    return m_level.StartRoutine(DisplayMessage(
        startDelay, std::move(audioclipName), delayFromAudioClip, std::move(message), tutorialControl, std::move(tutorialVerb)));
}
Routine LevelScript::DisplayMessage(float startDelay, std::string audioclipName, float delayFromAudioClip,
    std::shared_ptr<TextMessageEntity> message, Ref<SingleControlManager> tutorialControl, std::string tutorialVerb) {
    const int index = CurrentStepIndex;
    co_await RealSeconds(startDelay);
    if (CurrentStepIndex != index || Master::GameState != eGameState::PLAYING) co_return;
    if (!audioclipName.empty() && AudioRadio::instance) AudioRadio::instance->AddAudioMessage(audioclipName);
    if (!message && !tutorialControl) co_return;

    co_await RealSeconds(delayFromAudioClip);
    if (CurrentStepIndex != index) co_return;
    if (message) message->Show();
    if (!tutorialControl) co_return;
    tutorialControl->node->SetActive(true);
    if (!tutorialVerb.empty()) tutorialControl->Evidence(tutorialVerb);
}

}  // namespace game
