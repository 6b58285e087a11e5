#include "career/player_data.h"
#include "features/economy/resource_views.h"
#include "features/economy/shop_manager.h"
#include "features/events/live_ops_event_manager.h"
#include "features/vault/vault_manager.h"
#include "model/server_time.h"
#include "pages/briefing/briefing_content_base.h"
#include "pages/challenge/challenge_flight.h"
#include "pages/challenge/challenge_leaderboard_content.h"
#include "pages/flight_words.h"
#include "pages/hangar/licenses_content.h"
#include "pages/hub/home_keys.h"
#include "regular.h"
using namespace game;

// Something ends or begins while a page is open: the page goes on telling the truth.
struct OpenPages : Regular {
    static constexpr int hour = 3600;
};

TEST_F(OpenPages, HomeOffersNoFlightForOthersThatHasLeft) {
    ReachHome([](HostPlayer& player) {                 // he can open no more routes
        for (std::string other : {"SBGL", "SBCT", "SBBR", "SBPA"}) {
            player.AirRoutes->push_back({"S340SBSP" + other, "S340", "SBSP", other, player.now});
            ++(*player.Statistics)["Route"];
        }
        player.Charge(CurrencyType::SC, player.Has(CurrencyType::SC));
    });
    PutNewsAside();
    Pass(2 * hour);
    Frames(100);
    Tap("Fly");
    ASSERT_TRUE(Until([] { return bool(Find("Start")); })) << Read();
    Frames(100);
    EXPECT_FALSE(Says("The time for this flight is over")) << Read();
}

TEST_F(OpenPages, TheHubOfAPilotWhoHasLandedSaysSo) {
    ReachHome([](HostPlayer& player) {
        player.Workers = {{.WorkerID = 1, .AirplaneID = "S340", .AirportHubID = "SBSP", .AirportOtherID = "SBGL",
            .FlightDuration = hour, .RewardVCS = 420, .StartTS = player.now}};
    });
    PutNewsAside();
    auto shows = [](const char* sign) {
        for (auto& hub : Node::FindAll<PinAirport>())
            for (auto& icon : hub->node->GetAllBelow<Icon>(Node::ActiveOnly)) if (icon->Name() == sign) return true;
        return false;
    };
    Tap("Routes");
    ASSERT_TRUE(Until([&] { return shows("account"); }));
    Pass(hour);
    EXPECT_TRUE(Until([&] { return shows("gift"); }, 300));
}

TEST_F(OpenPages, HomeTellsOfTheNextEventAsSoonAsOneEnds) {
    ReachHome([](HostPlayer& player) { (*player.Statistics)["Level"] = 3; });
    PutNewsAside();
    auto& events = LiveOpsEventManager::Instance();
    const auto first = std::ranges::min(events.Events(), {}, &EventModel::EndTimestamp);
    Pass(int(first->EndTimestamp - ServerNow()) - 2);
    events.UpdateAllLiveOpsEvents();
    EXPECT_TRUE(Until([&] { return !events.GetEventModel(first->Id); }, 600));
    EXPECT_GE(events.Events().size(), 2u) << "two always run";
}

TEST_F(OpenPages, HomeHasNoKeyToAVaultThatHasClosed) {
    ReachHome([](HostPlayer& player) { ++(*player.Statistics)["Route"]; });
    PutNewsAside();
    auto& vaults = VaultManager::Instance();
    auto isShown = [] { return bool(Node::FindFirst<PilotVaultTile>()); };
    ASSERT_TRUE(isShown());
    Pass(vaults.GetServerData()->EndsIn() - 2);
    vaults.TryRefreshStates();
    EXPECT_TRUE(Until([&] { return !isShown(); }, 600));
}

TEST_F(OpenPages, NorHasTheProfile) {
    ReachHome([](HostPlayer& player) { ++(*player.Statistics)["Route"]; });
    PutNewsAside();
    ui()->GetOrLoadContentForCurrentPageFromTemplate("ProfileContent")->Show();
    ASSERT_TRUE(Until([] { return bool(Find("Vault")); }));
    Pass(VaultManager::Instance().GetServerData()->EndsIn() - 2);
    VaultManager::Instance().TryRefreshStates();
    EXPECT_TRUE(Until([] { return !Find("Vault"); }, 600)) << "it would open an empty page";
}

