#pragma once
#include "../engine/world_test.h"
#include "backend/client/flight_activity_api.h"
#include "backend/client/license_api.h"
#include "backend/client/server_playfab_game.h"
#include "backend/host/local_backend.h"
#include "model/world_clock.h"
#include "player_copy.h"

using enum CurrencyType;
using Activity = RW_FlightActivityType;

// The game's session with the embedded backend, and a copy of the player that only knows what the calls have shown.
struct ClientTest : WorldTest {
    LocalBackend* backend = new LocalBackend;
    std::shared_ptr<ServerPlayFabGame> server = std::make_shared<ServerPlayFabGame>();
    int answers = 0;
    Callback<> Done{server.get(), [this] { ++answers; }};
    ServerAPI::Reply Reply{server.get(), [this](auto&) { ++answers; }};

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
    void Answered() { for (int i = 0; i < 500 && server->HasPendingRequests(); ++i) Frames(1); }
    void Wait(int seconds) {
        Answered();
        backend->SkipTime(seconds);
        server->AddFixRealTimeSinceStartupOffset(seconds);
        Shown().purse[GQ] = backend->Player().Has(GQ);                   // comes back by itself
    }
    // All calls were answered, and the server has come to what the game has shown.
    void Agree(const char* when) {
        Answered();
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
    static PlayedActivity Of(const SlotRecord& slot, bool inSoft) {
        PlayedActivity activity;
        activity.slot = slot;
        activity.type = slot.ActivityType;
        activity.inSoft = inSoft;
        activity.softMax = 60, activity.pointsMax = 3;
        activity.startTS = 1000;
        return activity;
    }
    void Fly(const PlayedActivity& activity, int soft, int points) {
        server->flightActivityAPI->StartFlightActivity(activity, false);
        Wait(240);
        WorldClock::TimeUtc = DateTime::FromUnix(activity.startTS + 240);
        server->flightActivityAPI->EndFlightActivity(activity, {.pilotPoints = points, .soft = soft, .statistics = "{}"}, Done);
        Shown().AddCurrency(SC, soft);                                   // the debriefing counts it up
        Shown().AddCurrency(PP, points);
        Agree("a flight");
    }
    std::shared_ptr<RW_Contract> Offer(const std::string& airplane) {
        auto& tables = *server->datasets();
        return std::make_shared<RW_Contract>(*Rules::LastCompleted(tables, airplane, Shown()), *tables.GetContractDetail("Generic"), airplane, "SBSP",
                                             std::vector<std::string>{"SBGL"});
    }
    void Accept(const std::shared_ptr<RW_Contract>& offer) {
        Shown().AddCurrency(PP, -offer->ActivationCost());               // the page with the offer takes it
        server->flightActivityAPI->AcceptContract(offer, Done);
        Agree("a contract");
    }
};
