/*
 * Sets up a whole game session for a test: an embedded backend, the game's server object on top of
 * it and a logged-in player past the tutorial. The tests act through the server object and compare
 * what it shows with what the backend stores. Requests are answered while frames run, so
 * Answered() has to come before a look at their results.
 */
#pragma once
#include "../engine/world_test.h"
#include "past_tutorial.h"
#include "backend/client/flight_activity_api.h"
#include "backend/client/license_api.h"
#include "backend/client/server_playfab_game.h"
#include "backend/host/local_backend.h"
#include "backend/world_lookup.h"
#include "foundation/date_time_extensions.h"
#include "world/rw_main.h"

namespace game { class UserContractData; }

using namespace game;
using enum CurrencyType;
using Activity = RW_FlightActivityType;

// The game's session with the embedded backend, and the player as the game shows him.
struct ClientTest : WorldTest {
    // The constructor hands ownership to Backend::Set; this pointer merely keeps the local type
    // within reach of the tests.
    LocalBackend* backend = new LocalBackend;
    std::shared_ptr<ServerPlayFabGame> server = std::make_shared<ServerPlayFabGame>();
    int answers = 0;
    // Built from server.get(), so server has to stay declared above.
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
    // Change calls it again, so it has to work for a session that is already running, too.
    void LogIn() {
        server->RefreshLoginData(
            backend->LogIn({.identity = {IdentityKind::Custom, "me"}, .createAccount = true, .titleDataKeys = Datasets::Keys()}));
        server->Dispose();
        server->Initialize();
        // Gives up after 200 frames, so that a login that gets stuck fails the test instead of
        // hanging it.
        for (int i = 0; i < 200 && !server->isInitialized(); ++i) Frames(1);
        ASSERT_TRUE(server->isInitialized());
        RW_Main::TimeUtc = server->ServerDateTime();
    }
    PlayerData& Shown();                               // who uses it, includes career/player_data.h
    UserContractData& Contract();
    // As if he had played until then.
    void Change(std::function<void(HostPlayer&)> change) {
        auto player = backend->Player();
        change(player);
        player.Save();
        LogIn();
    }
    void Give(CurrencyType currency, int amount);
    // After 500 frames it returns even if requests are still pending.
    void Answered() { for (int i = 0; i < 500 && server->HasPendingRequests(); ++i) Frames(1); }
    void Wait(int seconds);
    // What the game has shown before the answers came is what the server has made of it.
    void Agree(const char* when);
    static PlayedActivity Of(const SlotRecord& slot, bool inSoft) {
        PlayedActivity activity;
        activity.slot = slot;
        activity.type = slot.ActivityType;
        activity.inSoft = inSoft;
        activity.softMax = 60;
        activity.pointsMax = 3;
        return activity;
    }
    void Fly(PlayedActivity activity, int soft, int points);
    std::shared_ptr<RW_Contract> Offer(const std::string& airplane);
    void Accept(const std::shared_ptr<RW_Contract>& offer);
};
