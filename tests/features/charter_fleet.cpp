#include "../backend/client_test.h"
#include "backend/requests/charter_fleet.h"
#include "backend/requests/flights.h"
#include "features/charter/charter_fleet_manager.h"
#include "features/free_flight/free_flight_manager.h"
#include "world/flights/tutorial_configs.h"
#include "world/rw_main.h"

struct Charter : ClientTest {
    Charter() { fleet.SetupInitialData(); Answered(); }
    ~Charter() override { fleet.ResetSelectedAirplane(); }
    using ClientTest::Fly;
    CharterFleetManager& fleet = CharterFleetManager::Instance();

    CharterFleetManager::CharterPlane Buy(const std::string& id, PurchaseType way) {
        auto airplane = fleet.GetCharterAirplane(id);
        fleet.PurchaseAirplane(*airplane->GetPurchaseOption(way));
        Answered();
        return airplane;
    }
    void Choose(const std::string& id) {
        fleet.SetSelectedAirplane(id);
        fleet.GetCharterAirplaneActivities(id);
        Answered();
    }
    std::vector<Reward> Fly(const CharterActivityData& flight, float grade) {
        std::vector<Reward> paid;
        fleet.StartFlight(flight, {}, {});
        fleet.EndFlight(flight, 300, grade, {&fleet, [&](auto& rewards) { paid = rewards; }});
        Answered();
        return paid;
    }
    CharterActivityData Flight(int number = 0) { return fleet.ActivitiesAt("SBSP")->at(size_t(number)); }
};

TEST_F(Charter, EveryFlightThatItOffersCanBeFlown) {
    RW_Main::LoadManagedAirports();                    // who has gates
    Give(SC, 1'000'000), Give(HC, 1000);
    for (auto& airplane : fleet.GetAllCharterAirplanes()) {
        Buy(airplane->airplaneId, airplane->purchaseOptions[0].paymentType);
        ASSERT_TRUE(airplane->IsBought()) << airplane->airplaneId;
        Choose(airplane->airplaneId);
        auto type = RW_Main::AircraftStaticData->GetAircraftDataFromID(airplane->airplaneId);
        int flights = 0;
        for (auto& airport : fleet.AllAirports())
            for (auto& flight : fleet.ActivitiesAt(airport.airportId) ? *fleet.ActivitiesAt(airport.airportId) : CharterFleetManager::Activities()) {
                auto from = RW_Main::GetAirport(flight.departureAirportId), to = RW_Main::GetAirport(flight.destinationAirportId);
                ASSERT_TRUE(from && to);
                const std::string what = airplane->airplaneId + " from " + from->Ident + " to " + to->Ident;
                EXPECT_TRUE(type->Reaches(*from - *to) && type->CanUse(from->Lenght) && type->CanUse(to->Lenght)) << what;
                if (flight.activityType == CharterActivityType::LandingComplete) EXPECT_TRUE(to->IsManaged) << what << ", which has no gates";
                EXPECT_LE(flight.fuelCost, airplane->energyState.fuelCap) << what;
                ++flights;
            }
        EXPECT_GT(flights, 30) << airplane->airplaneId;
    }
}

