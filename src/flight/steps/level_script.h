#pragma once
#include "engine/engine.h"

namespace game {

class BaseLevel;
class LevelStep;
class SingleControlManager;
class TextMessageEntity;
struct FailureStep;

// What a flight asks of its pilot, step by step. Each frame belongs to the step that is current; when the last one is done, the flight is
// won.
class LevelScript {
public:
    static constexpr int PHASESTALLPROCEDURE = 989898;                   // the phase of the steps that lead out of a stall

    explicit LevelScript(BaseLevel& level) : m_level(level) {}

    std::vector<std::shared_ptr<LevelStep>> Steps;                       // in playing order; filled before StartMission
    std::shared_ptr<LevelStep> CurrentStep;                              // null once all are done
    int CurrentStepIndex = 0;
    std::map<int, int> phaseLog;                                         // by the id of a phase: 0 open, 1 closed
    std::vector<std::string> phaseDescriptions;                          // names of the phases, where a mission has some

    void SetStep(int StepIndex);
    void NextStep();                                                     // called by the step that is done
    void InsertSteps(const std::vector<std::shared_ptr<LevelStep>>& steps);          // they come first; then the current one begins anew
    void Replace(std::vector<std::shared_ptr<LevelStep>> steps);         // these in place of all that was planned, from now on
    void PlayFailure(const std::vector<FailureStep>& failure, bool behindScripted);  // what a failure still has in store
    // Such a step is current, or still to come.
    template<class Step> bool Awaits() const {
        for (size_t i = size_t(CurrentStepIndex); i < Steps.size(); ++i) if (dynamic_cast<Step*>(Steps[i].get())) return true;
        return false;
    }
    void ifCanSkipCurrentMessage();
    bool isStallInProgress();                                            // missions ask each frame: a stall comes before their own checks
    void ClosePhases();

    // A step's radio clip, message and highlighted control, each after so many real seconds. The routine ends with the step.
    engine::Started StartDisplayCurrentstepMessage(float startDelay, std::string audioclipName, float delayFromAudioClip,
                                                   std::shared_ptr<TextMessageEntity> message, Ref<SingleControlManager> tutorialControl,
                                                   std::string tutorialVerb);

private:
    Routine DisplayMessage(float startDelay, std::string audioclipName, float delayFromAudioClip,
        std::shared_ptr<TextMessageEntity> message, Ref<SingleControlManager> tutorialControl, std::string tutorialVerb);
    BaseLevel& m_level;
    std::shared_ptr<LevelStep> m_stepStall, m_stepStallOk;
};

}  // namespace game
