#include "pages/shop/shop_content.h"

#include "app/texts/localization.h"
#include "features/economy/resource_views.h"
#include "pages/menu/top_menu_content.h"
#include "ui/ui_manager.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(ShopContent, UIContent)

void ShopContent::ContentDidLoad() {
    ShopManager::Instance().ShopDataChanged.Add(this, &ShopContent::Refresh);
    Every(1, 1, &ShopContent::Refresh, Clock::Real);
}
void ShopContent::ContentWillBeUnloaded() { ShopManager::Instance().ShopDataChanged.Remove(this, &ShopContent::Refresh); }

void ShopContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    for (auto& content : uiManager()->GetVisibleContents())
        if (content.Get() != this && content->category() == Category::PAGE && content->contentName() != "TopMenuContent") m_previousPage = content;
    if (m_previousPage) m_previousPage->Hide();
    auto& top = TopMenuContent::Of(*uiManager());
    top.SetPageInfoKey("page_home_shop");
    top.SetBackButton({this, [this] { ContentBackNavigation(); }});
    top.Show();
    if (auto first = std::exchange(ShopManager::FirstTab, {})) return SetTab(*first);
    for (auto& category : ShopManager::OrderedShopCategories()) if (ShopManager::HasItems(*category)) return Choose(category->CategoryId);
}
bool ShopContent::ContentBackNavigation() {
    Hide();
    if (auto back = std::exchange(m_previousPage, {})) back->Show();
    return true;
}

// ---- Shelves ---------------------------------------------------------------------------------------------------------------------------------

void ShopContent::SetTab(ShopCategoryType type) {
    for (auto& category : ShopManager::OrderedShopCategories())
        if (category->CategoryType == type && ShopManager::HasItems(*category)) return Choose(category->CategoryId);
}
void ShopContent::Choose(const std::string& categoryId) {
    m_category = categoryId;
    m_items->Clear();
    for (auto& category : ShopManager::OrderedShopCategories())
        if (category->CategoryId == categoryId)
            for (auto& item : category->ShopItems) if (ShopManager::IsAvailable(item.Content)) Instantiate(*m_item, m_items.Get()).name = item.Id;
    m_scroll->SetNormalizedPosition({0, 1});
    ShopManager::Instance().MarkTabAsSeen(categoryId);
}

void ShopContent::Refresh() {
    if (currentTargetState() != TargetState::VISIBLE) return;
    FillTabs();
    for (auto& card : m_items->Children()) {
        auto item = ShopManager::GetItemById(card->name).first;
        card->SetActive(item && ShopManager::IsAvailable(item->Content));
        if (item) FillCard(*card, *item);
    }
}
void ShopContent::FillTabs() {
    std::vector<ShopManager::Category> shelves;
    for (auto& category : ShopManager::OrderedShopCategories()) if (ShopManager::HasItems(*category)) shelves.push_back(category);
    while (m_tabs->Children().size() < shelves.size()) Instantiate(*m_tab, m_tabs.Get());
    for (size_t i = 0; i < m_tabs->Children().size(); ++i) {
        Node& tab = *m_tabs->Children()[i];
        tab.SetActive(i < shelves.size());
        if (i >= shelves.size()) continue;
        tab.Get<Box>()->SetLook(shelves[i]->CategoryId == m_category ? "tab.chosen" : "tab");
        tab.Get<Caption>()->SetText(shelves[i]->CategoryName.GetLocalizedText());
        tab.Get<UIBaseButton>()->Init({this, [this, id = shelves[i]->CategoryId] { Choose(id); }});
        tab.Find("Badge")->Get<CountBadge>()->SetCount(ShopManager::Instance().GetPendingNotificationsForCategory(*shelves[i]));
    }
}

// ---- Things ----------------------------------------------------------------------------------------------------------------------------------

void ShopContent::FillCard(Node& card, const ShopItemData& item) {
    const int now = ShopManager::Now();
    const bool offer = item.HasOffer(now), rests = ShopManager::HasCooldown(item);
    auto view = ResourceViewManager::GetRewardViewData(item.GetCurrentReward(now));
    if (!view) return card.SetActive(false);
    card.Get<UIBaseButton>()->Init({this, [reward = Reward(*view)] { ShopManager::ShowResourceDetails(reward); }});
    card.Find("Picture")->Get<Image>()->SetSprite(Resources::Load<Sprite>(view->Picture));
    const std::string name = item.Name ? item.Name->GetLocalizedText() : view->Name;
    card.Find("Name")->Get<Label>()->SetText(name);
    card.Find("Amount")->Get<Label>()->SetText(view->VisibleRewardAmount);
    card.Find("Ribbon")->SetActive(offer && !item.SpecialOffer->DiscountLabel.empty());
    if (offer) card.Find("Ribbon/Label")->Get<Label>()->SetText(Format(Localization::Get(item.SpecialOffer->DiscountLabel), item.SpecialOffer->DiscountValue));

    const PurchaseData& cost = item.GetCurrentCost(now);
    const bool money = cost.PaymentType == PurchaseType::HC || cost.PaymentType == PurchaseType::SC;
    auto price = card.Find("Price")->Get<UIBaseButton>();
    price->node->Get<Box>()->SetLook(cost.PaymentType == PurchaseType::Free ? "key.green" : "key.blue");
    price->SetLabelString(rests   ? TimerText::Write(item.GetCooldownEnd(ShopManager::Bought(item)) - now)
                          : money ? ResourceViewManager::Price(cost.PaymentType == PurchaseType::HC ? CurrencyType::HC : CurrencyType::SC, cost.Price)
                                  : Localization::Get("shop_free"));
    price->SetInteractable(ShopManager::IsPurchasable(item));
    price->Init({this, [this, id = item.Id] {
        auto [item, category] = ShopManager::GetItemById(id);
        if (item) ShopManager::Instance().BuyItem(*item, category);
    }});
}

}  // namespace game