TEST_F(Charter, AFlightCostsFuelAndPaysByHowItWasFlown) {
    EXPECT_FALSE(fleet.GetFirstAirplaneBought());
    auto airplane = Buy("S340B", PurchaseType::Free);
    EXPECT_EQ(fleet.GetFirstAirplaneBought(), airplane);
    Choose("S340B");
    const auto flight = Flight();
    auto activity = fleet.ToFlightActivity(flight);
    ASSERT_TRUE(activity);
    EXPECT_EQ(activity->Flight->departureAirport()->Ident, flight.departureAirportId);
    EXPECT_TRUE(activity->IsCharterActivity);

    const int before = Shown().Balance(SC), most = int(flight.rewards[0].value), landings = Shown().genericStatistic.TotActivities();
    EXPECT_EQ(Fly(flight, 0.5f).at(0).value, std::ceil(flight.rewards[0].value / 2));
    EXPECT_EQ(airplane->Tank->CurrentEnergy(), 3);
    EXPECT_NEAR(Shown().Balance(SC), before + most / 2, 1);
    EXPECT_EQ((*backend->Player().Statistics)["FlightTime"], 300) << landings;
    EXPECT_TRUE(Fly(Flight(1), 0).empty()) << "a crash pays nothing";
    EXPECT_EQ(Flight(1).status, CharterFlightStatus::Crashed);

    // Then the airport rests; and the tank fills by itself.
    Fly(Flight(1), 1), Fly(Flight(2), 1);
    EXPECT_EQ(airplane->Tank->CurrentEnergy(), 0);
    EXPECT_EQ(fleet.ReadyActivitiesAt("SBSP"), 0);
    fleet.RefreshActivities("SBSP");
    Answered();
    EXPECT_GT(Flight().cooldownTimestamp, Shown().Now());
    Wait(4 * 3600);
    Time::real += 4 * 3600;
    fleet.RefreshActivities("SBSP");
    airplane->Tank->TryToClaimEnergy({});
    Answered();
    EXPECT_EQ(fleet.ReadyActivitiesAt("SBSP"), 3);
    EXPECT_EQ(airplane->Tank->CurrentEnergy(), 2);
    Give(HC, 10);
    fleet.RefuelFullyAirplane("S340B");
    Answered();
    EXPECT_TRUE(airplane->Tank->IsEnergyFull());
}

// The game ends in the air: the flight waits for him with its fuel paid, and nobody asks for new ones meanwhile.
TEST_F(Charter, AnInterruptedFlightCanBeFlownOn) {
    auto airplane = Buy("S340B", PurchaseType::Free);
    Choose("S340B");
    for (int i = 0; i < 3; ++i) Fly(Flight(i % 2 ? 1 : 0), 0), Answered();
    fleet.StartFlight(Flight(2), {}, {});
    Answered();
    EXPECT_EQ(airplane->Tank->CurrentEnergy(), 0);
    Wait(9 * 3600);
    fleet.SetSelectedAirplane("");
    Choose("S340B");
    EXPECT_EQ(Flight(2).status, CharterFlightStatus::Started);
    EXPECT_EQ(Flight(2).FuelToStart(), 0);
    EXPECT_GT(Flight(2).refreshTimestamp, Shown().Now());
    EXPECT_FALSE(Fly(Flight(2), 1).empty());
}

// Whatever the debrief has counted up, the server pays just that.
TEST_F(Charter, PaysWhatWasCounted) {
    Buy("S340B", PurchaseType::Free);
    Choose("S340B");
    for (int flown = 0; flown < 40; ++flown) {
        const auto flight = Flight();
        const int most = int(flight.rewards[0].value), counted = most * (60 + flown) / 100;
        const auto paid = Fly(flight, float(counted) / float(most));
        EXPECT_EQ(paid.at(0).value, float(counted)) << "of " << most;
        Give(HC, 10);
        fleet.RefuelFullyAirplane("S340B");
        Answered();
        Wait(9 * 3600);
        fleet.RefreshActivities("SBSP");
        Answered();
    }
}

