#pragma once
#include "ui/animators/ui_scene_animator.h"

namespace game {

// Animators that start together.
struct UISceneAnimatorGroup {
    std::vector<Ref<UISceneAnimator>> animations;
    void Append(Ref<UISceneAnimator> animator) { animations.push_back(animator); }
    FIELDS(animations)
};

// Plays groups one after another. The next group starts when the scheduling time of every animator of this one has passed (give them
// one of 0 or more), whether or not they still play.
class UISceneAnimatorScheduler : public Component {
public:
    using Groups = std::vector<UISceneAnimatorGroup>;

    void SetAnimatorsGroups(Groups groups);
    void ClearAnimators() { SetAnimatorsGroups({{}}); }                  // one empty group: a start ends at once
    int GetAnimatorGroupsCount() const { return int(m_animatorsGroups.size()); }
    void SetOnAnimatorsGroupStartCallback(Callback<const UISceneAnimatorGroup&, int> callback) { m_animatorGroupCbk = std::move(callback); }

    void StartAnimations() { StartAnimationsFrom(0); }
    void StartAnimationsFrom(int index) { Start(index, false); }
    void StartAnimationsInReverse() { StartAnimationsInReverseFrom(0); }                 // last group first, each animator backwards
    void StartAnimationsInReverseFrom(int index) { Start(index, true); }                 // counted in the order of the run
    void StopAllAnimations(bool reset = false);
    void SkipCurrentAnimationGroup();
    void SkipAllAnimations();
    void Reset();
    void UnregisterEndCallbacks();
    bool isRunning() const { return m_isRunning; }

    Event<UISceneAnimatorScheduler&> OnAnimatorSchedulerEnded;
    Event<> OnAnimatorSchedulerEndedOneShotEvent;                        // for `Once`

private:
    void Start(int index, bool reverse);
    void StartGroup();
    void HandleSignal();
    bool HasGroup() const { return m_currentAnimGroupIdx < GetAnimatorGroupsCount(); }

    Groups m_animatorsGroups;                                            // in the order of the last run
    Callback<const UISceneAnimatorGroup&, int> m_animatorGroupCbk;
    int m_groupAnimationToEnd = 0, m_currentAnimGroupIdx = 0;
    bool m_playingReverse = false, m_isRunning = false;
    FIELDS(m_animatorsGroups)
};

}  // namespace game
