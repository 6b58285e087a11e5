#pragma once
#include "ui/animators/value_animator.h"

namespace game {

// Fades a group. What has faded out lets touches through, unless told otherwise.
class CanvasGroupAnimator : public ValueAnimator<float> {
public:
    const Ref<CanvasGroup>& canvasGroup() const { return m_canvasGroup; }
    void SetCanvasGroup(Ref<CanvasGroup> group) { m_canvasGroup = std::move(group); }
protected:
    void Apply(const float& alpha) override;
    void OnAnimationStop(bool resetToBeginning) override;
private:
    Ref<CanvasGroup> m_canvasGroup;
    bool m_activateBlocksRaycastOnEndAnimation = true;
    FIELDS(m_canvasGroup, m_starting, m_target, m_activateBlocksRaycastOnEndAnimation)
};

}  // namespace game
