#include "ui/widgets/ui_activity_indicator.h"

namespace game {

COMPONENT(UIActivityIndicator, UIContent)
COMPONENT(WindowsAnimator, UISceneAnimator)

void UIActivityIndicator::EnableInput(bool allowInput, std::optional<Vec3> position) {
    if (position) m_throbber->node->SetPosition(*position);
    else m_throbber->SetAnchoredPosition(m_originalPosition);
    m_blendImage->SetActive(!allowInput);
}

void WindowsAnimator::Light(float progress) {
    float lit = progress * float(m_windows.size() + 1);                  // all of them shine for a moment before the next round
    for (size_t i = 0; i < m_windows.size(); ++i) m_windows[i]->SetAlpha(Clamp01(lit - float(i)));
}

}  // namespace game
