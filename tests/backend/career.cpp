#include "backend_test.h"

#include "model/charter_fleet.h"

namespace {
using enum CurrencyType;
using Activity = RW_FlightActivityType;

// Somebody who plays well, by calls alone: what he wants follows from what he has.
struct CareerTest : BackendTest {
    template<class R = NoParameters> Json Must(const std::string& function, const R& request = {}) {
        Json answer = Call(function, request);
        EXPECT_EQ(refused, "") << function;
        return answer;
    }
    void Fly(int slot, const std::string& flight, Activity type, bool inSoft, int soft, int points) {
        Must("StartFlightActivity", StartFlightRequest{.FlightID = flight, .SlotID = slot, .ActivityType = type, .DepartureAirport = "SBSP",
                                                       .ArrivalAirport = "SBGL", .IsVCSReward = inSoft});
        backend->SkipTime(240);
        Must("EndFlightActivity", EndFlightRequest{.FlightID = flight, .SlotID = slot, .PPReward = points, .SoftReward = soft, .FlightDuration = 240});
    }
    // A landing for another airline.
    void Earn(CurrencyType currency) {
        int slot = 0;
        while (!slot) {
            for (auto& record : *Player().Slots) if (record.SlotID > 0 && record.RefreshFinishDate <= backend->Now()) slot = record.SlotID;
            if (!slot) backend->SkipTime(600);
        }
        const std::string flight = "G" + std::to_string(++flights);
        SlotActivity activity{.SlotID = slot, .ActivityType = Activity::LANDING, .Duration = 3600, .FlightID = flight, .AirplaneID = "S340"};
        Must("AssignActivities", AssignRequest{ToJson(std::vector{activity})});
        Fly(slot, flight, Activity::LANDING, currency == SC, 80, 10);
    }
    void FulfilContract() {
        auto player = Player();
        const auto& airplane = *std::ranges::find_if(*player.ContractSituation, [](auto& row) { return row.AvailableCount > 0; });
        const LicenseData& license = player.LastLicense(airplane.AirplaneID);
        const auto kind = player.titles.GetContractDetail("Generic");
        AcceptContractRequest offer{.TemplateID = "Generic", .AirplaneID = airplane.AirplaneID, .AirportHubID = "SBSP", .AirportOtherID = "SBGL",
                                    .Reward = int(kind->RewardMult * float(license.Reward_LD)), .Cost = Rules::CostOfContract(*kind, license)};
        offer.ContractID = offer.AirplaneID + "SBSP" + offer.AirportOtherID;
        const int slot = -1000 - ++flights;
        offer.AssignActivities = ToJson(std::vector{SlotActivity{.SlotID = slot, .ActivityType = Activity::LANDING, .FlightID = offer.ContractID + "0"}});
        while (Has(PP) < offer.Cost) Earn(PP);
        Must("AcceptContract", offer);
        Fly(slot, offer.ContractID + "0", Activity::LANDING, false, 0, license.PPReward);
        const int before = Has(SC);
        Must("CollectContract", CollectContractRequest{offer.ContractID});
        EXPECT_EQ(Has(SC), before + offer.Reward);
        Must("CollectContract", CollectContractRequest{offer.ContractID});                   // once more pays nothing
        EXPECT_EQ(Has(SC), before + offer.Reward);
    }
    // The cheapest exam or airplane that is open.
    bool Learn() {
        auto player = Player();
        std::shared_ptr<LicenseData> wish;
        for (auto* table : {&player.titles.licenseData, &player.titles.licenseZeroData}) for (auto& license : *table)
            if (Rules::StatusOf(*license, player) == LicenseStatus::AVAILABLE && (!wish || license->VCS < wish->VCS)) wish = license;
        if (!wish) return false;
        while (Has(SC) < Rules::PriceOf(*wish, player)) Earn(SC);
        if (wish->IsZero()) return Must("BuyAircraft", BuyAircraftRequest{wish->LicenseID}), true;
        Must("StartUnlockLicense", LicenseRequest{wish->LicenseID});
        Call("EnableLicense", EnableLicenseRequest{wish->LicenseID});
        EXPECT_NE(refused, "") << "the wait has only begun";
        backend->SkipTime(Rules::WaitFor(*wish, player));
        Must("FinishUnlockLicense", FinishLicenseRequest{wish->LicenseID});
        Must("EnableLicense", EnableLicenseRequest{wish->LicenseID});
        return true;
    }
    int flights = 0;
};

TEST_F(CareerTest, LeadsFromTheFirstLoginToTheThirdHub) {
    for (int day = 0; Player().Hub().HubCount < 3 && day < 400; ++day) {
        auto player = Player();
        if (player.Routes() < Rules::RoutesAllowed(player.titles, *player.Patents)) FulfilContract();
        else ASSERT_TRUE(Learn()) << "with " << player.Routes() << " routes on level " << player.Level() << " there is nothing to do";
        if (HasFailure()) break;
    }
    auto player = Player();
    EXPECT_EQ(player.Hub().HubCount, 3);
    EXPECT_EQ(int(player.AirRoutes->size()), player.Routes());
    EXPECT_GT(player.Level(), 2);
    EXPECT_GT(Has(SC), 0);
}

}  // namespace
