#include "mid_career.h"
#include "backend/client/license_api.h"
#include "features/activities/contracts_generator.h"
using namespace game;

TEST_F(MidCareer, AHubThatOpensWhileHeIsAtHomeHasFlightsForOthersAtOnce) {
    Reach(4);
    Fulfil(RW_Main::Contracts.at(0));
    Tap("Collect");
    ASSERT_TRUE(Until([] { return Career().userAirports.size() == 2 && Answered(); }));
    std::set<std::string> hubs;
    for (auto& flight : RW_Main::ActivitiesList) hubs.insert(flight->UserSlot->AirportID);
    EXPECT_EQ(hubs, (std::set<std::string>{"SBGL", "SBSP"}));
    EXPECT_EQ(RW_Main::ActivitiesList.size(), Career().userSlots.size());
}

TEST_F(MidCareer, AnAirplaneWhoseLastLicenceHeBuysFliesWithAHiredPilotAtOnce) {
    Reach(8, [](HostPlayer& player) {
        player.Give(CurrencyType::HC, 100);
        for (auto& airplane : player.titles.airplanesData) {
            const std::string last = player.titles.GetLicensesOfAirplane(airplane->AirplaneID).back()->LicenseID;
            std::erase_if(*player.Patents, [&](auto& record) { return record.LicenseID == last; });
        }
    });
    ASSERT_FALSE(ContractsGenerator::OfferForFreeAirplane());
    ASSERT_TRUE(ServerPlayFab::current()->licenseAPI->FinishUnlockLicense("A1_L4", true, true));
    ASSERT_TRUE(Until(Answered));
    const auto offer = ContractsGenerator::OfferForFreeAirplane();
    ASSERT_TRUE(offer);
    EXPECT_EQ(offer->AirplaneID, "S340");
    Flights().ActivateWorkerContract(offer, {});
    EXPECT_TRUE(Until(Answered));
    EXPECT_TRUE(Career().IsAway("S340"));
}
