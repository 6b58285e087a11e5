#pragma once
#include "engine/engine.h"

namespace game {

// Drives one property of a widget from a start to a target value: a subclass says what an eased progress of 0 to 1 does to it. Every
// animator plays when its object becomes active. Runs on real time, so also while the game is paused.
class UISceneAnimator : public Component {
public:
    INNER_ENUM(LoopType, NONE, LOOP, PING_PONG)                          // ping-pong: there and back within one duration

    static constexpr bool Backwards = true, ToBeginning = true;
    void StartAnimation(bool playInverse = false);                       // restarts a playing one; Backwards: from target to start
    void StartAnimationFromBeginning(LoopType loopType);
    void StopAnimation(bool resetToBeginning = false);                   // ToBeginning: at its start, else at its end
    void Skip();                                                         // to the end; whoever is scheduled after it starts now
    void Dispose();                                                      // stops without a word
    void UnregisterAll();
    bool isPlaying() const { return m_isPlaying; }

    Event<UISceneAnimator&> AnimationStarted, AnimationEnded, AnimationCompleted;        // started: each loop; completed: not when stopped
    Event<> AnimationEndedOneShotEvent, AnimationCompletedOneShot;       // for `Once`
    Event<> SchedulingTimeEndedOneShotEvent;                             // for `Once`: the next may start, though this may still play

    float m_schedulingTimeSecs = -1;                                     // after a start; below 0: only Skip raises that event
    float m_animationDuration = 0.25f;                                   // seconds
    Curve m_animationCurve = Curve::EaseInOut(0, 0, 1, 1);
    LoopType m_loopType = LoopType::NONE;

protected:
    virtual void OnAnimationStart() = 0;
    virtual void OnAnimationStop(bool resetToBeginning) = 0;
    virtual void OnAnimationUpdate(float normalizedProgress) = 0;        // may leave 0 to 1 with an overshooting curve
    virtual void OnAnimationInvert() = 0;                                // swaps start and target
    float Eased(float part) const;                                       // the progress after a part of the duration, 0 to 1
    void OnEnable() override { StartAnimation(m_isInverted); }
    void OnDisable() override { if (m_isPlaying) StopAnimation(); }
    void OnDestroy() override { Dispose(), UnregisterAll(); }            // a schedule that waits for it would keep both in memory

private:
    friend class UISceneAnimatorManager;
    void UpdateAnimator();                                               // one frame
    void EndPlay(bool resetToBeginning);
    void RaiseSchedulingTimeEnded() { SchedulingTimeEndedOneShotEvent(); }

    bool m_synchroized = false;                                          // plays in phase with all others of the same duration
    bool m_isPlaying = false, m_hasPlayedFully = false, m_isInverted = false;
    float m_progressTimeInSecs = 0;
    FIELDS(m_schedulingTimeSecs, m_animationDuration, m_animationCurve, m_loopType, m_synchroized)
};

// Steps all playing animators, once a frame.
class UISceneAnimatorManager : public Component {
public:
    Event<> AllAnimationsEnded;
    bool isAnimating() const { return !m_activeAnimators.empty(); }
protected:
    void OnUpdate() override;
private:
    friend class UISceneAnimator;
    void Add(UISceneAnimator& animator) { m_activeAnimators.push_back(&animator); }
    void Remove(UISceneAnimator& animator);
    std::vector<Ref<UISceneAnimator>> m_activeAnimators;                 // in the order in which they joined
};

}  // namespace game
