#pragma once
#include "flight/steps/level_step.h"

namespace game {

class CrossPathAINav;

// Another airplane crosses the way on the ground.

// Until it starts; one that has started before this step is current counts, too.
class LevelStep_TriggerCrossPath : public LevelStep, public Object {
public:
    explicit LevelStep_TriggerCrossPath(Message message, std::string control = {}, std::string verb = {});
    void TriggeredCrossPath(CrossPathAINav& aircraft);
    bool isAccomplished() override { return m_aircraftTriggered; }
private:
    bool m_aircraftTriggered = false;
};
bool SomebodyCrosses();                                // or is about to
// The stop signs appear 100 m ahead, or go away.
class LevelStep_ShowCrossSigns : public LevelStep {
public:
    using LevelStep::LevelStep;
    void Init() override;
};
class LevelStep_HideCrossSigns : public LevelStep {
public:
    using LevelStep::LevelStep;
    void Init() override;
};

}  // namespace game
