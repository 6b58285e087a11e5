#pragma once
#include "engine/ui_kit.h"
#include "ui/ui_messages.h"

namespace game {

// A popup of the first scenes, where there is no UI manager yet: it lies in the scene and is switched on and off.
class PopupContentSimple : public Component {
public:
    void ShowKey(PopupMessage message);                                  // texts are localisation keys; layout and queue have no say
    void ShowString(const PopupMessage& message);
    void Hide() { node->SetActive(false); }
private:
    void Bind(Button& button, Label& label, const std::string& text, const Callback<>& callback);
    Ref<Label> m_title, m_message, m_positiveButtonLabel, m_negativeButtonLabel;
    Ref<Button> m_positiveButton, m_negativeButton;
    FIELDS(m_title, m_message, m_positiveButton, m_positiveButtonLabel, m_negativeButton, m_negativeButtonLabel)
};

}  // namespace game
