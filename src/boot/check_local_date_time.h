#pragma once
#include "engine/ui_kit.h"

namespace game {

// The second scene: notes that the start got this far, and goes on to the scene after its own.
class CheckLocalDateTime : public Component {
public:
    void OnContinueClick();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Routine CheckClock();
    void GoOn();

    Ref<Node> m_popupPanel;                                              // a warning about the device's clock
    Ref<Label> m_titleText, m_messageText, m_okText;
    Ref<Button> m_okButton;
    FIELDS(m_popupPanel, m_titleText, m_messageText, m_okText, m_okButton)
};

}  // namespace game
