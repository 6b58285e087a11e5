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
    m_model = std::move(model);
    m_button->Init({this, &UIPopupButtonFullView::Click});
    Follow(m_model->ButtonTitle, this, ShowText(m_buttonTitle, m_buttonTitle->node));
    Follow(m_model->ButtonIcon, this, [this](auto&) { ShowWorth(); });
    Follow(m_model->ButtonIconText, this, [this](auto&) { ShowWorth(); });
    Follow(m_model->BelowIcon, this, ShowPicture(m_belowIcon));
    Follow(m_model->BelowText, this, ShowText(m_belowText, m_belowSection));
    Follow(m_model->IsAvailable, this, [this](bool on) { m_button->SetInteractable(on); });
    Follow(m_model->IsTextIconSwiped, this, [this](bool on) { m_buttonTitle->node->SetSiblingIndex(on); });
    Follow(m_model->HasNotification, this, [this](bool on) { m_adNotification->SetActive(on); });
    Follow(m_model->ButtonStyle, this, [this](auto&) { Dress(); });
    Follow(m_model->ButtonColor, this, [this](auto&) { Dress(); });
}
void UIPopupButtonFullView::ShowWorth() {
    auto& icon = m_model->ButtonIcon.Value();
    auto& price = m_model->ButtonIconText.Value();
    ShowPicture(m_buttonIcon)(icon);
    ShowText(m_buttonIconText, m_buttonIconText->node)(price);
    m_buttonIconBackground->SetEnabled(!price.empty());
    m_buttonIconBackground->node->SetActive(icon || !price.empty());
}
void UIPopupButtonFullView::Dress() {
    auto& style = ObjectContainer::GetButtonStyle(m_model->ButtonStyle.Value());
    auto& color = m_model->ButtonColor.Value();
    style.AddStyle(*m_button);
    if (style.m_fontColor) for (auto& label : {m_buttonTitle, m_buttonIconText}) label->SetColor(*style.m_fontColor);
    if (color) m_button->node->GetOrAdd<GradientEffect>().SetStyle({.gradient = *color});
    if (auto effect = m_button->node->Get<GradientEffect>()) effect->SetEnabled(color || style.m_gradient);
}

void UIGenericPopup::InitContent(std::shared_ptr<GenericPopupContext> context) {
    m_popupContext = std::move(context);
    auto& c = *m_popupContext;
    c.HidePopupAction.Keep();
    c.OnRemoteHidePopup.Add(this, &UIGenericPopup::HidePopup);
    m_closeButton->Init({this, &UIGenericPopup::HidePopup});
    m_closeBG->Init({this, &UIGenericPopup::HidePopup});

    ShowPicture(m_picture)(c.Picture);
    m_pictureRoom->SetActive(bool(c.Picture));
    m_counterPanel->SetActive(c.CounterModel.has_value());
    if (c.CounterModel) {
        m_counterTitle->SetText(c.CounterModel->Title);
        m_counter->SetText(c.CounterModel->Counter);
        m_counterIcon->SetSprite(c.CounterModel->Icon);
    }
    Follow(c.Title, this, ShowText(m_title, m_title->node));
    Follow(c.Header, this, ShowText(m_header, m_header->node));
    Follow(c.TopText, this, ShowText(m_topText, m_topText->node->Parent()));
    Follow(c.DividerText, this, ShowText(m_dividerText, m_dividerSection));
    Follow(c.BottomText, this, ShowText(m_bottomText, m_bottomText->node->Parent()));

    m_buttonsContainer->SetActive(c.CancelButton || !c.PopupButtons.empty());
    m_buttonsContainer->Clear();
    if (c.CancelButton) AddButton(c.CancelButton);
    for (auto& model : c.PopupButtons) AddButton(model);
}
void UIGenericPopup::AddButton(std::shared_ptr<ButtonFullModel> model) {
    if (model->HideOnClick) model->OnClick.Add(this, &UIGenericPopup::HidePopup);        // after the button's own action
    Instantiate(*m_buttonTemplate, m_buttonsContainer.Get()).InitContent(std::move(model));
}
void UIGenericPopup::HidePopup() {
    if (currentTargetState() != TargetState::VISIBLE) return;            // goes already
    m_popupContext->HidePopupAction();
    Hide();
}
bool UIGenericPopup::ContentBackNavigation() {
    HidePopup();
    return true;
}

}  // namespace game
