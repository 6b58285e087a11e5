#include "backend/host/titles.h"

namespace game {

Titles::Titles() {
    const std::string folder = "backend/title/";
    for (auto& path : Resources::List(folder)) {
        Json table;
        if (Resources::Read(path, table)) texts[path.substr(folder.size())] = table.Text();
    }
    for (auto& missing : Read(texts)) LogError("content/" + folder + ": " + missing + " is missing");
    Resources::Read("backend/NewPlayer", newPlayer);
    Resources::Read("backend/GiftCodes", giftCodes);
    Resources::Read("backend/SkillTree", skillTree);
    Resources::Read("backend/Pilots", pilots);
    Resources::Read("backend/CharterFleet", charterFleet);
    Resources::Read("backend/AdPlacements", adPlacements);
    Resources::Read("backend/DailyOffers", dailyOffers);
    SellPaint();
}

struct SoldBundle { std::string id; int bundleType = 0; FIELDS(id, bundleType) };

// Every paint there is, where airplanes are painted: no shelf could hold them.
void Titles::SellPaint() {
    constexpr int paint = 2, price = 40;              // in hard currency
    auto hidden = std::ranges::find(OrderedShopCategories, std::string("shop_hidden"), [](auto& category) { return category->CategoryId; });
    if (hidden == OrderedShopCategories.end()) return;
    for (auto& bundle : ParseJson<std::vector<SoldBundle>>(texts["AssetBundleConfig"]))
        if (bundle.bundleType == paint)
            (*hidden)->ShopItems.push_back({.Id = "paint_" + bundle.id,
                .Content = {RewardType::AirplaneSkin, 1, bundle.id},
                .Cost = {PurchaseType::HC, price},
                .PurchaseLimit = 1});
}

// Each has its next day, so that a game that runs over midnight knows tomorrow's.
void Titles::DealOffers(int64_t now) {
    const int count = int(dailyOffers.size());
    const int64_t today = now / day;
    for (int i = 0; i < count; ++i) {
        const DailyOffer& offer = dailyOffers[size_t(i)];
        const int64_t begins = (today + (i - today % count + count) % count) * day;
        for (auto& category : OrderedShopCategories) for (auto& item : category->ShopItems) {
            if (item.Id != offer.Item) continue;
            const float usual = float(item.Cost.Price) / item.Content.value,
                        less = float(offer.Price) / (offer.Amount ? float(offer.Amount) : item.Content.value);
            item.SpecialOffer = {.StartTimestamp = begins - 1,
                .EndTimestamp = begins + day,
                .DiscountLabel = offer.Amount ? "shop_discount_each" : "shop_discount",
                .DiscountValue = RoundToInt(100 * (1 - less / usual)),
                .Cost = PurchaseData{item.Cost.PaymentType, offer.Price}};
            if (offer.Amount) item.SpecialOffer->Value = offer.Amount;
        }
    }
    texts["ShopConfig"] = ToJson(OrderedShopCategories);
}

}  // namespace game
