#pragma once
#include "backend/client/game_initializer.h"
#include "backend/requests/offer_packs.h"
#include "career/common_player_model.h"
#include "foundation/singleton.h"

namespace game {

struct ShopItemData;

// One variant of an offer, as pages show it.
struct OfferPackVariantModel {
    std::string OfferId, VariantId, OfferName, VariantName;
    int64_t OfferEndTimestamp = 0;
    float DiscountRate = 0;
    std::string DiscountFormat, ProductId;            // the second: what the shop sells it as
    std::vector<Reward> Items;
    bool ShowDisableAdsInfo = false, IsPromoted = true;
    int PurchaseLimitLeft = 0;
    std::string DiscountText() const;                 // "-40%", or empty
    const ShopItemData* Product() const;              // with its price; null: it can't be had
    std::string PriceText() const;                    // "14" and the diamond

    static std::vector<OfferPackVariantModel> AllOf(const std::vector<OfferPackData>& packs);
};

// The offers that the server has for this player: what is in them, and where they are shown.
//     OfferPacksManager::Instance().TryShowOfferPacksForPlacement(OfferPlacementType::LevelUp);
class OfferPacksManager : public Singleton<OfferPacksManager>, public IInitialDataRequester {
public:
    Event<const std::string&> OfferPackPurchased;     // its offer's id
    Event<> OfferPackPurchasedFinally;                // a purchase was tried, whatever came of it

    using Packs = std::vector<OfferPackData>;
    struct Chosen { std::string OfferId, VariantId; };                   // to begin with

    static bool IsActive();                           // the feature is on, and he has learnt the game
    static std::vector<std::string> GetOfferPacksByPlacement(OfferPlacementType placement);
    // Asks the server which ones there are, and opens their page. `fetched` hears whether there were any.
    void TryShowOfferPacksForPlacement(OfferPlacementType placement, std::optional<Chosen> chosen = {}, Callback<bool> fetched = {});
    void ShowOfferPacks(OfferPlacementType placement, const std::vector<std::string>& offers, std::optional<Chosen> chosen = {});
    // those that can be shown
    void GetOfferPacksData(const std::vector<std::string>& offers, Callback<const Packs&> success, Callback<> failure = {});
    // Those of one place, in one call.
    void GetOfferPacksDataForPlacement(OfferPlacementType placement, Callback<const Packs&> success, Callback<> failure = {});
    Packs FromCache(const std::vector<std::string>& offers) const;       // those that have come already
    void GetOfferPack(const std::string& id, Callback<> done);           // as it is now: gone, perhaps
    void ShowOfferPacksContent(OfferPlacementType placement, Packs packs, std::optional<Chosen> chosen = {});
    void Buy(const OfferPackVariantModel& variant);
    void MarkOfferAsSeen(OfferPlacementType placement, const std::vector<std::string>& offers);
    bool IsOfferPackSeen(const std::string& offerId) const;

    Json Parameters() const override { return Json(OfferPacksForPlacementRequest{int(OfferPlacementType::Startup), {}}); }
    bool TryProcessResponse(const std::string& response) override;

private:
    void Cache(const Packs& packs) { for (auto& pack : packs) m_packs[pack.OfferId] = pack; }
    bool Knows(const std::string& offerId) const;     // it may have begun anew
    static bool HasOnlyKnownThings(Packs& packs);     // drops variants with things that this game can't show
    OrderedMap<std::string, OfferPackData> m_packs;
    bool m_hasOpened = false;                         // by itself, and the server has not heard of it yet: another one may not
};

}  // namespace game
