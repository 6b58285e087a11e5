/*
 * Animates a button's scale on press and release, provided the button is interactable. OnStart
 * settles the target and its resting scale, from which both handlers reckon.
 */
#include "ui/widgets/button_behaviours.h"

namespace game {

COMPONENT(DefaultButtonAnimation)

void DefaultButtonAnimation::OnStart() {
    if (!node->Get<Button>())
        return LogWarning("[DefaultButtonAnimation] There is no TapButton script attached. Please fix this and try again");
    if (!m_animationTarget) m_animationTarget = node;
    // Taken once, so that quick presses do not add up. With a strength of 0.1, a scale of 1 goes
    // to 0.9, then 1.1 and back to 1.
    m_originalScale = m_animationTarget->LocalScale();
}
bool DefaultButtonAnimation::Answers() const {
    auto button = node->Get<Button>();
    return button && button->IsInteractable();
}
void DefaultButtonAnimation::OnPointerDown(PointerEvent&) {
    if (!Answers()) return;
    // A bounce that is still running would work against the new tween.
    Tweens::Kill(m_animationTarget.Get());
    Tweens::Scale(m_animationTarget, m_originalScale * (1 - m_animationStrength), 0.05f);
}
void DefaultButtonAnimation::OnPointerUp(PointerEvent& e) {
    if (!Answers()) return;
    Tweens::Kill(m_animationTarget.Get());
    // A drag is not a tap, so the scale returns without the bounce.
    if (e.dragging) {
        Tweens::Scale(m_animationTarget, m_originalScale, 0.1f);
        return;
    }
    Sequence().Append(Tweens::Scale(m_animationTarget, m_originalScale * (1 + m_animationStrength), 0.1f))
              .Append(Tweens::Scale(m_animationTarget, m_originalScale, 0.05f)).Play();
}
void DefaultButtonAnimation::OnInteractable(bool interactable) {
    if (auto group = node->Get<CanvasGroup>()) group->SetInteractable(interactable);
}

}  // namespace game
