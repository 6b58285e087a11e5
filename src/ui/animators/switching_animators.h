#pragma once
#include "ui/animators/ui_scene_animator_scheduler.h"

// Animators that switch something on for as long as they play.
namespace game {

class SwitchingAnimator : public UISceneAnimator {
protected:
    void OnAnimationStart() override {}
    void OnAnimationStop(bool) override {}
    void OnAnimationUpdate(float) override {}
    void OnAnimationInvert() override {}
};

// Only waits.
class IdleAnimator : public SwitchingAnimator {
public:
    void Set(float durationInSeconds) { m_animationDuration = durationInSeconds; }
};

// Draws its element above others of the page.
class CanvasSortOrderAnimator : public SwitchingAnimator {
protected:
    void OnAnimationStart() override;
    void OnAnimationStop(bool) override;
private:
    int m_targetSortOrder = 0;
    Ref<Canvas> m_tempCanvasForSorting;
    FIELDS(m_targetSortOrder)
};

// Plays a whole schedule as one animator. Its own duration cuts it, so it must cover the schedule.
class SchedulerAnimator : public SwitchingAnimator {
public:
    const Ref<UISceneAnimatorScheduler>& animScheduler() const { return m_animation; }
protected:
    void OnAnimationStart() override;
    void OnAnimationStop(bool resetToBeginning) override { m_animation->StopAllAnimations(resetToBeginning || m_resetToBeginningOverride); }
    void OnAnimationInvert() override { m_reverse = !m_reverse; }
private:
    Ref<UISceneAnimatorScheduler> m_animation;
    bool m_resetToBeginningOverride = false, m_reverse = false;
    FIELDS(m_animation, m_resetToBeginningOverride)
};

}  // namespace game
