#include "career/player_work.h"
#include "features/economy/shop_manager.h"
#include "ui/ui_content.h"
#include "ui/widgets/button_styles.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// What a premium account brings, and the way to the shelf that sells it. Each line is a row of the template.
class PremiumAccountPopup : public UIContent {
public:
    void ContentDidLoad() override {
        for (auto& button : m_closeButtons) button->Init({this, [this] { Hide(); }});
        m_get->Init({this, [this] {
            Hide();
            ShopManager::Instance().ShowShop(ShopCategoryType::ShopPacc);
        }});
        ObjectContainer::Dress(*m_get, "gold");
        m_get->node->SetActive(!uiManager()->IsContentVisible("ShopContent"));              // he stands before it
        auto player = PlayerWork::Current();
        m_pilots->SetActive(player && !player->userWorkers.empty());     // he doesn't know of them yet
    }
    bool ContentBackNavigation() override { return Hide(), true; }
private:
    std::vector<Ref<UIBaseButton>> m_closeButtons;
    Ref<UIBaseButton> m_get;
    Ref<Node> m_pilots;
    FIELDS(m_closeButtons, m_get, m_pilots)
};
COMPONENT(PremiumAccountPopup, UIContent)

}  // namespace game