TEST_F(OpenPages, WhoAgreesToAnOfferThatHasEndedPaysNothing) {
    ReachHome([](HostPlayer& player) { player.Give(CurrencyType::HC, 100); });
    PutNewsAside();
    const auto [tickets, shelf] = ShopManager::GetItemById("skip_long_flights");         // more for the same on its day
    Pass(int(*tickets->SpecialOffer->EndTimestamp - ServerNow()) - 60);
    const int diamonds = Career().Balance(CurrencyType::HC);
    ShopManager::Instance().BuyItem(*tickets, shelf);
    ASSERT_TRUE(Until([] { return bool(PriceAskedFor()); })) << Read();
    Pass(2 * 60);
    AgreeToPrice();
    EXPECT_TRUE(Until([] { return Says("This offer has just ended"); })) << Read();
    EXPECT_EQ(Host().Player().Has(CurrencyType::HC), diamonds);
}

// Research that ends soon, while a page is open that tells what follows from it.
struct Research : OpenPages {
    static constexpr int soon = 60;                    // seconds
    void ExpectToldAnew(const std::function<std::string()>& words) {
        const std::string before = words();
        ASSERT_TRUE(Until([&] { return bool(Find(before)); })) << Read();
        ASSERT_TRUE(Until([&] { return Frames(1, 1), words() != before; }, 2 * soon));
        EXPECT_TRUE(Until([&] { return bool(Find(words())); }, 300)) << Read();
    }
};

TEST_F(Research, IsNamedWhereNothingIsLearntYet) {
    ReachHome([](HostPlayer& player) {
        player.Skills->push_back({"flight_pay", SkillType::ActivityRewardBonus, player.now, player.now + 3600, 0});
    });
    ui()->GetOrLoadContentForCurrentPageFromTemplate("SkillTreeContent")->Show();
    EXPECT_TRUE(Until([&] { return Read().find("Learning: Flight pay") != std::string::npos; }, 300)) << Read();
}
TEST_F(Research, MakesAnAirplaneCheaperInAnOpenHangar) {
    ReachHome([](HostPlayer& player) {
        (*player.Statistics)["Level"] = 2;
        for (auto& skill : player.titles.skillTree.Skills)
            player.Skills->push_back({skill.SkillId, skill.SkillType, player.now, player.now + soon, 0});
    });
    auto price = [] {
        return ResourceViewManager::Price(CurrencyType::SC, Datasets::current()->GetLicenseZeroOfAirplane("AT42")->SofCurrencyCost());
    };
    LicensesContent::Open(*ui()->GetContentByName("HomeContent"), "AT42");
    ExpectToldAnew(price);
}
TEST_F(Research, MakesAFlightPayMoreInAnOpenBriefing) {
    ReachHome([](HostPlayer& player) {
        player.Skills->push_back({"flight_pay", SkillType::ActivityRewardBonus, player.now, player.now + soon, 0});
    });
    auto& flights = RW_Main::ActivitiesList;
    const auto flight = *std::ranges::find_if(flights, &RW_FlightActivity::IsRewardInSoft);
    auto pay = [&] { return FlightWords::Earnings(*flight, flight->MostReward(Datasets::current()->GetArcadeMalusByLevel(1))); };
    auto briefing = BriefingContentBase::For(*flight, *ui());
    briefing->InitWith(flight);
    briefing->Show();
    ExpectToldAnew(pay);
}
TEST_F(Research, BringsMoreTriesToAnOpenChallenge) {
    ReachHome([](HostPlayer& player) {
        (*player.Statistics)["Route"] = 1;
        player.Skills->push_back({"competitor", SkillType::ChallengeFreeAttempts, player.now, player.now + soon, 0});
    });
    ChallengeLeaderboardContent::Open();
    ExpectToldAnew([] { return ChallengeFlight::OnKey("leaderboard_challenge_start"); });
}
