#include "ui/widgets/localized_buttons.h"

#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(LocalizedButton)
COMPONENT(UIPopupIconedButtonView, LocalizedButton)

void LocalizedButton::InitContent(const LocalizedButtonModel& model, const Callback<>& buttonCallback) {
    _button->Init(model.ButtonCallback);
    _button->clicked.Add(buttonCallback);
    _buttonText->SetText(model.Text);
}

void UIPopupIconedButtonView::InitContent(const IconedButtonModel& model, const Callback<>& buttonCallback) {
    LocalizedButton::InitContent(model.LocalizedButtonModel, buttonCallback);
    _counter->SetText(model.CounterText.value_or(""));
    _counter->node->SetActive(model.CounterText.has_value());
    _image->SetSprite(model.Icon);
    _image->node->SetActive(bool(model.Icon));
    _button->SetInteractable(!model.isDisabled);
}

}  // namespace game
