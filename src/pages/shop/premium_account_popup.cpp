#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// What a premium account brings. Each line is a row of the template.
class PremiumAccountPopup : public UIContent {
public:
    void ContentDidLoad() override { for (auto& button : m_closeButtons) button->Init({this, [this] { Hide(); }}); }
    bool ContentBackNavigation() override { return Hide(), true; }
private:
    std::vector<Ref<UIBaseButton>> m_closeButtons;
    FIELDS(m_closeButtons)
};
COMPONENT(PremiumAccountPopup, UIContent)

}  // namespace game
