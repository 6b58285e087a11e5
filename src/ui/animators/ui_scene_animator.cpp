/*
 * Runs the life of an animator: a start puts it on the manager's list, the manager steps it each
 * frame, and EndPlay takes it off and raises the end events. Time becomes a part of the duration,
 * Eased turns that into progress through the curve, and the subclass applies it. The scheduling
 * timer runs beside this and tells a waiting schedule to go on. Starting needs a current context
 * with a manager; ending does not.
 */
#include "ui/animators/ui_scene_animator.h"

#include "ui/application_context.h"

namespace game {

COMPONENT(UISceneAnimator)
COMPONENT(UISceneAnimatorManager)

static Ref<UISceneAnimatorManager> Manager() {
    auto context = ApplicationContext::current();
    return context ? context->animatorManager() : nullptr;
}

void UISceneAnimator::StartAnimation(bool playInverse) {
    if (playInverse) {
        OnAnimationInvert();
        m_isInverted = !m_isInverted;
    }
    // With a duration of 2 s at real time 7.5 s it begins at 1.5 s, whenever it was started.
    m_progressTimeInSecs = m_synchroized && m_animationDuration > 0 ? float(std::fmod(Time::real, double(m_animationDuration))) : 0;
    m_hasPlayedFully = false;
    OnAnimationStart();
    // A loop or restart is still on the list, and a second entry would step it twice a frame.
    if (!m_isPlaying) {
        Manager()->Add(*this);
        m_isPlaying = true;
    }
    if (m_schedulingTimeSecs >= 0) {
        CancelCall(&UISceneAnimator::RaiseSchedulingTimeEnded);
        After(m_schedulingTimeSecs, &UISceneAnimator::RaiseSchedulingTimeEnded, Clock::Real);
    }
    AnimationStarted(*this);
}
void UISceneAnimator::StartAnimationFromBeginning(LoopType loopType) {
    m_loopType = loopType;
    StopAnimation(UISceneAnimator::ToBeginning);
    StartAnimation();
}
void UISceneAnimator::StopAnimation(bool resetToBeginning) {
    CancelCall(&UISceneAnimator::RaiseSchedulingTimeEnded);
    EndPlay(resetToBeginning);
}
void UISceneAnimator::Skip() {
    // This also cancels the timer, so the event raised by hand below is not followed by a second
    // one.
    StopAnimation();
    SchedulingTimeEndedOneShotEvent();
}

float UISceneAnimator::Eased(float part) const {
    // Ping-pong maps 0.25 to 0.5, 0.5 to 1 and 1 back to 0.
    if (m_loopType == LoopType::PING_PONG) part = part < 0.5f ? 2 * part : 2 - 2 * part;
    return m_animationCurve.Evaluate(part);
}
void UISceneAnimator::UpdateAnimator() {
    // Draws before adding the time: with 0.25 s and frames of 0.1 s it shows 0, 0.4 and 0.8 of the
    // way, and OnAnimationStop then sets the final value. A duration of 0 ends in its first frame.
    OnAnimationUpdate(Eased(m_animationDuration > 0 ? m_progressTimeInSecs / m_animationDuration : 1));
    m_progressTimeInSecs += Time::unscaledDt;
    if (m_progressTimeInSecs < m_animationDuration || !m_isPlaying) return;
    if (m_loopType != LoopType::NONE) return StartAnimation();
    m_hasPlayedFully = true;
    EndPlay(false);
}
// An inverse play ends inverted back: what a stop shows are always the forward values.
void UISceneAnimator::EndPlay(bool resetToBeginning) {
    if (std::exchange(m_isInverted, false)) OnAnimationInvert();
    OnAnimationStop(resetToBeginning);
    // An idle animator still takes its end value above but raises no events. The flag falls before
    // the events, so a handler may start it again.
    if (!std::exchange(m_isPlaying, false)) return;
    if (auto manager = Manager()) manager->Remove(*this);
    AnimationEnded(*this);
    AnimationEndedOneShotEvent();
    if (!m_hasPlayedFully) return;
    AnimationCompleted(*this);
    AnimationCompletedOneShot();
}

void UISceneAnimator::UnregisterAll() {
    for (auto* e : {&AnimationStarted, &AnimationEnded, &AnimationCompleted}) e->RemoveAll();
    for (auto* e : {&AnimationEndedOneShotEvent, &AnimationCompletedOneShot, &SchedulingTimeEndedOneShotEvent}) e->RemoveAll();
}
void UISceneAnimator::Dispose() {
    CancelCall(&UISceneAnimator::RaiseSchedulingTimeEnded);
    m_isPlaying = false;
    if (auto manager = Manager()) manager->Remove(*this);
}

void UISceneAnimatorManager::OnUpdate() {
    for (size_t i = 0; i < m_activeAnimators.size();) {                  // animators leave and join while it is walked
        auto a = m_activeAnimators[i];
        if (!a) {
            m_activeAnimators.erase(m_activeAnimators.begin() + i);
            if (m_activeAnimators.empty()) AllAnimationsEnded();
            continue;
        }
        Guard("animator", [&] { a->UpdateAnimator(); });
        // When B of A, B, C ends, C slides into its slot, so the index must stay or C would miss
        // this frame.
        if (i < m_activeAnimators.size() && m_activeAnimators[i] == a) ++i;
    }
}
void UISceneAnimatorManager::Remove(UISceneAnimator& animator) {
    std::erase(m_activeAnimators, &animator);
    // Also raised when an idle animator is disposed while the list is empty, so listeners must
    // bear repeats.
    if (m_activeAnimators.empty()) AllAnimationsEnded();
}

}  // namespace game
