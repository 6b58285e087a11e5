#pragma once
#include "ui/animators/ui_scene_animator.h"

namespace game {

// The usual animator: goes from one value to another. A subclass only says where the value shows.
template<class T> class ValueAnimator : public UISceneAnimator {
public:
    void Set(T starting, T target) { m_starting = starting; m_target = target; }
    void Set(T starting, T target, float seconds) { Set(starting, target); m_animationDuration = seconds; }
protected:
    virtual void Apply(const T& value) = 0;
    void OnAnimationStart() override { Apply(m_starting); }
    void OnAnimationUpdate(float progress) override { Apply(Lerp(m_starting, m_target, Clamp01(progress))); }
    void OnAnimationStop(bool resetToBeginning) override { Apply(resetToBeginning ? m_starting : m_target); }
    void OnAnimationInvert() override { std::swap(m_starting, m_target); }
    T m_starting{}, m_target{};
};

// Stops where its curve ends: with one that rises and falls again it comes back, as a pulse does.
template<class T> class CurvedAnimator : public ValueAnimator<T> {
protected:
    void OnAnimationStart() override { this->OnAnimationUpdate(this->Eased(0)); }
    void OnAnimationStop(bool resetToBeginning) override { this->OnAnimationUpdate(this->Eased(resetToBeginning ? 0 : 1)); }
};

}  // namespace game
