#pragma once
#include "engine/ui/blocks.h"
#include "features/economy/shop_manager.h"
#include "ui/ui_content.h"

namespace game {

// The shop: a tab for each shelf, a card for each thing on it. The page it was opened from comes back with the back key.
class ShopContent : public UIContent {
public:
    void SetTab(ShopCategoryType category);
    void ContentDidLoad() override;
    void ContentWillBeUnloaded() override;
    bool ContentBackNavigation() override;

protected:
    void ContentWillAppear() override;

private:
    void Choose(const std::string& categoryId);
    void Refresh();                                    // what was bought may rest now, or be gone
    void FillCard(Node& card, const ShopItemData& item);
    void FillTabs();
    std::string m_category;
    Ref<UIContent> m_previousPage;
    Ref<Node> m_tabs, m_tab, m_items, m_item;          // m_tab, m_item: templates
    Ref<ScrollRect> m_scroll;
    FIELDS(m_tabs, m_tab, m_items, m_item, m_scroll)
};

}  // namespace game
