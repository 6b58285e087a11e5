#include "../backend/client_test.h"
#include "backend/client/player_utils_api.h"
#include "backend/client/utils_api.h"
#include "career/player_data.h"
#include "career/popup_helper.h"
#include "career/purchasing_utils.h"

namespace {
using State = UserTournamentSubscriptionData::State;

// A page that counts up what a flight has paid.
TEST_F(ClientTest, MoneyIsHeldBackUntilItsPageShowsIt) {
    auto page = std::make_unique<Object>(), other = std::make_unique<Object>();
    std::string log;
    Currencies::OnCurrencyUpdate.Add(
        server.get(), [&](const CurrencyUpdateData& update) { log += Name(update.Type) + std::to_string(update.TargetValue) + " "; });
    auto& player = Shown();
    const int before = player.Balance(SC);
    auto pay = [&](int amount) {                      // the server's answer to some call
        backend->Player().Save();
        auto host = backend->Player();
        if (amount > 0) host.Give(SC, amount); else host.Charge(SC, -amount);
        host.Save();
        server->utilsAPI->GetServerVersion({});
        Answered();
    };
    player.HideFromCurrencyBar(page.get(), SC, 30);
    player.HideFromCurrencyBar(page.get(), SC, 20);
    player.HideFromCurrencyBar(other.get(), SC, 5);
    player.HideFromCurrencyBar(other.get(), SC, -5);
    pay(60);
    EXPECT_EQ(player.Balance(SC), before + 5);
    EXPECT_EQ(PurchasingUtils::CheckSoftCurrency(before + 61).softCurrencyNeeded, 1) << "he can pay with what waits to be shown";
    player.RevealOnCurrencyBar(page.get(), SC, 40);
    EXPECT_EQ(player.Balance(SC), before + 45);
    other.reset();                                    // a page that has gone holds nothing back
    pay(1);
    EXPECT_EQ(player.Balance(SC), before + 51);
    player.RevealAllOnCurrencyBar(page.get());
    EXPECT_EQ(player.Balance(SC), before + 61);
    player.HideFromCurrencyBar(page.get(), SC, before + 61);
    pay(-30);                                         // he buys something with it
    player.RevealAllOnCurrencyBar(page.get());
    EXPECT_EQ(player.Balance(SC), before + 31);
    pay(30);
    player.HideFromCurrencyBar(page.get(), SC, 1'000'000);
    pay(1);
    EXPECT_EQ(player.Balance(SC), 0);
    Frames(610, 1);                                   // for ten minutes at most
    pay(1);
    EXPECT_EQ(player.Balance(SC), before + 63);

    player.userCurrency->AddCurrency(SC, -20, false);
    player.HideFromCurrencyBar(page.get(), SC, 20);
    Frames(610, 1);                                   // he comes back to the page after a coffee
    player.RevealAllOnCurrencyBar(page.get());
    EXPECT_EQ(player.Balance(SC), before + 63);
    EXPECT_TRUE(log.starts_with("SC" + std::to_string(before + 5) + " SC" + std::to_string(before + 45))) << log;
}

TEST_F(ClientTest, ARecordThatIsNoneBecomesNoFlightWithoutAName) {
    const OrderedMap<std::string, std::string> records{{"Slots", R"([null, {"SlotID": 7}, null])"}, {"Contracts", "[null]"}};
    Shown().ReinitializeTitleData({"", server->loginResult(), records, server->datasets(), {}});
    ASSERT_EQ(Shown().userSlots.size(), 1u);
    EXPECT_EQ(Shown().userSlots[0]->SlotID, 7);
    EXPECT_TRUE(Shown().userContracts.empty());
    EXPECT_TRUE(Logged("Removed 2 items from user slots"));
    EXPECT_TRUE(Logged("UserContractData: a contract is null"));
}

TEST_F(ClientTest, APlayerIsWhatTheServerKeepsOfHim) {
    EXPECT_EQ(Shown().prettyDisplayName, "Guest");
    EXPECT_EQ(Shown().AirlineID(), "XGue");
    EXPECT_TRUE(Shown().IsTutorialCompleted());
    EXPECT_EQ(Shown().GetNextObjective().label.empty(), false);
    Change([&](auto& player) {
        player.PremiumAccount = PremiumAccount{player.now + 100};
        player.StatisticsOf(player.StatAircrafts, "S340").IsPremium = true;
        player.TutorialStatuses = {{.TutorialCode = "legacy"}};
        player.Consumables = {{"buy_airplane", 2}};
    });
    auto& player = Shown();
    EXPECT_TRUE(player.HasPacc());
    EXPECT_FALSE(player.IsTutorialCompleted());
    EXPECT_EQ(player.PremiumFactor("S340"), 2);
    EXPECT_GT(player.ContractFactor(), 1);
    const auto gifts = player.GetAirplanesAvailableWithConsumable();
    ASSERT_EQ(gifts.size(), 2u);
    EXPECT_LE(gifts[0]->PlaneCost, gifts[1]->PlaneCost);
    EXPECT_FALSE(player.IsAirplaneLocked("S340"));
    EXPECT_TRUE(player.IsAirplaneLocked("A380"));
    EXPECT_TRUE(player.IsAirplaneLocked(500));
    EXPECT_EQ(player.GetRemainingRoutesCountFor("nowhere"), -1);

    // What he can't pay, and what would make up for it.
    EXPECT_EQ(PurchasingUtils::CheckSoftCurrency(player.Balance(SC)).status, PurchasingUtils::Status::OK);
    const auto short_ = PurchasingUtils::CheckSoftCurrency(player.Balance(SC) + 150);
    EXPECT_EQ(short_.softCurrencyNeeded, 150);
    EXPECT_EQ(short_.premiumNeeded(), Rules::SoftToHard(server->datasets()->configData, 150));
    const auto missing = PurchasingUtils::CheckMissingInventory(
        {{RewardType::Consumable, 3, "buy_airplane"}, {RewardType::HC, 1, {}}, {RewardType::PP, 1e6f, {}}});
    EXPECT_EQ(missing.size(), 2u);
    EXPECT_EQ(missing.at(RewardType::Consumable), 1);
}

TEST_F(ClientTest, AnAchievementIsCollectedLevelByLevel) {
    Change([](auto& player) {
        (*player.Statistics)["Route"] = 120,
        player.AirRoutes = std::vector<AirRouteRecord>(120, {"S340SBSPSBGL", "S340", "SBSP", "SBGL", 1});
    });
    auto* routes = Shown().GetAchievementInfo("achiev_routes");
    ASSERT_TRUE(routes && routes->hasToCollect);
    EXPECT_EQ(routes->GetCollectableCount(), 2);
    EXPECT_EQ(routes->targetProgress, 10);
    for (int level = 0; level < 2; ++level) {
        EXPECT_TRUE(routes->hasToCollect);
        server->playerUtilsAPI->UnlockAchievement(*routes, Reply);
        Agree("an achievement");
    }
    EXPECT_FALSE(routes->hasToCollect);
    EXPECT_EQ(routes->targetProgress, 400);
    EXPECT_EQ(answers, 2);
}

TEST_F(ClientTest, AChallengeGoesFromPeriodToPeriod) {
    const ChallengeInfoData info{
        .Rank = 2, .LeaderboardKey = "Challenge2", .NumberT = 3, .DurationMM = 30, .Cost = 10, .FreeStart = 2, .Increment = 2.5f};
    const ConfigData config{.TurnamentInactiveDelta = 100, .TournamentPivotDate = 0};
    struct { int version, tries, leaderboard, reset; State state;
    } cases[] = {{-1, 0, 4, 9000, State::STARTABLE}, {4, 2, 4, 9000, State::STARTED}, {4, 2, 4, 7250, State::WAITING_RESULTS},
        {4, 3, 5, 9000, State::COLLECTABLE}, {4, 0, 5, 9000, State::EXPIRED}, {4, 3, 6, 9000, State::EXPIRED},
        {4, 3, 5, 7000, State::EXPIRED}};
    for (auto& c : cases) {
        UserTournamentSubscriptionData mine(
            {.ChallengeID = 1, .LeaderboardID = "Challenge2", .Version = c.version, .NumberOfTries = c.tries});
        mine.RefreshState(info, config, 7200, {c.leaderboard, c.reset});
        EXPECT_EQ(mine.state(), c.state) << c.version << " " << c.tries << " " << c.leaderboard << " " << c.reset;
        if (c.state == State::STARTABLE) EXPECT_EQ(mine.ChallengeID, 201);
    }
    UserTournamentSubscriptionData mine({.ChallengeID = 201, .LeaderboardID = "Challenge2", .Version = 4});
    mine.RefreshState(info, config, 7200, {4, 9000});
    for (auto [tries, cost] : {std::pair{0, 0}, {1, 0}, {2, 10}, {3, 12}, {4, 15}}) {
        mine.NumberOfTries = tries;
        EXPECT_EQ(mine.GetCurrentTryCost(), cost) << tries;
    }
}

TEST_F(ClientTest, ALongAirRouteBendsOnTheMap) {
    auto legs = [](const char* from, const char* to) { return UserAirRouteData({"", "", from, to, 0}).RoutePath().size() - 1; };
    EXPECT_EQ(legs("SBSP", "SBGL"), 1u);
    EXPECT_GE(legs("SBSP", "LFPG"), 14u);
}
}  // namespace
