#pragma once
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// What the other game is, before the player leaves for it.
class CrosspromoOverload : public UIContent {
public:
    void Setup(std::shared_ptr<Sprite> picture, Callback<> onContinue);
    void ContentDidLoad() override;
    bool ContentBackNavigation() override { return OnClose(), true; }

protected:
    void ContentDidAppear() override;

private:
    void OnContinue();
    void OnClose();
    Ref<Image> m_picture;
    Ref<UIBaseButton> m_continueButton;
    std::vector<Ref<UIBaseButton>> m_closeButtons;
    FIELDS(m_picture, m_continueButton, m_closeButtons)
    Callback<> m_callback;
};

}  // namespace game
