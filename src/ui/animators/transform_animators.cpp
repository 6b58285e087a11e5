/*
 * Works out the start and end values that the base animators then blend between. Pulses and
 * relative slides read the element's present scale or position at each start, while the pop-in
 * keeps world positions taken when its target was set and does not follow a target that moves
 * later.
 */
#include "ui/animators/transform_animators.h"

namespace game {

COMPONENT(PulseAnimator, UISceneAnimator)
COMPONENT(RectSizeAnimator, UISceneAnimator)
COMPONENT(RotateAnimator, UISceneAnimator)
COMPONENT(SlideRelativeAnimator, UISceneAnimator)
COMPONENT(UIElementPopInAnimator, UISceneAnimator)
COMPONENT(RotationAnimation)

void PulseAnimator::OnAnimationStart() {
    m_starting = m_rectTransform->node->LocalScale();
    m_target = m_starting + Vec3(m_pulseOffset, 0);
}

void SlideRelativeAnimator::SlideFrom(Vec3 offset) {
    // The stop moves it to the end of its curve, so the new slide is not measured from a place
    // halfway.
    if (isPlaying()) StopAnimation();
    Set(offset);
    StartAnimation();
}
void SlideRelativeAnimator::OnAnimationStart() {
    // At x = 100 with an offset of -300, FROM_TARGET_TO_CURRENT runs from -200 to 100 and
    // FROM_CURRENT_TO_TARGET from 100 to -200.
    m_starting = m_target = m_transform->LocalPosition();
    (m_direction == Direction::FROM_CURRENT_TO_TARGET ? m_target : m_starting) += m_slideOffset;
    CurvedAnimator::OnAnimationStart();
}

void UIElementPopInAnimator::SetCurrentTarget(const Node& target) {
    m_startingPosition = node->Position();
    m_targetPosition = target.Position();
}
void UIElementPopInAnimator::OnAnimationUpdate(float progress) {
    node->SetLocalScale(Lerp(m_startingScale, m_targetScale, Clamp01(progress)));
    node->SetPosition(Lerp(m_startingPosition, m_targetPosition, Clamp01(progress)));
}
void UIElementPopInAnimator::OnAnimationInvert() {
    std::swap(m_startingScale, m_targetScale);
    std::swap(m_startingPosition, m_targetPosition);
}

void RotationAnimation::StopAnimation() {
    m_transform->SetRotation(Quat(1, 0, 0, 0));
    // OnUpdate does the turning, so disabling the component ends it.
    SetEnabled(false);
}

}  // namespace game
