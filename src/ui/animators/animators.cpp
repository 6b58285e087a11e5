/*
 * Registers both animators, and lets a slide go one way and return once by itself.
 */
#include "ui/animators/scale_animator.h"
#include "ui/animators/slide_animator.h"

namespace game {

COMPONENT(ScaleAnimator, UISceneAnimator)
COMPONENT(SlideAnimator, UISceneAnimator)

void SlideAnimator::RoundTrip(bool inverse) {
    m_returnsInverse = !inverse;
    AnimationEnded.Add(this, &SlideAnimator::Return);
    StartAnimation(inverse);
}
void SlideAnimator::Return(UISceneAnimator&) {
    // Taken off before the way back starts, or its end would call Return again and the slide would
    // never rest.
    AnimationEnded.Remove(this, &SlideAnimator::Return);
    m_returnsInverse ? SlideBack() : StartAnimation();
}
void SlideAnimator::SlideBack() {
    if (isPlaying()) StopAnimation();
    m_staysBack = true;
    StartAnimation(Backwards);
}

}  // namespace game
