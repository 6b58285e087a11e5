#include "aircraft/types/render_reverse_component.h"
#include "aircraft/aircraft_base.h"
#include "aircraft/systems/engines_manager.h"

namespace game {

COMPONENT(RenderReverseComponent)

float RenderReverseComponent::GetTargetReverse(float targetReverse, const Engine& engine) const {
    return engine.CurrentEngineState() == Engine::EngineState::Started ? targetReverse : 0;
}
void RenderReverseComponent::RenderReverse(float targetReverse, const EnginesManager& goEngineManager,
    const std::vector<Ref<Node>>& negativeReversers, const std::vector<Ref<Node>>& positiveReversers) {
    const Reversers kind = m_reverseType == ReverseType::PivotDoor ? Reversers::DoorsY
        : m_reverseType == ReverseType::ColdSteam                  ? Reversers::Sleeve
                                                                  : Reversers::None;
    for (size_t i = 0; i < goEngineManager.engines.size(); ++i) {
        const float target = GetTargetReverse(targetReverse, *goEngineManager.engines[i]);
        if (EaseReverser(m_reverserLerpValue[i], target, m_tolerance))
            PoseReverser(kind, i, m_reverserLerpValue[i], m_reverseMaxMovement, negativeReversers, positiveReversers);
    }
}

}  // namespace game
