#pragma once
#include "app/loading/loading_content_simple.h"

namespace game {

// The second scene: notes that the start got this far, and goes on to the scene after its own.
class CheckLocalDateTime : public Component {
public:
    void OnContinueClick();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void LoopBar();
    Routine CheckClock();
    void GoOn();

    Ref<LoadingContentSimple> m_loadingContent;
    Ref<Node> m_popupPanel;                                              // a warning about the device's clock
    Ref<Label> m_titleText, m_messageText, m_okText;
    Ref<Button> m_okButton;
    FIELDS(m_loadingContent, m_popupPanel, m_titleText, m_messageText, m_okText, m_okButton)
};

}  // namespace game
