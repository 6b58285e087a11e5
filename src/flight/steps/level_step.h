#pragma once
#include "flight/levels/level.h"
#include "flight/steps/text_message_entity.h"

namespace game {

// One part of a flight's script. It says something, may point at a control, and waits until the pilot has done what it is for. It may be
// interrupted, and then begins anew: Init comes again.
class LevelStep {
public:
    explicit LevelStep(std::shared_ptr<TextMessageEntity> message = {}, std::string tutorialControlName = {}, std::string tutorialVerb = {})
        : message(std::move(message)), tutorialControlName(std::move(tutorialControlName)), tutorialVerb(std::move(tutorialVerb)) {}
    virtual ~LevelStep() = default;

    int levelPhaseID = 0;
    float delayFromStart = 0, delayFromAudioClip = 0;                    // real seconds: to the radio clip, from there to the message
    std::string audioClipName;
    std::shared_ptr<TextMessageEntity> message;
    std::string tutorialControlName, tutorialVerb;                       // "0_Throttle", "up"
    bool pauseWithDarkBGOnExecute = false;                               // the game stands still meanwhile

    virtual void RecordReplayFrame(Level::ObjectFrameLevel& frame) {}    // what has to come back when time runs back
    virtual void InitTimeTravel(const Level::ObjectFrameLevel& frame) {}
    virtual void Init();
    virtual void Update();
    virtual void checkForOtherSolicitMessage() {}
    virtual void Stop();
    virtual void StopTutorial();
    virtual void DisplayStartMessage();
    virtual void skipIfCan();                                            // no need to wait for the message to be read
    virtual bool isAccomplished();

protected:
    Ref<SingleControlManager> getTutorialControl();
    static constexpr double Never = 3.4028235e38;
    double soundAndTextFinishTime = 0, initTime = Never;                 // of the game's clock
    float timescaleBeforePause = 1;
    Routine currentDisplayMessage;
    Ref<SingleControlManager> tutorialControl;
};

// Steps that belong together.
class LevelPhase : public std::vector<std::shared_ptr<LevelStep>> {
public:
    int levelPhaseID;
    explicit LevelPhase(int id) : levelPhaseID(id) {}
    template<class Step> std::shared_ptr<Step> Add(std::shared_ptr<Step> step) {
        step->levelPhaseID = levelPhaseID;
        push_back(step);
        return step;
    }
    template<class Step> std::shared_ptr<Step> Insert(int index, std::shared_ptr<Step> step) {
        step->levelPhaseID = levelPhaseID;
        insert(begin() + index, step);
        return step;
    }
};

}  // namespace game
