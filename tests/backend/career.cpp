#include "career/player_data.h"
#include "client_test.h"

namespace {

// Somebody who plays well, by the game's own calls and nothing else: what he wants follows from what he is shown.
struct CareerTest : ClientTest {
    FlightActivityAPI& flights = *server->flightActivityAPI;
    int flown = 0;

    // A landing for another airline.
    void Earn(CurrencyType currency) {
        SlotRecord* slot = nullptr;
        while (!slot) {
            for (auto* place : Shown().Slots()) if (place->RefreshFinishDate <= Shown().Now()) slot = place;
            if (!slot) Wait(600);
        }
        const auto license = Rules::LastCompleted(*server->datasets(), "S340", Shown());
        const auto row = server->datasets()->GetSlotDistributionByHubCount(Shown().HubCount());
        SlotRecord landing;
        static_cast<SlotActivity&>(landing) = {.SlotID = slot->SlotID,
            .ActivityType = Activity::LANDING,
            .Duration = 3600,
            .FlightID = "G" + std::to_string(++flown),
            .AirplaneID = "S340"};
        flights.AssignActivities({landing});
        const bool inSoft = currency == SC;
        Fly(Of(landing, inSoft), inSoft ? Rules::GrindReward(*row, *license, Activity::LANDING) : 0,
            inSoft ? 0 : Rules::GrindPoints(*row, *license));
    }
    void FulfilContract() {
        const auto mine = Shown().GetUnlockedAirplanes();
        auto airplane = std::ranges::find_if(
            mine, [&](auto& airplane) { return Shown().GetAirplaneContractAvailableCount(airplane->AirplaneID) > 0; });
        ASSERT_NE(airplane, mine.end());
        auto offer = Offer((*airplane)->AirplaneID);
        while (Shown().Balance(PP) < offer->ActivationCost()) Earn(PP);
        Accept(offer);
        const int points = server->datasets()->GetLicenseData(offer->LicenseID)->PPReward;
        for (auto& flight : UserContractData::Slots(Contract().SlotActivities())) Fly(Of(*flight, false), 0, points);
        flights.CollectContract(offer->ContractID, Done);
        Agree("its end");
    }
    // The cheapest exam or airplane that is open.
    bool Learn() {
        auto& tables = *server->datasets();
        auto& licenses = *server->licenseAPI;
        std::shared_ptr<LicenseData> wish;
        for (auto* table : {&tables.licenseData, &tables.licenseZeroData}) for (auto& license : *table)
            if (Rules::StatusOf(*license, Shown()) == LicenseStatus::AVAILABLE && (!wish || license->VCS < wish->VCS)) wish = license;
        if (!wish) return false;
        while (Shown().Balance(SC) < Rules::PriceOf(*wish, Shown())) Earn(SC);
        if (wish->IsZero()) {
            EXPECT_TRUE(licenses.BuyAircraft(wish->LicenseID, {}, {}, false, false));
        } else {
            EXPECT_TRUE(licenses.StartUnlockLicense(wish->LicenseID));
            EXPECT_FALSE(licenses.EnableLicense(wish->LicenseID, false)) << "the wait has only begun";
            Wait(Rules::WaitFor(*wish, Shown()) + 1);
            EXPECT_TRUE(licenses.FinishUnlockLicense(wish->LicenseID, false, false));
            EXPECT_TRUE(licenses.EnableLicense(wish->LicenseID, false));
        }
        Agree("an exam, or an airplane");
        return true;
    }
};

TEST_F(CareerTest, LeadsFromTheFirstLoginToTheThirdHub) {
    std::string hubs;
    int levels = 0, pilots = 0;
    PlayerData::AirportsUpdated.Add(server.get(), [&](auto& hub) { hubs += hub->Ident + " "; });
    PlayerData::LevelUp.Add(server.get(), [&](int before, int now) { levels += now - before; });
    PlayerData::WorkerAdded.Add(server.get(), [&] { ++pilots; });
    for (int day = 0; Shown().HubCount() < 3 && day < 400; ++day) {
        if (Shown().CanOpenAirRoute()) FulfilContract();
        else ASSERT_TRUE(Learn()) << "with " << Shown().Routes() << " routes on level " << Shown().Level() << " there is nothing to do";
        if (HasFailure()) break;
    }
    EXPECT_EQ(Shown().HubCount(), 3);
    EXPECT_EQ(Shown().Level(), 1 + levels);
    EXPECT_GT(levels, 1);
    EXPECT_EQ(size_t(pilots), Shown().userWorkers.size());
    EXPECT_EQ(hubs, Shown().userAirports[1]->Ident + " " + Shown().userAirports[2]->Ident + " ");
    EXPECT_EQ(backend->Player().Level(), Shown().Level());
    EXPECT_GT(Shown().Balance(SC), 0);
}

}  // namespace
