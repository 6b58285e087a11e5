#include "ui/popups/popup_content_simple.h"

#include "model/localized.h"

namespace game {

COMPONENT(PopupContentSimple)

void PopupContentSimple::ShowKey(PopupMessage m) {
    for (auto* text : {&m.title, &m.message, &m.positive, &m.negative}) *text = Localized(*text);
    ShowString(m);
}
void PopupContentSimple::ShowString(const PopupMessage& m) {
    m_title->SetText(m.title);
    m_message->SetText(m.message);
    Bind(*m_positiveButton, *m_positiveButtonLabel, m.positive, m.positiveCallback);
    Bind(*m_negativeButton, *m_negativeButtonLabel, m.negative, m.negativeCallback);
    m_negativeButton->node->SetActive(!m.negative.empty());
    node->SetActive(true);
}
void PopupContentSimple::Bind(Button& button, Label& label, const std::string& text, const Callback<>& callback) {
    label.SetText(text);
    button.clicked.RemoveAll();
    button.clicked.Add(callback);
    button.clicked.Add(this, &PopupContentSimple::Hide);
}

}  // namespace game
