#include "flight/steps/level_step.h"

#include "flight/controls/single_control_manager.h"
#include "flight/levels/manager.h"

namespace game {

void LevelStep::Init() {
    initTime = Time::now;
    soundAndTextFinishTime = Time::now + delayFromStart + delayFromAudioClip + (message ? message->duration : 0);
    if (Manager::instance) Manager::instance->ShowDarkBGPause(pauseWithDarkBGOnExecute);
    if (pauseWithDarkBGOnExecute) timescaleBeforePause = std::exchange(Time::scale, 0.f);
}
void LevelStep::Update() {
    if (isAccomplished()) {
        Stop();
        if (Level::ActiveLevel) Level::ActiveLevel->NextStep();
        return;
    }
    if (Time::now > soundAndTextFinishTime) checkForOtherSolicitMessage();
}
void LevelStep::Stop() {
    if (pauseWithDarkBGOnExecute) Time::scale = timescaleBeforePause;
    StopTutorial();
    currentDisplayMessage.Stop();
}
void LevelStep::StopTutorial() {
    if (!tutorialVerb.empty()) if (auto control = getTutorialControl()) control->StopEvidence();
}
void LevelStep::DisplayStartMessage() {
    if (!Level::ActiveLevel) return;
    currentDisplayMessage = Level::ActiveLevel->StartDisplayCurrentstepMessage(delayFromStart, audioClipName, delayFromAudioClip, message,
                                                                                      getTutorialControl(), tutorialVerb);
}
void LevelStep::skipIfCan() { soundAndTextFinishTime = initTime + delayFromStart + delayFromAudioClip + 0.5; }
bool LevelStep::isAccomplished() { return Time::now > soundAndTextFinishTime; }
Ref<SingleControlManager> LevelStep::getTutorialControl() {
    if (!tutorialControl && !tutorialControlName.empty() && Manager::instance) tutorialControl = Manager::instance->getControl(tutorialControlName);
    return tutorialControl;
}

}  // namespace game
