#pragma once
#include "app/loading/loading_content_simple.h"

namespace game {

class PrivacyConsent;

// The boot scene: stops after a start that never finished, else hands over to the privacy gate.
class BootSequence : public Component {
public:
    static const DateTime& CheckDateTimeUtc();                           // when the program started
    void OnErrorOkClicked() { App::Quit(); }

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Ref<PrivacyConsent> m_privacyConsent;                                // on a node that starts inactive
    Ref<LoadingContentSimple> m_loadingContent;
    Ref<Node> m_popupPanel;
    Ref<Label> m_titleText, m_messageText, m_okText;
    Ref<Button> m_okButton;
    FIELDS(m_privacyConsent, m_loadingContent, m_popupPanel, m_titleText, m_messageText, m_okText, m_okButton)
};

}  // namespace game
