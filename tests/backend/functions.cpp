#include "backend_test.h"

#include "backend/host/function.h"

namespace {
using enum CurrencyType;

TEST_F(BackendTest, ANewPlayerHasAnAirplaneMoneyAndOffers) {
    auto player = Player();
    EXPECT_EQ(player.Has(SC), 1500);
    EXPECT_EQ(player.Has(HC), 13);
    EXPECT_EQ(player.Patents->size(), 3u);
    EXPECT_EQ(int(player.Slots->size()), player.Hub().Grind);
    EXPECT_GT(player.ContractSituation->at(0).AvailableCount, 0);
    auto login = backend->LogIn({.identity = {IdentityKind::Custom, "tester"}, .createAccount = false});
    for (auto* key : {"Patents", "FlightPlan", "Airline", "Slots", "AirRoutes", "Contracts", "ContractSituation", "AchievementStatus",
                      "LastDailyCollect", "TutorialStatuses", "Workers", "SpendingBuffer"})
        EXPECT_TRUE(login.readOnlyData->contains(key)) << key;
}

// Whatever is sent: a function answers or refuses, and no line says that something broke.
TEST_F(BackendTest, EveryFunctionTakesOddParameters) {
    for (auto& [name, run] : ServerFunction::All()) {
        if (name == "DeleteUser") continue;
        for (const char* odd : {"{}", "null", "[]", "5", "\"text\"", "{\"LicenseID\": [1], \"SlotID\": \"x\", \"Count\": -7}",
                                "{\"SlotID\": 999999999999, \"Amount\": -2147483648, \"AirplaneID\": \"S340\", \"AssignActivities\": \"[{}]\"}"})
            backend->Run({.FunctionName = name, .FunctionParameter = Json::Of(std::string("{\"Context\": {}, \"Parameters\": ") + odd + "}")});
    }
    EXPECT_LE(Has(SC), 1500);
    EXPECT_LE(Has(HC), 13);
}

}  // namespace
