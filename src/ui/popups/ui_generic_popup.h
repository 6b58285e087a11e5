#pragma once
#include "engine/ui_kit.h"
#include "foundation/notifiable.h"
#include "ui/ui_content.h"

namespace game {

class UIBaseButton;

// One button of a generic popup. Whatever changes while the popup is open shows at once.
struct ButtonFullModel {
    Event<> OnClick;
    bool HideOnClick = true;                                             // the popup goes after it
    NotifiableValue<std::string> ButtonTitle, ButtonIconText;            // the second beside the icon: a price, "-1"
    NotifiableReference<std::shared_ptr<Sprite>> ButtonIcon;
    NotifiableValue<bool> IsTextIconSwiped;                              // the icon comes before the title
    NotifiableReference<std::shared_ptr<Sprite>> BelowIcon;                  // a small line under the button
    NotifiableValue<std::string> BelowText;
    NotifiableValue<bool> IsAvailable{true}, HasNotification;
    NotifiableValue<std::string> ButtonStyle;                            // a row of content/Styles/Buttons.json; "": the usual one
    NotifiableReference<std::shared_ptr<Gradient>> ButtonColor;              // in place of the style's, from the bottom up
};

struct PopupCounterModel {
    std::string Title, Counter;
    std::shared_ptr<Sprite> Icon;
};

// What a generic popup shows. Texts that are empty take no room.
struct GenericPopupContext {
    std::shared_ptr<Sprite> Picture;                                     // above the title, from content/PopupImages/
    NotifiableValue<std::string> Title, Header, TopText, DividerText, BottomText;
    std::optional<PopupCounterModel> CounterModel;
    std::shared_ptr<ButtonFullModel> CancelButton;                       // the first one
    std::vector<std::shared_ptr<ButtonFullModel>> PopupButtons;
    Callback<> HidePopupAction;                                          // when it goes, whatever the answer
    Event<> OnRemoteHidePopup;                                           // raise it to close the popup
};

class UIPopupButtonFullView : public Component {
public:
    void InitContent(std::shared_ptr<ButtonFullModel> model);
private:
    void Click() { m_model->OnClick(); }
    void ShowWorth();                                                    // icon and price, which stand out together
    void Dress();                                                        // in the style and colour of its model
    Ref<UIBaseButton> m_button;
    Ref<Label> m_buttonTitle, m_buttonIconText, m_belowText;
    Ref<Image> m_buttonIconBackground, m_buttonIcon, m_belowIcon;
    Ref<Node> m_belowSection, m_adNotification;                            // the line under the button; its badge
    FIELDS(m_button, m_buttonTitle, m_buttonIconText, m_belowText, m_buttonIconBackground, m_buttonIcon, m_belowIcon, m_belowSection,
        m_adNotification)
    std::shared_ptr<ButtonFullModel> m_model;
};

// The popup that is put together from a context. Ask for it through the UI manager.
class UIGenericPopup : public UIContent {
public:
    void InitContent(std::shared_ptr<GenericPopupContext> context);
    void HidePopup();
    bool ContentBackNavigation() override;
private:
    void AddButton(std::shared_ptr<ButtonFullModel> model);
    Ref<Node> m_pictureRoom, m_counterPanel, m_dividerSection;
    Ref<Label> m_counterTitle, m_counter, m_title, m_header, m_topText, m_dividerText, m_bottomText;
    Ref<Image> m_picture, m_counterIcon;
    Ref<UIBaseButton> m_closeButton, m_closeBG;                            // the cross, and the dimmed page
    Ref<UIPopupButtonFullView> m_buttonTemplate;
    Ref<Node> m_buttonsContainer;
    FIELDS(m_picture, m_pictureRoom, m_counterPanel, m_counterTitle, m_counter, m_counterIcon, m_title, m_header, m_topText,
        m_dividerSection, m_dividerText, m_bottomText, m_closeButton, m_closeBG, m_buttonTemplate, m_buttonsContainer)
    std::shared_ptr<GenericPopupContext> m_popupContext;
};

}  // namespace game
