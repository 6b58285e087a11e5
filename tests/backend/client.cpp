#include "../engine/world_test.h"
#include "backend/client/flight_activity_api.h"
#include "backend/client/license_api.h"
#include "backend/client/player_utils_api.h"
#include "backend/client/server_playfab_game.h"
#include "backend/client/tutorial_api.h"
#include "backend/client/utils_api.h"
#include "backend/host/local_backend.h"
#include "foundation/feature_manager.h"
#include "player_copy.h"

namespace {
using enum CurrencyType;
using Activity = RW_FlightActivityType;

// The game's session with the embedded backend, and a copy of the player that only knows what the calls have shown.
struct ClientTest : WorldTest {
    LocalBackend* backend = new LocalBackend;
    std::shared_ptr<ServerPlayFabGame> server = std::make_shared<ServerPlayFabGame>();
    int answers = 0;
    Callback<> Done{server.get(), [this] { ++answers; }};
    ServerAPI::Reply Answered{server.get(), [this](auto&) { ++answers; }};

    ClientTest() {
        Backend::Set(std::unique_ptr<Backend>(backend));
        IServer::current = server.get();
        IPlayerState::Make = [](auto& source) { return std::make_shared<PlayerCopy>(source); };
        bool ready = false;
        IServer::InitializationSuccess.Add(server.get(), [&] { ready = true; });
        server->RefreshLoginData(backend->LogIn({.identity = {IdentityKind::Custom, "me"}, .createAccount = true, .titleDataKeys = Datasets::Keys()}));
        server->Initialize();
        for (int i = 0; i < 200 && !ready; ++i) Frames(1);
        EXPECT_TRUE(ready);
    }
    ~ClientTest() override {
        IPlayerState::Make = nullptr;
        IServer::current = nullptr;
    }
    PlayerCopy& Shown() { return *server->playerData<PlayerCopy>(); }
    void Change(std::function<void(HostPlayer&)> change) { auto player = backend->Player(); change(player); player.Save(); }
    void Give(CurrencyType currency, int amount) {
        Change([&](auto& player) { player.Give(currency, amount); });
        Shown().AddCurrency(currency, amount);
    }
    void Wait(int seconds) {
        backend->SkipTime(seconds);
        server->AddFixRealTimeSinceStartupOffset(seconds);
    }
    // All calls were answered, and the server has come to what the game has shown.
    void Agree(const char* when) {
        for (int i = 0; i < 500 && server->HasPendingRequests(); ++i) Frames(1);
        auto player = backend->Player();
        for (auto currency : {SC, HC, PP, GQ}) EXPECT_EQ(Shown().Balance(currency), player.Has(currency)) << Name(currency) << " after " << when;
        ASSERT_EQ(Shown().licenses.size(), player.Patents->size()) << when;
        for (auto& license : Shown().licenses) {
            const auto* real = player.FindLicense(license.LicenseID);
            ASSERT_TRUE(real) << license.LicenseID << " after " << when;
            EXPECT_EQ(license.ExamStatus, real->ExamStatus) << license.LicenseID << " after " << when;
            EXPECT_NEAR(license.TimeStatus, real->TimeStatus, 5) << license.LicenseID << " after " << when;
        }
        EXPECT_EQ(Shown().contracts.size(), player.Contracts->size()) << when;
        EXPECT_EQ(Shown().airRoutes.size(), player.AirRoutes->size()) << when;
        EXPECT_EQ(Shown().GetContractAvailableCount(), [&] { int n = 0; for (auto& row : *player.ContractSituation) n += row.AvailableCount; return n; }()) << when;
        ASSERT_EQ(Shown().workers.size(), player.Workers->size()) << when;
        for (size_t i = 0; i < Shown().workers.size(); ++i) EXPECT_EQ(Shown().workers[i].AirplaneID, (*player.Workers)[i].AirplaneID) << when;
    }
    static PlayedActivity Of(const SlotActivity& slot, bool inSoft, const std::string& contract = {}) {
        PlayedActivity activity;
        static_cast<SlotActivity&>(activity.slot.emplace()) = slot;
        activity.slot->ContractID = contract;
        activity.type = slot.ActivityType;
        activity.inSoft = inSoft;
        activity.softMax = 60, activity.pointsMax = 3;
        activity.startTS = 1000;
        return activity;
    }
};

TEST_F(ClientTest, ExamsAndAirplanesCostWhatTheGameHasShown) {
    auto& licenses = *server->licenseAPI;
    int started = 0;
    LicenseAPI::LicenseStarted.Add(server.get(), [&] { ++started; });
    auto& tables = *server->datasets();
    auto open = [&](const auto& table) {
        for (auto& license : table) if (Rules::StatusOf(*license, Shown()) == LicenseStatus::AVAILABLE) return license->LicenseID;
        return std::string("none");
    };
    Change([](auto& player) { (*player.Statistics)["Level"] = 4; });
    Shown().level = 4;
    Give(HC, 500);
    const std::string exam = open(tables.licenseData);
    ASSERT_NE(exam, "none");
    EXPECT_FALSE(licenses.StartUnlockLicense("no such exam"));
    EXPECT_TRUE(licenses.StartUnlockLicense(exam, Answered));            // the rest in hard currency, if he is short
    EXPECT_FALSE(licenses.StartUnlockLicense(exam));
    EXPECT_FALSE(licenses.EnableLicense(exam, false)) << "the wait has only begun";
    Agree("the start of an exam");
    licenses.ReduceUnlockLicenseTime(exam);
    Agree("an advertisement");
    EXPECT_TRUE(licenses.FinishUnlockLicense(exam, true, false) || Rules::StatusOf(*tables.GetLicenseData(exam), Shown()) == LicenseStatus::EXAM);
    Agree("the end of the wait");
    EXPECT_TRUE(licenses.EnableLicense(exam, true, Answered));
    Agree("a paid exam");
    EXPECT_EQ(started, 1);
    EXPECT_EQ(answers, 2);

    const std::string second = open(tables.licenseData);
    EXPECT_TRUE(licenses.FinishUnlockLicense(second, true, true));
    Agree("a paid exam that was never begun");

    Give(SC, 5000);
    const std::string airplane = open(tables.licenseZeroData);
    ASSERT_NE(airplane, "none");
    Shown().purse[HC] = 0;
    EXPECT_FALSE(licenses.BuyAircraft(airplane, {}, {}, true, false)) << "without any money";
    Shown().purse[HC] = backend->Player().Has(HC);
    Give(HC, 5000);
    EXPECT_TRUE(licenses.BuyAircraft(airplane, {}, {}, true, false));
    Agree("an airplane");
}

TEST_F(ClientTest, AContractIsFlownAndPaidAsShown) {
    auto& flights = *server->flightActivityAPI;
    Give(PP, 500);
    Give(HC, 500);
    const auto kind = server->datasets()->GetContractDetail("Generic");
    const LicenseData& license = *Rules::LastCompleted(*server->datasets(), "S340", Shown());
    const ContractRecord record{.ContractID = "S340SBSPSBGL", .TemplateID = "Generic", .AirplaneID = "S340", .AirportHubID = "SBSP", .AirportOtherID = "SBGL",
                                .Reward = 60, .RewardAD = Rules::AdBonusOfContract(server->datasets()->configData, 60)};
    auto offer = std::make_shared<TestContract>(record, Rules::CostOfContract(*kind, license));
    offer->flights = {{.SlotID = -77, .ActivityType = Activity::LANDING, .FlightID = "C1", .AirplaneID = "S340", .AirportID = "SBSP", .OtherAirportID = "SBGL"}};
    Shown().AddCurrency(PP, -offer->cost);                               // the page that shows the offer takes it
    flights.AcceptContract(offer, Done);
    Agree("a contract");
    flights.AcceptContract(offer, Done);                                 // it has it already
    EXPECT_TRUE(Logged("already active in userContracts"));

    const auto flight = Of(offer->flights[0], false, record.ContractID);
    flights.StartFlightActivity(flight, false);
    Wait(200);
    flights.EndFlightActivity(flight, {.pilotPoints = license.PPReward, .statistics = "{}"}, Done);
    Shown().AddCurrency(PP, license.PPReward);                           // the debriefing counts it up
    Agree("its flight");
    EXPECT_TRUE(Shown().contractSlots[0].Completed);
    EXPECT_FALSE(Shown().slotsUpdateNeeded);
    Shown().FindContract(record.ContractID)->IsADView = true;
    const int before = Shown().Balance(SC);
    flights.CollectContract(record.ContractID, Done);
    EXPECT_GT(Shown().Balance(SC), before + 60);
    Agree("its end");
    EXPECT_EQ(answers, 4);
    EXPECT_EQ(Shown().statistic.Landing, 1);
}

TEST_F(ClientTest, FlightsForOtherAirlinesRestTheirSlot) {
    auto& flights = *server->flightActivityAPI;
    SlotActivity landing{.SlotID = 1, .ActivityType = Activity::LANDING, .Duration = 3600, .FlightID = "G1", .AirplaneID = "S340"};
    flights.AssignActivities({landing}, Answered);
    const auto flight = Of(landing, true);
    flights.StartFlightActivity(flight, false);
    flights.EndFlightActivity(flight, {.soft = 0, .crashed = true}, Done);           // even a crash brings one
    Shown().AddCurrency(SC, 1);
    Agree("a crash");
    auto* slot = Shown().Slots()[0];
    EXPECT_GT(slot->RefreshFinishDate, backend->Now());
    const int rests = slot->RefreshFinishDate;
    flights.ReduceRefreshTimeSlot(1, Done);
    Agree("an advertisement");
    EXPECT_LT(slot->RefreshFinishDate, rests);
    EXPECT_EQ(backend->Player().GrindSlot(1).RefreshFinishDate, slot->RefreshFinishDate);
    EXPECT_EQ(answers, 3);

    server->isTutorial = true;
    flights.EndFlightActivity(flight, {.crashed = true}, Done);          // in the tutorial he just tries again
    Agree("the tutorial");
    EXPECT_EQ(answers, 3);
}

TEST_F(ClientTest, SlotsGoOutSeventyAtATime) {
    auto& flights = *server->flightActivityAPI;
    for (auto [count, calls] : {std::pair{0, 0}, {1, 1}, {70, 1}, {71, 1}, {140, 1}}) {
        answers = 0;
        flights.AssignActivities(std::vector<SlotActivity>(size_t(count)), Answered);
        for (int i = 0; i < 500 && server->HasPendingRequests(); ++i) Frames(1);
        EXPECT_EQ(answers, calls) << count;
    }
}

TEST_F(ClientTest, HiredPilotsBringWhatWasShown) {
    auto& flights = *server->flightActivityAPI;
    auto exams = server->datasets()->GetLicensesOfAirplane("S340");
    Change([&](auto& player) {
        player.Patents->clear();
        (*player.Statistics)["Route"] = 30;
        player.AirRoutes = std::vector<AirRouteRecord>(30, {"S340SBSPSBGL", "S340", "SBSP", "SBGL", 1});
        player.SettleWorkers();
        player.Patents->push_back({"A1_L0", "S340", 0, LicenseExamStatus::Completed});
        for (auto& exam : exams) player.Patents->push_back({exam->LicenseID, "S340", 0, LicenseExamStatus::Completed});
        Shown().licenses = *player.Patents;
        Shown().airRoutes = *player.AirRoutes;
    });
    flights.OpenWorkers(Done);
    Agree("the first hired pilots");
    ASSERT_FALSE(Shown().workers.empty());
    Give(HC, 100);
    auto route = std::make_shared<TestRoute>(WorkerRecord{.AirplaneID = "S340", .AirportHubID = "SBSP", .AirportOtherID = "SBGL", .FlightID = "S340SBSPSBGL",
                                                          .FlightDuration = 3600, .RewardVCS = 12});
    flights.ActivateWorkerContract(route, Done);
    Agree("a pilot who flies");
    const int id = Shown().WorkerOn("S340")->WorkerID;
    flights.SkipWorker(id, Done);                     // the first one is free
    Agree("a pilot who has landed");
    flights.CollectWorkerActivity(id, Done);
    Agree("his income");
    flights.ActivateWorkerContract(route, Done);
    flights.SkipWorker(id, Done);
    Agree("the second one, who is not free");
    EXPECT_EQ(answers, 6);
}

TEST_F(ClientTest, TheRestOfTheCallsTellThePlayersData) {
    server->tutorialAPI->SetTutorialStepCompleted("gyro", "first");
    server->playerUtilsAPI->UpdatePlayerName("Jo", Done, {});
    std::string renamed;
    PlayerUtilsAPI::PlayerNameChanged.Add(server.get(), [&](auto& name) { renamed = name; });
    PlayerTracker::Instance().TrackItemOccurrence("event1", 5);
    FeatureManager::IsTrackNavigationEnabled = true;
    PlayerTracker::Instance().TrackNavigation("Map");
    PlayerTracker::Instance().TrackNavigation("Map");
    for (int i = 0; i < 500 && server->HasPendingRequests(); ++i) Frames(1);
    auto* gyro = PlayerCopy::Find(Shown().tutorials, &TutorialStatus::TutorialCode, std::string("gyro"));
    ASSERT_TRUE(gyro);
    EXPECT_EQ(gyro->CompletedSteps, std::vector<std::string>{"first"});
    EXPECT_TRUE(Shown().tracked.contains("event1"));
    EXPECT_EQ(renamed, "Jo___");
    EXPECT_EQ(Shown().name, "Jo___");
    answers = 0;
    server->playerUtilsAPI->UpdatePlayerName("Somebody else", {}, Done); // only once
    EXPECT_EQ(answers, 1);
}

}  // namespace
