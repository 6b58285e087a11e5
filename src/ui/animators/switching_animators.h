#pragma once
#include "engine/ui_kit.h"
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
    void OnAnimationStop(bool) override { if (m_tempCanvasForSorting) m_tempCanvasForSorting->SetEnabled(false); }
private:
    int m_targetSortOrder = 0;
    Ref<Canvas> m_tempCanvasForSorting;                                  // of an element that has none
    FIELDS(m_targetSortOrder)
};

// Shows a graphic with a glow of its own.
class HighlightAnimator : public SwitchingAnimator {
protected:
    void OnCreate() override;
    void OnAnimationStart() override { m_graphicToHighlight->SetEnabled(true); }
    void OnAnimationStop(bool) override { m_graphicToHighlight->SetEnabled(false); }
private:
    Ref<Graphic> m_graphicToHighlight;
    FIELDS(m_graphicToHighlight)
};

// Moves its node under another parent, so that it lies over what it flies across.
class SetParentAnimator : public SwitchingAnimator {
public:
    void Set(Ref<Node> targetTransf) { m_targetTransf = std::move(targetTransf); }
protected:
    void OnAnimationStart() override;
    void OnAnimationStop(bool) override;
private:
    Ref<Node> m_targetTransf, m_originalParent;                          // the second while it is away
    int m_originalSiblingIdx = 0;
    FIELDS(m_targetTransf)
};

// Lets particles fly; on a page, those of the UIParticleSystem beside them.
class ParticlesAnimator : public SwitchingAnimator {
protected:
    void OnAnimationStart() override;
    void OnAnimationStop(bool) override { m_particleSystem->emission = false, m_particleSystem->Stop(); }
private:
    Ref<ParticleSystem> m_particleSystem;
    FIELDS(m_particleSystem)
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
