#include "backend_test.h"

#include "backend/host/function.h"
#include "backend/requests/charter_fleet.h"
#include "model/flight_pass.h"
#include "model/quests.h"

namespace {

struct QuestTest : BackendTest {
    std::vector<MissionData> Told() {
        const auto sets = Call("MissionsGetInitializedAssignments").As<MissionAssignmentSetsData>();
        std::vector<MissionData> all;
        for (auto* set : {&sets.dailyMissions, &sets.weeklyMissions, &sets.monthlyMissions}) {
            EXPECT_TRUE(set->startTsSec <= backend->Now() && backend->Now() < set->endTsSec);
            all.insert(all.end(), set->missions.begin(), set->missions.end());
        }
        return all;
    }
    int ValueOf(const std::string& type) {             // -1: there is no such quest now
        const auto quests = Told();
        auto found = std::ranges::find(quests, type, &MissionData::type);
        return found == quests.end() ? -1 : found->currentValue;
    }
    void WaitFor(const std::string& type) { for (int day = 0; day < 60 && ValueOf(type) < 0; ++day) backend->SkipTime(86400); }
    static std::string Ids(const std::vector<MissionData>& quests) {
        std::vector<int> ids;
        for (auto& quest : quests) ids.push_back(quest.playerMissionId);
        return ToJson(ids);
    }
    void DoEverything(int times) {
        Change([=](HostPlayer& player) {
            for (int i = 0; i < times; ++i) {
                HostHooks::flown(player,
                    {.AirplaneID = "S340",
                        .AirportID = "SBGL",
                        .Type = RW_FlightActivityType::FLIGHT_COMPLETE,
                        .Seconds = 600,
                        .Perfect = true});
                HostHooks::contractCollected(player, {.IsADView = true});
                HostHooks::licenseBegun(player, {});
            }
        });
    }
    int Xp() { return Call("FlightPassGetData").As<FlightPassSeasonData>().FlightPassData->currentXp; }
};

TEST_F(QuestTest, AreDrawnForEachTimeAndStayUntilItIsOver) {
    const auto first = Told();
    EXPECT_EQ(first.size(), 8u);
    EXPECT_EQ(Ids(Told()), Ids(first));
    std::set<int> ids;
    for (int day = 0; day < 40; ++day, backend->SkipTime(86400)) for (auto& quest : Told()) ids.insert(quest.playerMissionId);
    EXPECT_GE(ids.size(), 40u * 3 + 5 * 3 + 2 * 2) << "an old quest never comes back under its number";
}

TEST_F(QuestTest, CountWhatWasFlown) {
    for (auto& quest : Told()) EXPECT_EQ(quest.currentValue, 0);
    Change([](HostPlayer& player) {
        HostHooks::flown(player, {.Type = RW_FlightActivityType::LANDING, .Seconds = 100});
        HostHooks::flown(player, {.Type = RW_FlightActivityType::LANDING_COMPLETE, .Seconds = 100, .Crashed = true});
    });
    const std::map<std::string, int> counts{{"LANDING", 1}, {"AIR_TIME", 200}};
    for (auto& quest : Told()) EXPECT_EQ(quest.currentValue, counts.contains(quest.type) ? counts.at(quest.type) : 0) << quest.type;
}

// With premium he is offered no film that adds to a contract.
TEST_F(QuestTest, AContractHasItsBonusByAFilmOrAPremiumAccount) {
    WaitFor("BOOST_CONTRACT");
    auto boosted = [this] { return ValueOf("BOOST_CONTRACT"); };
    ASSERT_EQ(boosted(), 0);
    Change([](HostPlayer& player) { HostHooks::contractCollected(player, {}); });
    EXPECT_EQ(boosted(), 0);
    Change([](HostPlayer& player) {
        player.PremiumAccount->End = player.now + 3600;
        HostHooks::contractCollected(player, {});
    });
    EXPECT_EQ(boosted(), 1);
}

// One of the charter fleet is a licence, too.
TEST_F(QuestTest, ALicenceIsBegunInEitherHangar) {
    WaitFor("BUY_LICENSE");
    Change([](HostPlayer& player) {
        player.Give({RewardType::GetAirplaneCharterFleet, 1, "S340B"});
        player.Give(CurrencyType::SC, 10000);
    });
    for (int i = 0; i < 2; ++i) Call("CharterFleet.Licenses.Start", CharterLicenseRequest{"S340B_B"});
    EXPECT_EQ(ValueOf("BUY_LICENSE"), 1);
}

TEST_F(QuestTest, PayOnceAndMoreWithAPremiumAccount) {
    for (bool premium : {false, true}) {
        Change([=](HostPlayer& player) { if (premium) player.PremiumAccount->End = player.now + 40 * 86400; });
        DoEverything(50);
        const auto quests = Told();
        int experience = 0, diamonds = 0;
        for (auto& quest : quests) {
            EXPECT_TRUE(quest.completed) << quest.type << " has " << quest.currentValue;
            for (auto& reward : quest.rewards) {
                if (reward.clientRewardType == RewardType::Xp) experience += int(reward.value * (premium ? 1.5f : 1));
                if (reward.clientRewardType == RewardType::HC) diamonds += int(reward.value);
            }
        }
        const int xp = Xp(), hard = Has(CurrencyType::HC);
        EXPECT_EQ(
            Call("MissionsClaimRewards", MissionsClaimRequest{Ids(quests)}).As<MissionsClaimRewardsData>().rewardedMissionIds->size(), 8u);
        EXPECT_TRUE(
            Call("MissionsClaimRewards", MissionsClaimRequest{Ids(quests)}).As<MissionsClaimRewardsData>().rewardedMissionIds->empty());
        EXPECT_EQ(Xp(), xp + experience);
        EXPECT_EQ(Has(CurrencyType::HC), hard + diamonds);
        backend->SkipTime(31 * 86400);
    }
}

TEST_F(QuestTest, WhatWasReachedYesterdayIsPaidToday) {
    DoEverything(50);
    Call("FlightPassClaimRewards");                    // its season may end, too
    int diamonds = Has(CurrencyType::HC);
    for (auto& quest : Told())
        for (auto& reward : quest.rewards)
            if (reward.clientRewardType == RewardType::HC) diamonds += int(reward.value);
    backend->SkipTime(31 * 86400);
    backend->LogIn({.identity = {IdentityKind::Custom, "tester"}});
    EXPECT_EQ(Has(CurrencyType::HC), diamonds) << "before he reads what he has";
    for (auto& quest : Told()) EXPECT_FALSE(quest.completed);
    EXPECT_EQ(Has(CurrencyType::HC), diamonds);
}

}  // namespace
