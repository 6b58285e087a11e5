#include "../backend/client_test.h"
#include "career/player_data.h"
#include "features/activities/grind_activities_manager.h"

// What he flies for other airlines.
struct OtherAirlines : ClientTest {};

// At his first hub no large airplane gets off the ground.
TEST_F(OtherAirlines, SendALargeAirplaneToALongRunway) {
    Change([](HostPlayer& player) {
        for (auto* licence : {"A18_L0", "A18_L1"}) player.GiveAirplane(licence);     // of a Boeing 767
        (*player.Statistics)["Level"] = 38;
        for (int i = 0; i < player.titles.hubData.at(2)->Route; ++i)
            player.AirRoutes->push_back({"S340SBSPSBGL", "S340", "SBSP", "SBGL", player.now});
    });
    ASSERT_GT(Shown().userAirportsPlayable.size(), 1u);
    int large = 0;
    for (int i = 0; i < 40; ++i) {
        for (auto& slot : Shown().userSlots) slot->Clear();
        GrindActivitiesManager::Instance().InitActivities();
        for (auto& slot : Shown().userSlots) {
            EXPECT_FALSE(slot->FlightID.empty()) << slot->AirplaneID << " at " << slot->AirportID;
            large += slot->AirplaneID == "B767";
        }
    }
    EXPECT_GT(large, 0);
}

// The list changes as soon as the wait begins, not with the next flight.
TEST_F(OtherAirlines, PayLessMoneyWhileHeWaitsForAnExam) {
    Change([](auto& player) { (*player.Statistics)["Level"] = 4; });
    Give(HC, 500);
    GrindActivitiesManager::Instance().InitActivities();
    auto paid = [] { return std::ranges::count_if(RW_Main::ActivitiesList, [](auto& flight) { return flight->IsRewardInSoft(); }); };
    auto& tables = *server->datasets();
    const int allowed = tables.GetHubData(int(Shown().userAirports.size()))->GrindLicense;
    ASSERT_GT(paid(), allowed);

    auto exam = std::ranges::find(tables.licenseData, LicenseStatus::AVAILABLE, [](auto& each) { return each->GetLicenseStatus(); });
    ASSERT_TRUE(exam != tables.licenseData.end() && server->licenseAPI->StartUnlockLicense((*exam)->LicenseID));
    EXPECT_EQ(paid(), allowed);
}

// Points stay points, and coins stay coins, when he closes the game and comes back.
TEST_F(OtherAirlines, PayTheSameAfterANewStart) {
    GrindActivitiesManager::Instance().InitActivities();
    OrderedMap<std::string, int> kept;
    ASSERT_TRUE(FromJson(Preferences::GetString("GRT_"), kept));
    int offers = 0;
    for (auto& slot : Shown().userSlots) {
        if (!slot->Activity) continue;
        ++offers;
        EXPECT_EQ(kept[std::to_string(slot->SlotID)], slot->Activity->IsRewardInSoft() ? 0 : 1) << slot->SlotID;
    }
    EXPECT_GT(offers, 0);
}
