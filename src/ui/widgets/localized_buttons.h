#pragma once
#include "engine/ui_kit.h"

// Buttons that are filled from data. Their texts come in the player's language already.
namespace game {

class UIBaseButton;

struct LocalizedButtonModel {
    Callback<> ButtonCallback;
    std::string Text;
};
class LocalizedButton : public Component {
public:
    void InitContent(const LocalizedButtonModel& model, const Callback<>& buttonCallback = {});          // called after the model's own
protected:
    Ref<UIBaseButton> m_button;
    Ref<Label> m_buttonText;
    FIELDS(m_button, m_buttonText)
};

struct IconedButtonModel {
    game::LocalizedButtonModel LocalizedButtonModel;
    std::optional<std::string> CounterText;                              // none: no counter
    std::shared_ptr<Sprite> Icon;
    bool isDisabled = false;
};
class UIPopupIconedButtonView : public LocalizedButton {
public:
    void InitContent(const IconedButtonModel& model, const Callback<>& buttonCallback = {});
private:
    Ref<Label> m_counter;
    Ref<Image> m_image;
    FIELDS(m_counter, m_image)
};

}  // namespace game
