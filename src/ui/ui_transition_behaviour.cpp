/*
 * Carries a transition from a request through per-frame updates to its end. Start fixes both looks
 * and the direction, the updates blend between them, and skipping or interrupting finishes it.
 * m_running makes sure that the content hears of the end once for each start, whichever way it
 * comes.
 */
#include "ui/ui_transition_behaviour.h"

#include "ui/ui_manager.h"

namespace game {

using Animation = UIContent::AnimationType;

void UITransitionBehaviour::OnShowRequest() {
    auto& manager = *m_contentRef.uiManager();
    if (manager.state() == UIManager::State::IDLING) return Start(true);
    m_isShowEnqueued = true;
    manager.OnIdleEntering.Add(this, &UITransitionBehaviour::DequeueShow);
}
void UITransitionBehaviour::DequeueShow() {
    m_contentRef.uiManager()->OnIdleEntering.Remove(this, &UITransitionBehaviour::DequeueShow);
    // Its scene may go just now: it would stay among those that move, and nothing could be shown after it.
    const bool isLeaving = m_contentRef.contentIsUnloading() || m_contentRef.node->Leaving();
    if (std::exchange(m_isShowEnqueued, false) && !isLeaving) Start(true);
}
void UITransitionBehaviour::OnHideRequest() {
    if (m_isShowEnqueued) {                                              // whoever waits for the show hears that it came and went
        // This clears the flag and starts the show, which the interruption ends at once, so
        // ShowStarted and ShowCompleted come before the hide. For a content that is leaving,
        // neither is called.
        DequeueShow();
        OnInterruptTransitionRequest();
    }
    Start(false);
}

bool UITransitionBehaviour::IsInstant() const { return m_contentRef.m_transitionBehaviourID == UIContent::TransitionBehaviour::INSTANT; }
void UITransitionBehaviour::Start(bool show) {
    UIContent& c = m_contentRef;
    m_type = IsInstant() && c.m_animationType == Animation::SLIDE ? Animation::SCALE : c.m_animationType;
    m_target = c.Look(m_type, show);
    // A fade out begins at the present alpha: if the show was interrupted at 0.4, it goes on from
    // 0.4 instead of jumping to 1.
    m_starting = !show && m_type == Animation::FADE ? Vec3(c.canvasGroup()->Alpha()) : c.Look(m_type, !show);
    // Starting at -0.1 leaves the old page a tenth of a second to fade before the new one moves.
    m_timer = show && c.m_how == UIContent::How::AsNewPage && c.uiManager()->ShowsOldContents() ? -fadeOfOldPage : 0;
    m_running = true;
    m_showing = show;
    if (!IsInstant()) c.Apply(m_type, m_starting);
    if (show) c.ShowStarted(); else c.HideStarted();
}

void UITransitionBehaviour::OnBehaviourUpdateRequest() {
    m_timer += Time::unscaledDt;
    float duration = m_contentRef.m_targetTransitionDurationSecs;
    if (IsInstant() || m_timer >= duration) return OnSkipTransitionRequest();
    // Tests the time before this frame, so that the frame which crosses zero still sets the old
    // contents to 0: from -0.01 to 0.006, for example.
    if (m_timer - Time::unscaledDt < 0) m_contentRef.uiManager()->FadeOldContents(std::max(0.0f, -m_timer / fadeOfOldPage));
    if (m_timer < 0) return;
    ApplyAt(m_timer / duration);
}
void UITransitionBehaviour::ApplyAt(float part) {
    m_contentRef.Apply(m_type, Lerp(m_starting, m_target, Clamp01(m_contentRef.m_animationCurve.Evaluate(part))));
}
void UITransitionBehaviour::OnSkipTransitionRequest() {
    if (!m_running) return;
    ApplyAt(1);
    OnInterruptTransitionRequest();
}
void UITransitionBehaviour::OnInterruptTransitionRequest() {
    if (!std::exchange(m_running, false)) return;
    if (m_showing) m_contentRef.ShowCompleted(); else m_contentRef.HideCompleted();
}

}  // namespace game
