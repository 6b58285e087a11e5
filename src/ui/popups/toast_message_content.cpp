#include "ui/popups/toast_message_content.h"

#include "ui/animators/ui_scene_animator.h"

namespace game {

COMPONENT(ToastMessageContent, UIContent)

void ToastMessageContent::InitMessage(const std::string& iconName, const std::string& message) {
    m_imageIcon->node->SetActive(!iconName.empty());
    m_imageIcon->SetName(iconName);
    auto is = [&](const char* kind) { return iconName.starts_with(kind); };
    m_imageIcon->SetColor(Color(is("check") ? "green" : is("alert") ? "amber" : is("close") ? "red" : "cyan"));
    m_messageText->SetText(message);
}
void ToastMessageContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    if (m_animation) m_animation->StartAnimation();
}
void ToastMessageContent::ContentDidAppear() { After(m_autoCloseAfter, &ToastMessageContent::Hide, Clock::Real); }

}  // namespace game
