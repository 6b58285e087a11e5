#include "ui/animators/transform_animators.h"

namespace game {

COMPONENT(PulseAnimator, UISceneAnimator)
COMPONENT(RectSizeAnimator, UISceneAnimator)
COMPONENT(RotateAnimator, UISceneAnimator)
COMPONENT(SlideRelativeAnimator, UISceneAnimator)
COMPONENT(UIElementPopInAnimator, UISceneAnimator)
COMPONENT(SetParentAnimator, UISceneAnimator)
COMPONENT(RotationAnimation)

void PulseAnimator::OnAnimationStart() {
    m_starting = m_rectTransform->node->LocalScale();
    m_target = m_starting + Vec3(m_pulseOffset, 0);
}

void SlideRelativeAnimator::OnAnimationStart() {
    Vec3 here = (m_transform ? m_transform.Get() : node)->LocalPosition(), there = here + m_slideOffset;
    if (m_direction == Direction::FROM_CURRENT_TO_TARGET) Set(here, there); else Set(there, here);
    Apply(m_starting);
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

void SetParentAnimator::OnAnimationStart() {
    if (!m_targetTransf || std::exchange(m_away, true)) return;
    m_originalParent = node->Parent();
    m_originalSiblingIdx = node->SiblingIndex();
    node->SetParent(m_targetTransf.Get(), Node::KeepWorld);
}
void SetParentAnimator::OnAnimationStop(bool) {
    if (!std::exchange(m_away, false) || !m_originalParent) return;
    node->SetParent(m_originalParent.Get(), Node::KeepWorld);
    node->SetSiblingIndex(m_originalSiblingIdx);
}

void RotationAnimation::OnUpdate() {
    Node& turned = m_transform ? *m_transform : *node;
    turned.SetLocalRotation(turned.LocalRotation() * FromEuler(m_rotatingSpeed));
}
void RotationAnimation::StopAnimation() {
    (m_transform ? m_transform.Get() : node)->SetRotation(Quat(1, 0, 0, 0));
    SetEnabled(false);
}

}  // namespace game
