#include "../backend/client_test.h"
#include "backend/client/utils_api.h"
#include "features/offer_packs/offer_packs_content.h"
#include "features/offer_packs/offer_packs_manager.h"
#include "foundation/feature_manager.h"

struct Offers : ClientTest {
    using Ids = std::vector<std::string>;
    OfferPacksManager& offers = OfferPacksManager::Instance();
    bool before = std::exchange(FeatureManager::AreOfferPacksEnabled, true);
    ~Offers() override { FeatureManager::AreOfferPacksEnabled = before; }

    OfferPackData Pack(const std::string& id, int seconds, int variants = 1, int left = 1) {
        OfferPackData pack{.OfferId = id,
            .EndTimestamp = backend->Now() + seconds,
            .PurchaseLimitLeft = left,
            .DisplayLimit = 2,
            .Placements = {int(OfferPlacementType::Map)}};
        for (int i = 0; i < variants; ++i)
            pack.Variants.push_back({.OfferId = id, .VariantId = std::to_string(i), .Items = {{RewardType::HC, 5}}});
        return pack;
    }
    void Bring(std::vector<OfferPackData> packs) {
        backend->titles.SetTable("OfferPacks", std::move(packs));
        server->utilsAPI->GetReadonlyData({"Consumables"}, {});             // any answer tells
        Answered();
    }
    std::string Shown(const Ids& ids) {
        std::string shown;
        offers.GetOfferPacksData(ids, {server.get(), [&](const OfferPacksManager::Packs& packs) {
                                           for (auto& pack : packs) shown += pack.OfferId + ' ';
                                       }});
        Answered();
        return shown;
    }
};
TEST_F(Offers, AreThereWhileTheirTimeRuns) {
    Bring({Pack("week", 1000, 2), Pack("day", 100), Pack("sold", 1000, 1, 0)});
    EXPECT_EQ(OfferPacksManager::GetOfferPacksByPlacement(OfferPlacementType::Map), (Ids{"week", "day", "sold"}));
    EXPECT_TRUE(OfferPacksManager::GetOfferPacksByPlacement(OfferPlacementType::LevelUp).empty());
    EXPECT_EQ(Shown({"week", "day", "sold", "unknown"}), "week day ");
    EXPECT_FALSE(offers.IsOfferPackSeen("week"));
    offers.MarkOfferAsSeen(OfferPlacementType::Map, {"week"});
    Answered();
    EXPECT_TRUE(offers.IsOfferPackSeen("week"));
    EXPECT_FALSE(offers.IsOfferPackSeen("day"));
    Wait(100);
    EXPECT_EQ(Shown({"week", "day"}), "week ");
}
TEST(OfferPanels, ShareTheRewards) {
    auto sizes = [](int count) {
        std::string text;
        for (auto& panel : OfferPackRewardContainer::Deal(std::vector<Reward>(size_t(count)))) text += std::to_string(panel.size());
        return text;
    };
    EXPECT_EQ(sizes(1) + ' ' + sizes(2) + ' ' + sizes(4) + ' ' + sizes(6) + ' ' + sizes(7) + ' ' + sizes(9), "1 11 112 222 1222 12222");
}
