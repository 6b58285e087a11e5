#pragma once
#include "engine/ui_kit.h"
#include "ui/ui_content.h"

namespace game {

class UISceneAnimator;

// A short message at the top that goes by itself. Ask for it through the UI manager, which shows one at a time.
class ToastMessageContent : public UIContent {
public:
    void InitMessage(const std::string& iconName, const std::string& message);           // no name: no icon
    const std::string& message() const { return m_messageText->Text(); }
protected:
    void ContentWillAppear() override;
    void ContentDidAppear() override;
private:
    Ref<UISceneAnimator> m_animation;
    Ref<Icon> m_imageIcon;
    Ref<Label> m_messageText;
    float m_autoCloseAfter = 2;                                          // seconds of real time
    FIELDS(m_animation, m_imageIcon, m_messageText, m_autoCloseAfter)
};

}  // namespace game
