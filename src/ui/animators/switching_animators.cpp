#include "ui/animators/switching_animators.h"

#include "ui/animators/number_animators.h"

namespace game {

COMPONENT(FloatAnimator, UISceneAnimator)
COMPONENT(Vector2Animator, UISceneAnimator)
COMPONENT(FloatTextAnimator, UISceneAnimator)
COMPONENT(IntTextAnimator, UISceneAnimator)
COMPONENT(IdleAnimator, UISceneAnimator)
COMPONENT(CanvasSortOrderAnimator, UISceneAnimator)
COMPONENT(SchedulerAnimator, UISceneAnimator)

void CanvasSortOrderAnimator::OnAnimationStart() {
    auto canvas = node->Get<Canvas>();
    if (!canvas) canvas = m_tempCanvasForSorting = &node->Add<Canvas>();
    canvas->overrideSorting = true;
    canvas->sortingOrder = m_targetSortOrder;
}
void CanvasSortOrderAnimator::OnAnimationStop(bool) {
    if (m_tempCanvasForSorting) node->Remove(*m_tempCanvasForSorting);
    m_tempCanvasForSorting = {};
}

void SchedulerAnimator::OnAnimationStart() {
    m_animation->StopAllAnimations(true);
    if (m_reverse) m_animation->StartAnimationsInReverseFrom(0); else m_animation->StartAnimations();
}

}  // namespace game
