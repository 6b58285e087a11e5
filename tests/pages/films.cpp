#include "backend/client/flight_activity_api.h"
#include "backend/host/local_backend.h"
#include "backend/world_lookup.h"
#include "career/player_data.h"
#include "flight/overlay/flight_pages.h"
#include "flight/levels/level.h"
#include "stranger.h"
using namespace game;

// What a player gets for a film that he watches to its end.
struct FilmsForMore : Stranger {
    static int Money() { return Career().Balance(CurrencyType::SC); }
    void Watch(const char* offer) {
        Tap(offer);
        ASSERT_TRUE(Until([] { return Says("Thanks for watching!"); }));
        Back();
        EXPECT_FALSE(Says("Thanks for watching!"));
    }
    ~FilmsForMore() override { Level::ActiveLevel = nullptr; }
    static void ShowDebrief(const std::shared_ptr<RW_FlightActivity>& flight) {
        Node& node = Node::Make("Level");              // only its marks are wanted
        node.SetActive(false);
        auto& level = node.Add<Level>();
        level.marks.FlightPath = level.marks.Comfort = level.marks.Landing = level.marks.TaxiwayPath = 1;
        Level::ActiveLevel = &level;
        RW_Main::Activity = flight;
        ServerPlayFab::current()->flightActivityAPI->StartFlightActivity(*flight, false);
        auto page = MissionEndContentFactory::CreateMissionEndContent(*flight);
        dynamic_cast<IMissionEndContent&>(*page).InitAsCompleted();
        page->ShowImmediately();
    }
};

// With a premium account, too: who has paid for one misses nothing that others are offered.
TEST_F(FilmsForMore, AHiredPilotBringsMore) {
    ReachHome();
    for (auto [hours, pay] : {std::pair(0, 500), {1, 750}}) {
        auto player = dynamic_cast<LocalBackend&>(Backend::Get()).Player();
        player.PremiumAccount->End = player.now + hours * 3600;
        player.Workers = {{.WorkerID = 1,
            .AirplaneID = Career().GetUnlockedAirplanes().at(0)->AirplaneID,
            .AirportHubID = "SBSP",
            .AirportOtherID = "SBGL",
            .FlightDuration = 600,
            .RewardVCS = 400,
            .RewardVCSAD = 150,                        // he was sent while there was a premium account
            .StartTS = player.now - 3600}};
        player.Save();
        ApplicationContext::current()->Restart();
        ASSERT_TRUE(Until([] { return !Find("Fly"); }));
        ASSERT_TRUE(Until([] { return bool(Find("Fly")); }, 20000));
        const int money = Money();
        Tap("Routes");
        Watch("Collect +25%");
        EXPECT_TRUE(Until([&] { return Money() == money + pay; })) << Money() - money;
    }
}

TEST_F(FilmsForMore, AFlightForAnotherAirlinePaysHalfAsMuchAgain) {
    ReachHome();
    auto flight = *std::ranges::find_if(RW_Main::ActivitiesList, [](auto& each) { return each->IsRewardInSoft(); });
    flight->ChooseReward(0);
    const int money = Money();
    ShowDebrief(flight);
    ASSERT_TRUE(Until([] { return bool(Find("Reward +50%")); }));
    const int earned = Money() - money;
    EXPECT_GT(earned, 0);
    Watch("Reward +50%");
    EXPECT_EQ(Money() - money, earned + RoundToInt(float(earned) * 0.5f));
    EXPECT_FALSE(Find("Reward +50%"));                 // once
    ASSERT_TRUE(Until([] { return !dynamic_cast<ServerPlayFab&>(*IServer::current).HasPendingRequests(); }));
    EXPECT_EQ(dynamic_cast<LocalBackend&>(Backend::Get()).Player().Has(CurrencyType::SC), Money());
}

TEST_F(FilmsForMore, AContractPaysMoreAtTheEndOfItsLastFlight) {
    ReachHome();
    auto& career = Career();
    const std::string airplane = career.GetUnlockedAirplanes().at(0)->AirplaneID;
    auto& tables = *Datasets::current();
    auto offer = std::make_shared<RW_Contract>(*Rules::LastCompleted(tables, airplane, career), *tables.GetContractDetail("Generic"),
        airplane, "SBSP", std::vector<std::string>{WorldLookup::Reachable(airplane, "SBSP").at(0)->Ident});
    ServerPlayFab::current()->flightActivityAPI->AcceptContract(offer, {});
    RW_Main::IsQuickFlightActivity = true;
    const auto flights = career.userContracts.back()->SlotActivities();
    ASSERT_EQ(flights.size(), 1u);
    const int money = Money(), pay = career.userContracts.back()->TrueReward();
    ShowDebrief(flights[0]->Activity);
    ASSERT_TRUE(Until([] { return bool(Find("Contract +25%")); }));
    Watch("Contract +25%");
    EXPECT_TRUE(Until([&] { return Money() == money + int(std::ceil(float(pay) * 1.25f)); })) << Money() - money << " for " << pay;
}

TEST_F(FilmsForMore, TheMapHasAGiftAndTellsWhenThereIsAnotherOne) {
    ReachHome();
    const int diamonds = Career().Balance(CurrencyType::HC);
    Tap("Routes");
    Watch("A gift for you");
    EXPECT_TRUE(Until([&] { return Career().Balance(CurrencyType::HC) == diamonds + 1; }));
    EXPECT_TRUE(Until([] { return Says("Next gift in 3h 59min"); }));
    EXPECT_FALSE(Find("A gift for you"));
}
