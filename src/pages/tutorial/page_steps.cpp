/*
 * Carries out single steps of a tutorial on the page that is open: lifting things above the rest,
 * hiding them, locking input, animating, scrolling. A step looks up its targets and changes them
 * in OnExecute. Steps that must put something back keep what they touched in members, and
 * OnDestroy works from these, so the change lasts as long as the step does. The steps for locking
 * input, playing an animation and scrolling can also call Complete themselves, each under its own
 * flag.
 */
#include "pages/tutorial/page_steps.h"

#include "pages/flights/flights_content.h"
#include "pages/tutorial/tutorial_content.h"
#include "ui/animators/ui_scene_animator_scheduler.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(TutorialStepEvidenceElement, TutorialStep)
COMPONENT(TutorialStepEvidenceElementsOfType, TutorialStepEvidenceElement)
COMPONENT(TutorialStepChangeObjectsVisibility, TutorialStep)
COMPONENT(TutorialStepHideContents, TutorialStep)
COMPONENT(TutorialStepLockContentsInput, TutorialStep)
COMPONENT(TutorialStepSetActivityDetailEnabled, TutorialStep)
COMPONENT(TutorialStepAnimateObj, TutorialStep)
COMPONENT(TutorialStepUIAnimation, TutorialStep)
COMPONENT(TutorialStepScrollTo, TutorialStep)


// ---- Out of the dark --------------------------------------------------------------------------------------------------------------------

void TutorialStepEvidenceElement::OnExecute() { if (auto found = Node::FindActive(m_objName)) Lift(*found); }
void TutorialStepEvidenceElement::Lift(Node& node) {
    // This also makes a second call for the same node harmless, and m_added holds only what this
    // step has added, so OnDestroy never removes a canvas the page owns.
    if (node.Get<Canvas>()) return;                    // it has a place of its own already
    auto& canvas = node.Add<Canvas>();
    canvas.overrideSorting = true;
    // Counted from the tutorial's own order: with 100 there and an offset of 1 the node sorts at
    // 101, without a tutorial at 1.
    canvas.sortingOrder = (m_tutorial ? m_tutorial->SortingOrder() : 0) + m_orderInLayerOffset;
    m_added.push_back(&canvas);
    if (m_raycastable) m_added.push_back(&node.Add<Raycaster>());
}
void TutorialStepEvidenceElement::OnDestroy() {
    TutorialStep::OnDestroy();
    // Newest first, so a raycaster goes before the canvas it was added with.
    for (auto added = m_added.rbegin(); added != m_added.rend(); ++added)
        if (*added) (*added)->node->RemoveNow(**added);
}

void TutorialStepEvidenceElementsOfType::OnExecute() {
    auto* type = ComponentClass::Find(m_compType);
    if (!type) return LogError("there is no component " + m_compType);
    for (auto& each : Node::FindAll<Component>()) {
        const Component& component = *each;
        // On a reference to a polymorphic object typeid gives the runtime type, so a component is
        // compared by its own class and not as Component.
        if (ComponentClass::Find(typeid(component)) == type) Lift(*component.node);
    }
}

// ---- There or not -----------------------------------------------------------------------------------------------------------------------

void TutorialStepChangeObjectsVisibility::OnExecute() {
    for (auto& name : m_objsNames) {
        auto found = Node::FindActive(name);
        auto group = found ? found->Get<CanvasGroup>() : Ref<CanvasGroup>();
        // Show uses the group without a test, so a node lacking one must not get past here in that
        // mode.
        if (!found || (m_useCanvasGroup && !group)) continue;
        // Must be read before Show changes it. Only a yes or no is kept: an alpha of 0.4 counts as
        // visible and comes back as 1.
        m_before.emplace_back(found, m_useCanvasGroup ? group->Alpha() > 0 : found->ActiveSelf());
        Show(*found, m_activate);
    }
}
void TutorialStepChangeObjectsVisibility::Show(Node& node, bool visible) const {
    if (m_useCanvasGroup) node.Get<CanvasGroup>()->SetAlpha(visible);
    else node.SetActive(visible);
}
void TutorialStepChangeObjectsVisibility::OnDestroy() {
    TutorialStep::OnDestroy();
    if (!m_restoreActiveStateOnEnd) return;
    for (auto& [changed, visible] : m_before) if (changed) Show(*changed, visible);
}

