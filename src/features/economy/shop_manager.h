#pragma once
#include "backend/titledata/shop_data.h"
#include "foundation/singleton.h"

namespace game {

struct BackendError;
class UIContent;

// What can be bought in the game: its shelves, what is left of them, and one purchase at a time.
class ShopManager : public Singleton<ShopManager> {
public:
    Event<> ShopDataChanged;                          // something was bought or not, or a shelf was looked at

    using Item = ShopItemData;
    using Category = std::shared_ptr<ShopCategoryData>;
    static const std::vector<Category>& OrderedShopCategories();
    static bool HasItems(const ShopCategoryData& category);              // it gets a tab
    static bool IsAvailable(const Reward& reward);                       // the player can still make use of it
    static const ShopPurchaseData* Bought(const Item& item);             // null: never
    static bool HasCooldown(const Item& item) { return item.HasCooldown(Bought(item), Now()); }
    static bool IsPurchasable(const Item& item);
    static bool IsOpen(const Item& item);             // its key, at this moment: a film that it costs is there, too
    using Place = std::pair<const Item*, std::string>;                   // and its category; null when there is none
    static Place GetItemById(const std::string& id);
    static Place GetItemByRewardItemId(const std::string& rewardItemId);
    static Place FreeBox();                           // that he may open now
    static const ShopCategoryData* GetCategoryByType(ShopCategoryType type);
    int GetPendingNotificationsForCategory(const ShopCategoryData& category) const;  // gifts, and offers that were not seen yet
    int GetPendingNotifications() const;              // of all shelves
    void MarkTabAsSeen(const std::string& categoryId);
    bool WasSeen(const ShopCategoryData& category) const;                // in this run

    // Asks for what is missing first, and shows what came of it. One of the two callbacks comes once it was tried.
    void BuyItem(const Item& item, const std::string& categoryId, Callback<> bought = {}, Callback<> failed = {});
    void ShowShop(std::optional<ShopCategoryType> category = {});        // over the present page
    static void ShowResourceDetails(const Reward& reward, const RectTransform& slot);       // the second: what shows it
    static int64_t Now();
    static std::string PriceText(const PurchaseData& cost);              // "12" and the diamond, or a word
    void Forget();                                    // a purchase that went with the last session: the next one may be made

    static inline std::optional<ShopCategoryType> FirstTab;              // of the page that opens next

private:
    void SendBuyShopItemRequest(
        const Item& item, const std::string& categoryId, const PurchaseData& cost, Callback<> bought, Callback<> failed);
    void OnServerRequestDropped(const std::string& functionName);
    void EndPurchase(bool isBought);
    std::string m_buying;                             // the item; empty: none
    int m_countBefore = 0;                            // how often he had bought it
    Callback<> m_bought, m_failed;
    int m_purchase = 0;                               // counts them: a late answer belongs to an older one
    std::vector<std::string> m_shopTabSeen;           // in this run
};

}  // namespace game
