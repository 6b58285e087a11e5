/*
 * Steps through groups by counting signals: StartGroup sets the count to the group's size, each
 * animator's scheduling event lowers it through HandleSignal, and the last signal starts the next
 * group or raises the end events. The index and the count belong to one run at a time. The end
 * means that the last signal has come, not that every animator has stopped.
 */
#include "ui/animators/ui_scene_animator_scheduler.h"

namespace game {

COMPONENT(UISceneAnimatorScheduler)

void UISceneAnimatorScheduler::SetAnimatorsGroups(Groups groups) {
    // Resetting first stops the old animators while they are still held. It also drops end
    // listeners if there were groups, so subscribe after setting new ones.
    Reset();
    m_animatorsGroups = std::move(groups);
    m_playingReverse = false;
}

void UISceneAnimatorScheduler::Start(int index, bool reverse) {
    m_isRunning = true;
    // The list is turned only when the direction changes. For A, B, C in reverse from 1 it becomes
    // C, B, A and starts with B; the index must be below the group count.
    if (std::exchange(m_playingReverse, reverse) != reverse) std::reverse(m_animatorsGroups.begin(), m_animatorsGroups.end());
    m_currentAnimGroupIdx = index;
    StartGroup();
}
void UISceneAnimatorScheduler::StartGroup() {
    auto group = m_animatorsGroups[m_currentAnimGroupIdx];               // a copy: callbacks may set others
    m_groupAnimationToEnd = int(group.animations.size());
    // The count goes from 0 to -1, which passes as done, so an empty group never blocks the run.
    if (group.animations.empty()) return HandleSignal();
    m_animatorGroupCbk(group, m_currentAnimGroupIdx);
    for (auto& a : group.animations) {
        if (!a || !a->node->Active()) {
            // One that cannot play is counted as done, or the group would wait for it forever.
            HandleSignal();
            continue;
        }
        a->SchedulingTimeEndedOneShotEvent.Once(this, &UISceneAnimatorScheduler::HandleSignal);
        a->StartAnimation(m_playingReverse);
    }
}
void UISceneAnimatorScheduler::HandleSignal() {
    if (!Alive() || --m_groupAnimationToEnd > 0) return;
    m_groupAnimationToEnd = 0;
    if (HasGroup()) {
        // A copy, because stopping raises events whose handlers may set other groups.
        auto group = m_animatorsGroups[m_currentAnimGroupIdx];           // loops never end by themselves
        for (auto& a : group.animations) if (a && a->m_loopType != UISceneAnimator::LoopType::NONE) a->StopAnimation();
    }
    ++m_currentAnimGroupIdx;
    if (HasGroup()) return StartGroup();
    m_isRunning = false;
    OnAnimatorSchedulerEnded(*this);
    OnAnimatorSchedulerEndedOneShotEvent();
}

void UISceneAnimatorScheduler::StopAllAnimations(bool reset) {
    // Backwards, so that on a reset the first group's start values are applied last and win where
    // groups share a property.
    for (auto group = m_animatorsGroups.rbegin(); group != m_animatorsGroups.rend(); ++group)
        for (auto a = group->animations.rbegin(); a != group->animations.rend(); ++a) if (*a) (*a)->StopAnimation(reset);
    m_isRunning = false;
}
// When its last signal starts the next group, the walk goes on in that one from the place it had reached.
void UISceneAnimatorScheduler::SkipCurrentAnimationGroup() {
    for (size_t i = 0; HasGroup() && i < m_animatorsGroups[m_currentAnimGroupIdx].animations.size(); ++i)
        if (auto a = m_animatorsGroups[m_currentAnimGroupIdx].animations[i]) a->Skip();
}
void UISceneAnimatorScheduler::SkipAllAnimations() {
    // The rounds are counted beforehand because skipping moves the index: at group 1 of 4 there
    // are 3.
    for (int left = GetAnimatorGroupsCount() - m_currentAnimGroupIdx; left > 0; --left) SkipCurrentAnimationGroup();
}
void UISceneAnimatorScheduler::Reset() {
    if (m_animatorsGroups.empty()) return;
    if (m_isRunning) StopAllAnimations();
    UnregisterEndCallbacks();
    m_groupAnimationToEnd = m_currentAnimGroupIdx = 0;
}
void UISceneAnimatorScheduler::UnregisterEndCallbacks() {
    OnAnimatorSchedulerEnded.RemoveAll();
    OnAnimatorSchedulerEndedOneShotEvent.RemoveAll();
}

}  // namespace game
