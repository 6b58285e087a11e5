#pragma once
#include "../engine/world_test.h"
#include "past_tutorial.h"
#include "backend/client/flight_activity_api.h"
#include "backend/client/license_api.h"
#include "backend/client/server_playfab_game.h"
#include "backend/host/local_backend.h"
#include "backend/world_lookup.h"
#include "career/player_data.h"
#include "foundation/date_time_extensions.h"
#include "world/rw_main.h"

using namespace game;
using enum CurrencyType;
using Activity = RW_FlightActivityType;

// The game's session with the embedded backend, and the player as the game shows him.
struct ClientTest : WorldTest {
    LocalBackend* backend = new LocalBackend;
    std::shared_ptr<ServerPlayFabGame> server = std::make_shared<ServerPlayFabGame>();
    int answers = 0;
    Callback<> Done{server.get(), [this] { ++answers; }};
    ServerAPI::Reply Reply{server.get(), [this](auto&) { ++answers; }};

    ClientTest() {
        Backend::Set(std::unique_ptr<Backend>(backend));
        backend->SwitchFeature("Missions", false);                       // they would pay in between
        IServer::current = server.get();
        MakePlayerPastTutorial(*backend, {IdentityKind::Custom, "me"});
        LogIn();
    }
    ~ClientTest() override { IServer::current = nullptr; }
    void LogIn() {
        server->RefreshLoginData(
            backend->LogIn({.identity = {IdentityKind::Custom, "me"}, .createAccount = true, .titleDataKeys = Datasets::Keys()}));
        server->Dispose();
        server->Initialize();
        for (int i = 0; i < 200 && !server->isInitialized(); ++i) Frames(1);
        ASSERT_TRUE(server->isInitialized());
        RW_Main::TimeUtc = server->ServerDateTime();
    }
    PlayerData& Shown() { return *server->playerData(); }
    UserContractData& Contract() { return *Shown().userContracts.back(); }
    // As if he had played until then.
    void Change(std::function<void(HostPlayer&)> change) {
        auto player = backend->Player();
        change(player);
        player.Save();
        LogIn();
    }
    void Give(CurrencyType currency, int amount) {
        auto player = backend->Player();
        player.Give(currency, amount);
        player.Save();
        Shown().AddCurrency(currency, amount);
    }
    void Answered() { for (int i = 0; i < 500 && server->HasPendingRequests(); ++i) Frames(1); }
    void Wait(int seconds) {
        Answered();
        backend->SkipTime(seconds);
        server->AddFixRealTimeSinceStartupOffset(seconds);
        RW_Main::TimeUtc = server->ServerDateTime();
        Shown().userCurrency->SetCurrency(GQ, backend->Player().Has(GQ), false);     // comes back by itself
    }
    // What the game has shown before the answers came is what the server has made of it.
    void Agree(const char* when) {
        std::map<CurrencyType, int> purse;
        for (auto currency : {SC, HC, PP, GQ}) purse[currency] = Shown().Balance(currency);
        const int offers = Shown().GetContractAvailableCount();
        const bool more = server->HasPendingRequests();
        Answered();
        auto player = backend->Player();
        for (auto [currency, shown] : purse) {
            EXPECT_EQ(shown, player.Has(currency)) << Name(currency) << " before " << when << " was answered";
            EXPECT_EQ(Shown().Balance(currency), player.Has(currency)) << Name(currency) << " after " << when;
        }
        ASSERT_EQ(Shown().patentsData.size() + Shown().patentsZeroData.size(), player.Patents->size()) << when;
        for (auto& real : *player.Patents) {
            const auto* license = Shown().FindLicense(real.LicenseID);
            ASSERT_TRUE(license) << real.LicenseID << " after " << when;
            EXPECT_EQ(license->ExamStatus, real.ExamStatus) << license->LicenseID << " after " << when;
            EXPECT_NEAR(license->TimeStatus, real.TimeStatus, 5) << license->LicenseID << " after " << when;
        }
        EXPECT_EQ(Shown().userContracts.size(), player.Contracts->size()) << when;
        EXPECT_EQ(Shown().userAirRoutes.size(), player.AirRoutes->size()) << when;
        EXPECT_EQ(Shown().Level(), player.Level()) << when;
        EXPECT_EQ(Shown().HubCount(), player.Hub().HubCount) << when;
        EXPECT_EQ(Shown().GetContractAvailableCount(),
            [&] {
                int n = 0;
                for (auto& row : *player.ContractSituation) n += row.AvailableCount;
                return n;
            }())
            << when << ", from " << offers << more;
        ASSERT_EQ(Shown().userWorkers.size(), player.Workers->size()) << when;
        for (size_t i = 0; i < player.Workers->size(); ++i)
            EXPECT_EQ(Shown().userWorkers[i]->AirplaneID, (*player.Workers)[i].AirplaneID) << when;
    }
    static PlayedActivity Of(const SlotRecord& slot, bool inSoft) {
        PlayedActivity activity;
        activity.slot = slot;
        activity.type = slot.ActivityType;
        activity.inSoft = inSoft;
        activity.softMax = 60, activity.pointsMax = 3;
        return activity;
    }
    void Fly(PlayedActivity activity, int soft, int points) {
        activity.startTS = ToTimeStamp(RW_Main::TimeUtc);
        server->flightActivityAPI->StartFlightActivity(activity, false);
        Wait(240);
        server->flightActivityAPI->EndFlightActivity(activity, {.pilotPoints = points, .soft = soft, .statistics = "{}"}, Done);
        Shown().AddCurrency(SC, soft);                                   // the debriefing counts it up
        Shown().AddCurrency(PP, points);
        Agree("a flight");
    }
    std::shared_ptr<RW_Contract> Offer(const std::string& airplane) {
        auto& tables = *server->datasets();
        const auto others = WorldLookup::Reachable(airplane, "SBSP");    // each route is opened once
        return std::make_shared<RW_Contract>(*Rules::LastCompleted(tables, airplane, Shown()), *tables.GetContractDetail("Generic"),
            airplane, "SBSP", std::vector<std::string>{others[size_t(Shown().Routes()) % others.size()]->Ident});
    }
    void Accept(const std::shared_ptr<RW_Contract>& offer) {
        Shown().AddCurrency(PP, -offer->ActivationCost());               // the page with the offer takes it
        server->flightActivityAPI->AcceptContract(offer, Done);
        Agree("a contract");
    }
};
