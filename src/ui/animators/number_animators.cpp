/*
 * Registers the animators that count, and gives the labels their default number formats.
 */
#include "ui/animators/number_animators.h"

#include "foundation/string_ext.h"

namespace game {

COMPONENT(FloatAnimator, UISceneAnimator)
COMPONENT(Vector2Animator, UISceneAnimator)
COMPONENT(FloatTextAnimator, UISceneAnimator)
COMPONENT(IntTextAnimator, UISceneAnimator)

std::string FloatTextAnimator::DefaultFormattingFunc(float value) const { return StringExt::Format("{0:N1}", value); }
std::string IntTextAnimator::DefaultFormattingFunc(int value) const { return StringExt::Format("{0}", value); }
// Interpolates as float and rounds: from 0 to 10, a progress of 0.26 shows 3. The clamp keeps the
// number between both ends.
void IntTextAnimator::OnAnimationUpdate(float progress) { Apply(RoundToInt(Lerp(float(m_starting), float(m_target), Clamp01(progress)))); }

}  // namespace game
