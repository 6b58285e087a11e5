/*
 * Starts and stops animators that change no value over time: the work is done in OnAnimationStart
 * and OnAnimationStop, and the base class's clock decides when the stop comes. A loop calls the
 * start again with no stop between, and a stop can come without a start, so both have to bear
 * that.
 */
#include "ui/animators/switching_animators.h"

#include "ui/effects/graphic_effects.h"

namespace game {

COMPONENT(IdleAnimator, UISceneAnimator)
COMPONENT(CanvasSortOrderAnimator, UISceneAnimator)
COMPONENT(HighlightAnimator, UISceneAnimator)
COMPONENT(SetParentAnimator, UISceneAnimator)
COMPONENT(SchedulerAnimator, UISceneAnimator)
COMPONENT(ParticlesAnimator, UISceneAnimator)

void CanvasSortOrderAnimator::OnAnimationStart() {
    auto canvas = node->Get<Canvas>();
    if (!canvas) canvas = m_tempCanvasForSorting = &node->Add<Canvas>();
    canvas->overrideSorting = true;
    canvas->sortingOrder = m_targetSortOrder;
    // The stop disables a canvas added here, so a later play that finds it has to enable it again.
    canvas->SetEnabled(true);
}

void HighlightAnimator::OnCreate() {
    if (auto& material = m_graphicToHighlight->Material()) m_graphicToHighlight->SetMaterial(material->Copy());
    m_graphicToHighlight->SetEnabled(false);
}

void SetParentAnimator::OnAnimationStart() {
    // Without the second check a loop's restart would record the target as the original parent.
    if (!m_targetTransf || m_originalParent) return;                     // nowhere to go, or there already
    m_originalParent = node->Parent();
    m_originalSiblingIdx = node->SiblingIndex();
    node->SetParent(m_targetTransf.Get(), Node::KeepWorld);
}
void SetParentAnimator::OnAnimationStop(bool) {
    if (!m_originalParent) return;
    node->SetParent(m_originalParent.Get(), Node::KeepWorld);
    // The index counts among the original parent's children, so it is set after the return.
    node->SetSiblingIndex(m_originalSiblingIdx);
    m_originalParent = nullptr;
}

void ParticlesAnimator::OnAnimationStart() {
    m_particleSystem->emission = true;
    if (auto onPage = m_particleSystem->node->Get<UIParticleSystem>()) onPage->Play();
    else m_particleSystem->Play();
}

void SchedulerAnimator::OnAnimationStart() {
    m_animation->StopAllAnimations(UISceneAnimator::ToBeginning);
    // StartAnimation inverts before it calls this, so m_reverse already holds the direction of
    // this play.
    if (m_reverse) m_animation->StartAnimationsInReverse(); else m_animation->StartAnimations();
}

}  // namespace game
