/*
 * Plays through the offers of several weeks: when they appear, what they cost and give, and when
 * they go. The fixture moves the clock or changes the player at the backend, then has the client
 * fetch an answer, which brings it up to date. Waits are counted in whole days from
 * ReachTheWeekend, because the first offers return every fourteen days. The last test needs no
 * backend and looks only at how rewards are spread over panels.
 */
#include "../backend/client_test.h"
#include "backend/client/server_request.h"
#include "backend/client/utils_api.h"
#include "backend/host/function.h"
#include "backend/requests/economy.h"
#include "career/player_data.h"
#include "features/economy/resource_views.h"
#include "features/economy/shop_manager.h"
#include "features/offer_packs/offer_packs_content.h"
#include "features/offer_packs/offer_packs_manager.h"
#include "model/upgrades.h"

using Ids = std::vector<std::string>;

struct Offers : ClientTest {
    OfferPacksManager& offers = OfferPacksManager::Instance();
    static Ids At(OfferPlacementType place) { return OfferPacksManager::GetOfferPacksByPlacement(place); }

    // The next evening on which offers come by themselves: the first of them begin on a Friday, and again after two weeks.
    void ReachTheWeekend() {
        // Day 1 and each fourteenth day after it begin a turn; the wait ends one hour into the
        // next of them. Two hours into day 20, (20 - 1) % 14 is 5, so it waits 14 - 5 = 9 days,
        // less two hours, plus one, and arrives one hour into day 29. On day 15 it also waits for
        // day 29, never for the day at hand.
        const int64_t today = backend->Now() / 86400;
        Wait(int((14 - (today - 1) % 14) * 86400 - backend->Now() % 86400 + 3600));
        Look();
    }
    void Look() {                                      // any answer tells
        server->utilsAPI->GetReadonlyData({"Consumables"}, {});
        Answered();
    }
    // Changes the player at the backend only; Look then brings the news to the client.
    void Fly() {
        auto player = backend->Player();
        HostHooks::Fly(player, {.AirplaneID = "S340", .AirportID = "SBGL"});
        player.Save();
        Look();
    }
    bool Buy(const OfferPackVariantModel& variant) {
        bool isBought = false;
        // The callbacks write to isBought, a local, so Answered has to run before the return. It
        // becomes true only when as many rewards come back as the variant has items; after an
        // error it stays false.
        ServerRequestReadOnlyData<std::vector<Reward>>(*server).Request("Shop.BuyItem", Json(ShopRequest{variant.ProductId, "shop_hidden"}),
            PlayerData::RefreshablePlayerDataKeys, {server.get(), [&](auto& got) { isBought = got.Result.size() == variant.Items.size(); }},
            {server.get(), [](const BackendError&) {}});
        offers.GetOfferPack(variant.OfferId, {});      // there is one less of it
        Answered();
        return isBought;
    }
    OfferPacksManager::Packs OnTheMap() {
        OfferPacksManager::Packs shown;
        offers.GetOfferPacksDataForPlacement(OfferPlacementType::Map, {server.get(), [&](auto& packs) { shown = packs; }});
        Answered();
        return shown;
    }
};
TEST_F(Offers, AreBoughtForLessThanTheirThingsCost) {
    ReachTheWeekend();
    Give(HC, 100);
    auto packs = OnTheMap();
    ASSERT_EQ(packs.size(), 1u);
    ASSERT_TRUE(packs[0].IsMultiOffer());
    const auto variant = OfferPackVariantModel::AllOf(packs)[0];
    const auto& ticket = variant.Items[0];
    const int tickets = Shown().ConsumableCount(ticket.itemId), diamonds = Shown().Balance(HC);
    EXPECT_TRUE(Buy(variant));
    EXPECT_EQ(Shown().ConsumableCount(ticket.itemId), tickets + int(ticket.value));
    EXPECT_EQ(diamonds - Shown().Balance(HC), variant.Product()->Cost.Price);
    EXPECT_EQ(OnTheMap()[0].PurchaseLimitLeft, packs[0].PurchaseLimitLeft - 1);

    EXPECT_TRUE(Buy(variant));
    EXPECT_TRUE(OnTheMap().empty()) << "there were two";
    EXPECT_FALSE(Buy(variant));
    Wait(14 * 86400);
    EXPECT_EQ(OnTheMap().size(), 1u) << "it begins anew";
    // Three days after the offer began anew, counted from the same hour, it is over until the next
    // turn.
    Wait(3 * 86400);
    EXPECT_TRUE(OnTheMap().empty());
}
TEST_F(Offers, OpenByThemselvesAfterAFlightAndOnceAnEvening) {
    using enum OfferPlacementType;
    ReachTheWeekend();
    EXPECT_EQ(At(Map).size(), 1u);
    EXPECT_TRUE(At(Startup).empty()) << "he has come to fly";
    Fly();
    EXPECT_EQ(At(Startup), At(Map));
    EXPECT_FALSE(offers.IsOfferPackSeen(OnTheMap()[0].OfferId));
    // What is marked here keeps Startup empty even on the next evening, when the new offer opens
    // at LevelUp.
    offers.MarkOfferAsSeen(Startup, At(Startup));
    Answered();
    EXPECT_TRUE(offers.IsOfferPackSeen(OnTheMap()[0].OfferId));

    auto player = backend->Player();
    (*player.Statistics)["Level"] = 3;
    HostHooks::levelReached(player, 2);
    // Saved before Fly, which fetches the player from the backend again.
    player.Save();
    Fly();
    EXPECT_EQ(At(Map).size(), 2u);
    EXPECT_TRUE(At(Startup).empty() && At(LevelUp).empty()) << "one was enough for this evening";
    Wait(86400);
    Fly();
    EXPECT_EQ(At(LevelUp).size(), 1u);
    EXPECT_TRUE(At(Startup).empty()) << "he knows that one";
    Wait(3600);
    Look();
    EXPECT_TRUE(At(LevelUp).empty()) << "that flight is long ago";
}
// Each of them, whatever it begins with.
TEST_F(Offers, SaveAQuarterAtLeast) {
    auto player = backend->Player();
    HostHooks::tutorialEnded(player);
    for (int level : {4, 6}) {                         // a rank begins with the first
        (*player.Statistics)["Level"] = level;
        HostHooks::levelReached(player, level - 1);
    }
    HostHooks::earned(player, HostHooks::Earned::EventTask, 0);
    player.Save();
    std::set<std::string> seen;
    // Fourteen days are one whole turn, so an offer is met whichever day it begins; the set counts
    // one that stays for several days only once.
    for (int day = 0; day < 14; ++day, Wait(86400)) {
        Look();
        for (auto& pack : OnTheMap()) {
            seen.insert(pack.OfferId);
            for (auto& variant : OfferPackVariantModel::AllOf({pack})) {
                EXPECT_TRUE(variant.Product()) << pack.OfferId;
                EXPECT_GE(variant.DiscountRate, 25) << pack.OfferId;
                for (auto& item : variant.Items) EXPECT_TRUE(ResourceViewManager::GetRewardViewData(item)) << pack.OfferId;
            }
        }
    }
    EXPECT_GE(seen.size(), 6u) << "each beginning has one";
}
TEST_F(Offers, HaveNothingThatHeCantUse) {
    auto has = [&](const char* offer) {
        Look();
        return std::ranges::count(At(OfferPlacementType::Map), offer) > 0;
    };
    ReachTheWeekend();
    Wait(10 * 86400);
    Change([](HostPlayer& player) {
        (*player.Statistics)["Level"] = 4;
        HostHooks::levelReached(player, 3);
    });
    EXPECT_TRUE(has("workshop"));
    EXPECT_TRUE(has("new_stripes"));

    Change([](HostPlayer& player) {
        *player.Record<OrderedMap<std::string, AirplaneUpgradesReadOnlyDto>>("AirplaneUpgrades") = {{"S340", {"S340", {{1, 5}}}}};
        // The times 1 and 2 are the beginning and the end of learning, both long past, and the
        // level is the skill's last, so nothing is left to learn.
        for (auto& skill : player.titles.skillTree.Skills)
            player.Skills->push_back({skill.SkillId, skill.SkillType, 1, 2, skill.Levels.back().Level});
    });
    EXPECT_FALSE(has("workshop")) << "his only airplane can't get any better";
    EXPECT_FALSE(has("new_stripes")) << "he has nothing left to learn";

    Change([](HostPlayer& player) { player.GiveAirplane("A2_L0"); });
    EXPECT_TRUE(has("workshop"));

    auto reachLevel = [](HostPlayer& player) {
        (*player.Statistics)["Level"] = 6;
        HostHooks::levelReached(player, 5);
    };
    Change(reachLevel);
    EXPECT_TRUE(has("next_licence"));
    Change([](HostPlayer& player) {
        // His own licences and those of the charter fleet are both completed before the offer is
        // expected to go.
        for (auto& license : player.titles.licenseData) player.GiveAirplane(license->LicenseID);
        for (auto& [id, airplane] : player.titles.charterFleet.airplanes)
            for (auto& license : airplane.licenseData) (*player.Charter)[id].Licenses[license.licenseId].Status = CharterExamStatus::Passed;
    });
    EXPECT_FALSE(has("next_licence")) << "he has passed all exams";
}
TEST(OfferPanels, ShareTheRewards) {
    // Writes the size of each panel as one digit. Seven rewards give 1222: one alone, then three
    // pairs. Four give 112, three panels rather than two pairs. For the counts tried here no panel
    // has more than two, and the single ones come first.
    auto sizes = [](int count) {
        std::string text;
        for (auto& panel : OfferPackRewardContainer::Deal(std::vector<Reward>(size_t(count)))) text += std::to_string(panel.size());
        return text;
    };
    EXPECT_EQ(sizes(1) + ' ' + sizes(2) + ' ' + sizes(4) + ' ' + sizes(6) + ' ' + sizes(7) + ' ' + sizes(9), "1 11 112 222 1222 12222");
}