TEST_F(Charter, ItsExamsTeachWhatMayHappenAndMakeFlightsWorthMore) {
    auto airplane = Buy("S340B", PurchaseType::Free);
    Choose("S340B");
    EXPECT_FALSE(fleet.IsSkillAvailable("wind"));
    const LicenseData& exam = *airplane->Licenses[1];
    EXPECT_EQ(fleet.GetLicenseStatus(exam), LicenseStatus::AVAILABLE);
    EXPECT_EQ(fleet.GetLicenseStatus(*airplane->Licenses[2]), LicenseStatus::LOCKED);
    EXPECT_GT(exam.MediumReward(), airplane->Licenses[0]->MediumReward());
    fleet.StartLicense("S340B_B");
    Answered();
    EXPECT_EQ(fleet.GetInProgressLicense("")->LicenseID, "S340B_B");
    EXPECT_EQ(fleet.GetLicenseStatus(*airplane->Licenses[1]), LicenseStatus::IN_PROGRESS);
    Wait(1800);
    EXPECT_EQ(fleet.GetLicenseStatus(*airplane->Licenses[1]), LicenseStatus::EXAM);
    fleet.FinishExam("S340B_B", true);
    Answered();
    EXPECT_TRUE(fleet.IsSkillAvailable("wind"));
    EXPECT_EQ(fleet.GetLicenseStatus(*airplane->Licenses[2]), LicenseStatus::AVAILABLE);
    EXPECT_EQ(fleet.GetLastLicenseCompletedIndex("S340B"), 1);
}

TEST_F(Charter, WhileOneIsChosenFlightsGoByItsLicences) {
    Buy("S340B", PurchaseType::Free);
    fleet.SetSelectedAirplane("S340B");
    EXPECT_EQ(IUserLicensesDataProvider::OfPilot(), &fleet);
    EXPECT_EQ(TutorialConfigs::Type, TutorialConfigs::TutorialConfigType::Charter);
    fleet.SetSelectedAirplane("nothing");
    EXPECT_NE(IUserLicensesDataProvider::OfPilot(), &fleet);
    EXPECT_FALSE(fleet.SelectedAirplane());
}

// ---- Flights of one's own choice ----------------------------------------------------------------------------------------------------------

TEST_F(Charter, AFreeFlightIsAlwaysOneThatCanBeFlown) {
    EXPECT_TRUE(FreeFlightManager::Airplanes().empty()) << "his own ones take the flight pass";
    Buy("S340B", PurchaseType::Free);
    Accept(Offer("S340"));                             // a route of his own
    for (auto& slot : Contract().SlotActivities()) Fly(Of(*slot, false), 0, 3);
    server->flightActivityAPI->CollectContract(Contract().ContractID);
    Answered();
    ASSERT_EQ(FreeFlightManager::Airplanes(), std::vector<std::string>{"S340B"});
    int flights = 0;
    for (auto& hub : FreeFlightManager::Hubs("S340B"))
        for (auto& other : FreeFlightManager::Destinations("S340B", *hub))
            for (auto type : FreeFlightManager::Kinds(*other)) {
                auto activity = FreeFlightManager::Compose({"S340B", hub, other, type});
                ASSERT_TRUE(activity);
                EXPECT_EQ(activity->Type, type);
                if (type == RW_FlightActivityType::LANDING && !other->IsManaged) EXPECT_EQ(activity->ActivtyAirport(), hub) << "he lands at his hub";
                ++flights;
            }
    EXPECT_GT(flights, 0);

    auto hub = FreeFlightManager::Hubs("S340B")[0];
    auto other = FreeFlightManager::Destinations("S340B", *hub)[0];
    auto activity = FreeFlightManager::Compose({"S340B", hub, other, FreeFlightManager::Kinds(*other)[0]});
    Give(PP, 50);
    const int points = Shown().Balance(PP);
    bool started = false;
    FreeFlightManager::StartFreeFlight(*activity, {&fleet, [&] { started = true; }}, {});
    Answered();
    EXPECT_TRUE(started);
    EXPECT_EQ(Shown().Balance(PP), points - FreeFlightManager::Cost("S340B"));
    const int experience = Shown().commonPlayerModel.FlightPassProgress.Xp();
    FreeFlightManager::EndFreeFlight(*activity, false);
    Answered();
    EXPECT_EQ(Shown().commonPlayerModel.FlightPassProgress.Xp(), experience + activity->FlightPassXPRewardAmount);
}
