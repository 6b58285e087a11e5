#pragma once
#include "foundation/notifiable.h"
#include "ui/ui_content.h"

namespace game {

class UIBaseButton;

// One button of a generic popup. Whatever changes while the popup is open shows at once.
struct ButtonFullModel {
    Event<> OnClick;
    bool HideOnClick = true;                                             // the popup goes after it
    NotifiableValue<std::string> ButtonTitle, ButtonIconText;            // the second beside the icon: a price, "-1"
    NotifiableValue<std::shared_ptr<Sprite>> ButtonIcon;
    NotifiableValue<bool> IsTextIconSwiped;                              // the icon comes before the title
    NotifiableValue<std::shared_ptr<Sprite>> BelowIcon;                  // a small line under the button
    NotifiableValue<std::string> BelowText;
    NotifiableValue<bool> IsAvailable{true}, HasNotification;
    NotifiableValue<std::string> ButtonStyle;                            // "yellow", "blue", "green", "red"; "": the usual one
    NotifiableValue<std::shared_ptr<Gradient>> ButtonColor;              // in place of the style's, from the bottom up
};

struct PopupCounterModel {
    std::string Title, Counter;
    std::shared_ptr<Sprite> Icon;
};

// What a generic popup shows. Texts that are empty take no room.
struct GenericPopupContext {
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
    void Click() { _model->OnClick(); }
    void ShowWorth();                                                    // icon and price, which stand out together
    void Dress();                                                        // in the style and colour of its model
    Ref<UIBaseButton> _button;
    Ref<Label> _buttonTitle, _buttonIconText, _belowText;
    Ref<Image> _buttonIconBackground, _buttonIcon, _belowIcon;
    Ref<Node> _belowSection, _adNotification;                            // the line under the button; its badge
    FIELDS(_button, _buttonTitle, _buttonIconText, _belowText, _buttonIconBackground, _buttonIcon, _belowIcon, _belowSection, _adNotification)
    std::shared_ptr<ButtonFullModel> _model;
};

// The popup that is put together from a context. Ask for it through the UI manager.
class UIGenericPopup : public UIContent {
public:
    void InitContent(std::shared_ptr<GenericPopupContext> context);
    void HidePopup();
    bool ContentBackNavigation() override;
private:
    void AddButton(std::shared_ptr<ButtonFullModel> model);
    Ref<Node> _counterPanel, _dividerSection;
    Ref<Label> _counterTitle, _counter, _title, _header, _topText, _dividerText, _bottomText;
    Ref<Image> _counterIcon;
    Ref<UIBaseButton> _closeButton, _closeBG;                            // the cross, and the dimmed page
    Ref<UIPopupButtonFullView> _buttonTemplate;
    Ref<Node> _buttonsContainer;
    FIELDS(_counterPanel, _counterTitle, _counter, _counterIcon, _title, _header, _topText, _dividerSection, _dividerText, _bottomText,
           _closeButton, _closeBG, _buttonTemplate, _buttonsContainer)
    std::shared_ptr<GenericPopupContext> _popupContext;
};

}  // namespace game