void TutorialStepHideContents::OnExecute() {
    for (auto& name : m_contentsNames) {
        auto content = UI()->GetContentByName(name);
        if (!content) continue;
        // Asked before Hide, and only what was visible is noted, so the end of the step doesn't
        // open a page that was closed already.
        if (content->currentTargetState() == UIContent::TargetState::VISIBLE) m_hidden.push_back(content);
        content->Hide();
    }
}
void TutorialStepHideContents::OnDestroy() {
    TutorialStep::OnDestroy();
    if (!m_restoreActiveStateOnEnd) return;
    for (auto& content : m_hidden) if (content && !content->destroyCalled()) content->ShowImmediately();
}

// ---- What can be pressed ----------------------------------------------------------------------------------------------------------------

void TutorialStepLockContentsInput::OnExecute() {
    for (auto& name : m_contentNames)
        if (auto content = UI()->GetOrLoadContentForCurrentPageFromTemplate(name)) {
            auto& group = content->canvasGroup();
            // The former value is kept because a group may have been letting input through before
            // the lock.
            m_before.emplace_back(group, group->BlocksRaycasts());
            group->SetBlocksRaycasts(false);
        }
    if (m_completeStepOnEnd) Complete();
}
void TutorialStepLockContentsInput::OnDestroy() {
    TutorialStep::OnDestroy();
    for (auto& [group, blocked] : m_before) if (group) group->SetBlocksRaycasts(blocked);
}

void TutorialStepSetActivityDetailEnabled::OnExecute() {
    FlightsContent::DetailRefreshed.Add(this, &TutorialStepSetActivityDetailEnabled::Refreshed);
}
void TutorialStepSetActivityDetailEnabled::Refreshed(const RW_FlightActivity& flight, UIBaseButton& key) {
    // Flights in other states leave both the key and m_target as they are.
    if (std::ranges::find(m_statesToCheck, flight.State) == m_statesToCheck.end()) return;
    // One key at a time is held. With m_enable false, key A is locked; when B arrives, A is made
    // interactable again and B is locked. If the same key comes twice, the last line below sets it
    // to m_enable again.
    if (m_target) m_target->SetInteractable(!m_enable);
    m_target = &key;
    key.SetInteractable(m_enable);
}
void TutorialStepSetActivityDetailEnabled::OnDestroy() {
    TutorialStep::OnDestroy();
    if (m_target) m_target->SetInteractable(!m_enable);
}

// ---- What moves -------------------------------------------------------------------------------------------------------------------------

void TutorialStepAnimateObj::OnExecute() {
    auto found = Node::FindActive(m_objName);
    if (!found) return;
    // At most one of the two is set, and OnDestroy stops whichever it was. If the object lacks the
    // component, nothing starts and nothing is stopped.
    if (m_animateScheduler) m_scheduler = found->Get<UISceneAnimatorScheduler>();
    else m_animator = found->Get<UISceneAnimator>();
    if (m_scheduler) m_scheduler->StartAnimations();
    if (m_animator) m_animator->StartAnimation();
}
void TutorialStepAnimateObj::OnDestroy() {
    TutorialStep::OnDestroy();
    if (m_scheduler) m_scheduler->StopAllAnimations(m_resetAtEnd);
    if (m_animator) m_animator->StopAnimation(m_resetAtEnd);
}

void TutorialStepUIAnimation::OnExecute() {
    if (m_skipButton) m_skipButton->Init({m_animation, &UISceneAnimatorScheduler::SkipCurrentAnimationGroup});
    // Subscribed before the start, so an animation that ends within StartAnimations still reaches
    // Ended.
    m_animation->OnAnimatorSchedulerEndedOneShotEvent.Once(this, &TutorialStepUIAnimation::Ended);
    m_animation->StartAnimations();
}
void TutorialStepUIAnimation::Ended() {
    if (m_skipButton) m_skipButton->node->SetActive(false);
    if (m_completeStepWithAnimationEnd) Complete();
}

void TutorialStepScrollTo::OnExecute() {
    auto found = Node::FindActive(m_objName);
    if (auto list = found ? found->Get<ScrollRect>() : Ref<ScrollRect>()) list->SetNormalizedPosition(m_normalizedPos);
    // Reached even when the object or its list is missing, so the tutorial doesn't wait on a
    // scroll that can't happen.
    if (m_completeStepOnEnd) Complete();
}

}  // namespace game
