#pragma once
#include "../engine/world_test.h"
#include "backend/host/local_backend.h"
#include "backend/requests/player.h"
#include "backend/rules.h"

using namespace game;

// A new player of the embedded backend, with an empty store and a clock that only the test moves.
//     Change([](HostPlayer& player) { player.GrindSlot(1).RefreshFinishDate = player.now + 1000; });
//     Call("ReduceRefreshTimeSlot", SlotRequest{1});
//     EXPECT_EQ(Player().GrindSlot(1).RefreshFinishDate, backend->Now() + 400);
struct BackendTest : WorldTest {
    std::unique_ptr<LocalBackend> backend = std::make_unique<LocalBackend>();
    std::string refused;                              // why the last call was, or empty

    BackendTest() {
        backend->LogIn({.identity = {IdentityKind::Custom, "tester"}, .createAccount = true});
        Call("InitPilot", InitPilotRequest{});
    }
    void ComeBack() { backend->LogIn({.identity = {IdentityKind::Custom, "tester"}, .createAccount = false}); }       // in a new game
    // As the game calls it, and what the function answers. An "out of step" begins with its tag.
    template<class Request = NoParameters> Json Call(const std::string& function, const Request& request = {}) {
        auto result = backend->Run({.FunctionName = function, .FunctionParameter = Json(APIRequestData{{}, Json(request)})});
        refused = result.Error ? result.Error->Message : "";
        if (result.Error) return {};
        const auto answer = result.FunctionResult.As<APIResponseSuccessData>();
        if (!answer.Success) refused = PlainText(answer.Error);
        return answer.Result;
    }
    HostPlayer Player() { return backend->Player(); }
    template<class F> void Change(F change) { HostPlayer player = Player(); change(player); player.Save(); }
    int Has(CurrencyType currency) { return Player().Has(currency); }
};
