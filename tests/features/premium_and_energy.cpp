/*
 * Follows two things that run by the clock: a premium account, whose factors apply only until it
 * ends, and an airplane's tank, which fills with time and asks for more when it is due. A search
 * for boosters is checked between them. The premium test sets the account's end at the backend and
 * lets time pass; the energy test catches the tank's requests and answers them by hand, so it
 * decides when one succeeds or fails.
 */
#include "../backend/client_test.h"
#include "career/player_data.h"
#include "career/premium_account_manager.h"
#include "features/economy/energy_display.h"

namespace {
struct Premium : ClientTest {
    // The switch is static, so it goes back on even if the test ends early.
    ~Premium() override { FeatureManager::HasPacc = true; }
};

TEST_F(Premium, MultipliesWhatContractsAndPilotsPayWhileItRuns) {
    using Manager = PremiumAccountManager;
    auto factors = [] {
        return std::array{
            Manager::ContractMultiplier(), Manager::WorkerMultiplier(), Manager::MissionMultiplier(), Manager::EventPointsMultiplier()};
    };
    const std::array raw{Manager::RawContractMultiplier(), Manager::RawWorkerMultiplier(), Manager::RawMissionMultiplier(),
        Manager::RawEventPointsMultiplier()};
    const std::array plain{1.f, 1.f, 1.f, 1.f};
    // Were this factor 1, the checks below couldn't tell a contract under a running account from
    // one without.
    EXPECT_GT(raw[0], 1);
    EXPECT_EQ(factors(), plain);
    auto offer = Offer(Shown().GetUnlockedAirplanes().at(0)->AirplaneID);
    const int without = offer->TrueReward();
    EXPECT_EQ(offer->TruePaccReward(), Rules::Floor(raw[0] * float(offer->Reward)));
    Change([](HostPlayer& player) { player.PremiumAccount->End = player.now + 100; });
    EXPECT_EQ(factors(), raw);
    EXPECT_EQ(offer->TrueReward(), offer->TruePaccReward());
    EXPECT_EQ(offer->TrueNonPaccReward(), without);
    FeatureManager::HasPacc = false;                   // the feature is switched off
    EXPECT_EQ(factors(), plain);
    FeatureManager::HasPacc = true;
    int told = 0;
    PlayerData::PremiumAccountUpdated.Add(&Node::Make("Listener"), [&] { ++told; });
    Wait(101);
    EXPECT_EQ(factors(), plain);
    Frames(2);
    EXPECT_EQ(told, 1) << "the season and the free flights have to know that it is over";
}

TEST_F(Premium, BoostersAreFoundByTheirKindAndWhatTheyAreFor) {
    Shown().Boosters = {{.id = 1, .type = BoosterType::CargoCapacity, .ref = "7"},
        {.id = 2, .type = BoosterType::CargoInsurance, .ref = "7", .ends = 1}, {.id = 3, .type = BoosterType::CargoInsurance, .ref = "7"}};
    // Boosters 2 and 3 both fit the kind and the ref; 2 stands first and is the only one with an
    // end.
    EXPECT_EQ(BoostersManager::FindBooster(BoosterType::CargoInsurance, "7")->id, 2);
    EXPECT_FALSE(BoostersManager::FindBooster(BoosterType::CargoInsurance, "8"));
}

struct Energy : WorldTest {
    int asked = 0;
    Callback<const AirplaneEnergyData&> answer;
    Callback<> failed;
    AirplaneEnergyState tank{"A320", {.fuelAmount = 3, .fuelCap = 4, .rechargeAmount = 1, .rechargeTime = 120},
        [this](auto&, auto given, auto lost) { ++asked, answer = given, failed = lost; }};
    Node& shown = *Instantiate("UI/CharterPlaneInfo", &Node::Make("Page")).Find("Words/Tank");
    // A hidden label reads as empty, as the two beside the full tank do.
    std::string Text(const char* part) { auto label = shown.Find(part)->Get<Label>(); return label->node->Active() ? label->Text() : ""; }
};

TEST_F(Energy, ShowsTheTankAndAsksForMoreWhenItIsDue) {
    shown.Get<EnergyDisplay>()->InitDisplay(tank);
    EXPECT_EQ(Text("Line/Now"), "3 / 4");
    // 90 of 120 seconds are three quarters of a unit: 3 + 0.75 = 3.75 of 4.
    Frames(90, 1);
    EXPECT_NEAR(shown.Find("Bar")->Get<ProgressBar>()->Value(), 3.75f / 4, 0.01f) << "three, and most of the next";
    EXPECT_EQ(asked, 0);
    // 125 seconds in all, just past the 120 that one unit takes, so one request goes out.
    Frames(35, 1);
    ASSERT_EQ(asked, 1);
    failed();                                          // the answer got lost: it may ask again
    tank.TryToClaimEnergy({});
    ASSERT_EQ(asked, 2);
    // The second request is still open, so this call sends no third.
    tank.TryToClaimEnergy({});
    EXPECT_EQ(asked, 2);
    answer({.fuelAmount = 4, .fuelCap = 4, .rechargeAmount = 1, .rechargeTime = 120});
    Frames(1);
    EXPECT_EQ(Text("Line/Now"), "4 / 4");
    EXPECT_EQ(Text("Line/More") + Text("Line/Time"), "");
    EXPECT_EQ(shown.Find("Bar")->Get<ProgressBar>()->Value(), 1);
    tank.DepleteEnergy({.fuelAmount = 1, .fuelCap = 4, .rechargeAmount = 1, .rechargeTime = 120});
    EXPECT_EQ(Text("Line/Now"), "1 / 4");
}
}  // namespace
