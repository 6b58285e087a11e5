#include "ui/popups/ui_generic_popup.h"

#include "ui/widgets/button_styles.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(UIGenericPopup, UIContent)
COMPONENT(UIPopupButtonFullView)

// Shows a value now, and again whenever it changes.
template<class T, class F> static void Follow(NotifiableValue<T>& value, Component* viewer, F show) {
    show(value.Value());
    value.OnChange.Add(viewer, std::move(show));
}
static auto ShowText(const Ref<Label>& label, const Ref<Node>& section) {
    return [label, section](const std::string& text) {
        label->SetText(text);
        section->SetActive(!text.empty());
    };
}
static auto ShowPicture(const Ref<Image>& image) {
    return [image](const std::shared_ptr<Sprite>& sprite) {
        image->SetSprite(sprite);
        image->node->SetActive(bool(sprite));
    };
}

void UIPopupButtonFullView::InitContent(std::shared_ptr<ButtonFullModel> model) {
    _model = std::move(model);
    _button->Init({this, &UIPopupButtonFullView::Click});
    Follow(_model->ButtonTitle, this, ShowText(_buttonTitle, _buttonTitle->node));
    Follow(_model->ButtonIcon, this, [this](auto&) { ShowWorth(); });
    Follow(_model->ButtonIconText, this, [this](auto&) { ShowWorth(); });
    Follow(_model->BelowIcon, this, ShowPicture(_belowIcon));
    Follow(_model->BelowText, this, ShowText(_belowText, _belowSection));
    Follow(_model->IsAvailable, this, [this](bool on) { _button->SetInteractable(on); });
    Follow(_model->IsTextIconSwiped, this, [this](bool on) { _buttonTitle->node->SetSiblingIndex(on); });
    Follow(_model->HasNotification, this, [this](bool on) { _adNotification->SetActive(on); });
    Follow(_model->ButtonStyle, this, [this](auto&) { Dress(); });
    Follow(_model->ButtonColor, this, [this](auto&) { Dress(); });
}
void UIPopupButtonFullView::ShowWorth() {
    auto& icon = _model->ButtonIcon.Value();
    auto& price = _model->ButtonIconText.Value();
    ShowPicture(_buttonIcon)(icon);
    ShowText(_buttonIconText, _buttonIconText->node)(price);
    _buttonIconBackground->SetEnabled(!price.empty());
    _buttonIconBackground->node->SetActive(icon || !price.empty());
}
void UIPopupButtonFullView::Dress() {
    auto& style = ObjectContainer::GetButtonStyle(_model->ButtonStyle.Value());
    auto& color = _model->ButtonColor.Value();
    style.AddStyle(*_button);
    if (style._fontColor) for (auto& label : {_buttonTitle, _buttonIconText}) label->SetColor(*style._fontColor);
    if (color) _button->node->GetOrAdd<GradientEffect>().SetStyle({.gradient = *color});
    if (auto effect = _button->node->Get<GradientEffect>()) effect->SetEnabled(color || style._gradient);
}

void UIGenericPopup::InitContent(std::shared_ptr<GenericPopupContext> context) {
    _popupContext = std::move(context);
    auto& c = *_popupContext;
    c.HidePopupAction.Keep();
    c.OnRemoteHidePopup.Add(this, &UIGenericPopup::HidePopup);
    _closeButton->Init({this, &UIGenericPopup::HidePopup});
    _closeBG->Init({this, &UIGenericPopup::HidePopup});

    _counterPanel->SetActive(c.CounterModel.has_value());
    if (c.CounterModel) {
        _counterTitle->SetText(c.CounterModel->Title);
        _counter->SetText(c.CounterModel->Counter);
        _counterIcon->SetSprite(c.CounterModel->Icon);
    }
    Follow(c.Title, this, ShowText(_title, _title->node));
    Follow(c.Header, this, ShowText(_header, _header->node));
    Follow(c.TopText, this, ShowText(_topText, _topText->node->Parent()));
    Follow(c.DividerText, this, ShowText(_dividerText, _dividerSection));
    Follow(c.BottomText, this, ShowText(_bottomText, _bottomText->node->Parent()));

    _buttonsContainer->SetActive(c.CancelButton || !c.PopupButtons.empty());
    _buttonsContainer->Clear();
    if (c.CancelButton) AddButton(c.CancelButton);
    for (auto& model : c.PopupButtons) AddButton(model);
}
void UIGenericPopup::AddButton(std::shared_ptr<ButtonFullModel> model) {
    if (model->HideOnClick) model->OnClick.Add(this, &UIGenericPopup::HidePopup);        // after the button's own action
    Instantiate(*_buttonTemplate, _buttonsContainer.Get()).InitContent(std::move(model));
}
void UIGenericPopup::HidePopup() {
    if (currentTargetState() != TargetState::VISIBLE) return;            // goes already
    _popupContext->HidePopupAction();
    Hide();
}
bool UIGenericPopup::ContentBackNavigation() {
    HidePopup();
    return true;
}

}  // namespace game
