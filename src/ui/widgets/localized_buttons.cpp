/*
 * Fills buttons from a model: callbacks and text for both kinds, then counter, picture and whether
 * it can be pressed for the one with an icon.
 */
#include "ui/widgets/localized_buttons.h"

#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(LocalizedButton)
COMPONENT(UIPopupIconedButtonView, LocalizedButton)

void LocalizedButton::InitContent(const LocalizedButtonModel& model, const Callback<>& buttonCallback) {
    m_button->Init(model.ButtonCallback);
    m_button->clicked.Add(buttonCallback);
    m_buttonText->SetText(model.Text);
}

void UIPopupIconedButtonView::InitContent(const IconedButtonModel& model, const Callback<>& buttonCallback) {
    LocalizedButton::InitContent(model.LocalizedButtonModel, buttonCallback);
    // Without a counter the label is emptied and hidden, so a button filled again shows nothing of
    // its last model.
    m_counter->SetText(model.CounterText.value_or(""));
    m_counter->node->SetActive(model.CounterText.has_value());
    m_image->SetSprite(model.Icon);
    m_image->node->SetActive(bool(model.Icon));
    m_button->SetInteractable(!model.isDisabled);
}

}  // namespace game
