#pragma once
#include "ui/animators/value_animator.h"

namespace game {

// Moves its own node between two local positions.
class SlideAnimator : public ValueAnimator<Vec3> {
public:
    const Vec3& startSlidingPos() const { return m_starting; }
    const Vec3& targetSlidingPos() const { return m_target; }
    void SetAsIn() { Apply(m_starting); }
    void SetAsOut() { Apply(m_target); }
    void SlideBack();                                                    // to where it started, and it stays there
    void SlideInOut() { RoundTrip(false); }                              // there, and back by itself
    void SlideOutIn() { RoundTrip(true); }
protected:
    void Apply(const Vec3& position) override { node->SetLocalPosition(position); }
    void OnAnimationStop(bool resetToBeginning) override { ValueAnimator::OnAnimationStop(std::exchange(m_staysBack, false) || resetToBeginning); }
private:
    void RoundTrip(bool inverse);
    void Return(UISceneAnimator&);
    bool m_returnsInverse = false, m_staysBack = false;
    FIELDS(m_starting, m_target)
};

}  // namespace game
