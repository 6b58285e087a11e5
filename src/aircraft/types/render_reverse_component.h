#pragma once
#include "engine/engine.h"

namespace game {

class Engine;
class EnginesManager;

// How the reversers of a GenericAircraft look when they open.
class RenderReverseComponent : public Component {
public:
    INNER_ENUM(ReverseType, Off, PivotDoor, ColdSteam, Bucket)

    void RenderReverse(float targetReverse, const EnginesManager& goEngineManager, const std::vector<Ref<Node>>& negativeReversers,
                       const std::vector<Ref<Node>>& positiveReversers);
    float GetTargetReverse(float targetReverse, const Engine& engine) const;             // only those of running engines open

private:
    ReverseType m_reverseType = ReverseType::PivotDoor;
    float m_reverseMaxMovement = 0.4f, m_tolerance = 0.01f;              // metres; 0 to 1
    float m_reverserLerpValue[4]{};                                      // how far each is open
    FIELDS(m_reverseType, m_reverseMaxMovement, m_tolerance)
};

}  // namespace game
