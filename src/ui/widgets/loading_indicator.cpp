/*
 * Turns the image evenly and without end, from OnEnable until OnDisable kills the tween.
 */
#include "ui/widgets/loading_indicator.h"
#include "engine/ui_kit.h"

namespace game {

COMPONENT(LoadingIndicator)

void LoadingIndicator::OnEnable() { m_tween = Tweens::Rotate(m_image->node, {0, 0, -360}, m_duration).SetEase(Ease::Linear).SetLoops(-1); }

}  // namespace game
