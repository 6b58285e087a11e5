#include "../../backend/backend_test.h"
#include "backend/requests/economy.h"
#include "devtools/cheats/cheat_requests.h"
#include "devtools/scripts/clone_pf_user.h"
#include "devtools/scripts/developer_settings.h"

struct DeveloperFunctions : BackendTest {};

TEST_F(DeveloperFunctions, ActOnThePlayerWhoHasLoggedIn) {
    const std::string other = Player().id;
    Change([](HostPlayer& player) { player.Give(CurrencyType::HC, 500); });
    const int diamonds = Has(CurrencyType::HC);
    backend->LogIn({.identity = {IdentityKind::Custom, "second"}, .createAccount = true});
    Call("InitPilot", InitPilotRequest{});

    Call("PlayerRecreateProgress", RecreateProgressRequest{{5, 8}, {77, 88, 99}, other});
    EXPECT_EQ(Player().Level(), 5);
    EXPECT_EQ(Player().Routes(), 8);
    EXPECT_EQ(Player().AirRoutes->size(), 8u);
    EXPECT_GT(Rules::RoutesAllowed(Player().titles, *Player().Patents), 8) << "he can go on";
    EXPECT_EQ(Has(CurrencyType::HC), 77);
    Call("FlightPass.GrantManually", ExperienceRequest{"guessed", 100});
    EXPECT_EQ(refused, "this is not the secret");
    Call("FlightPass.GrantManually", ExperienceRequest{"", 100});
    EXPECT_EQ(refused, "");

    backend->LogIn({.identity = {IdentityKind::Custom, "tester"}});
    EXPECT_EQ(Has(CurrencyType::HC), diamonds);
}

TEST_F(DeveloperFunctions, ACareerIsCopiedOntoAnotherDevice) {
    auto& settings = DeveloperSettings::Get();
    const auto before = std::tuple(settings.cloneSource, settings.cloneDestination, settings.cloneToCustomId);
    Change([](HostPlayer& player) { player.Give(CurrencyType::HC, 500); });
    const int diamonds = Has(CurrencyType::HC);
    settings.cloneSource = Player().id;
    backend->LogIn({.identity = {IdentityKind::Custom, "second"}, .createAccount = true});
    LocalBackend& host = *backend;
    Backend::Set(std::move(backend));
    auto clone = [&] {
        auto done = ClonePFUser::Clone();
        for (int i = 0; i < 100 && !done.Finished(); ++i) Frames(1);
        return done.Result() && *done.Result();
    };

    settings.cloneDestination = "";
    EXPECT_FALSE(clone());                             // nobody has asked for it
    settings.cloneDestination = "nobody";
    settings.cloneToCustomId = true;
    EXPECT_FALSE(clone());
    EXPECT_TRUE(Logged("AccountNotFound"));
    EXPECT_TRUE(Logged("Nobody has played on the device nobody yet"));
    settings.cloneDestination = "second";
    EXPECT_TRUE(clone());
    EXPECT_EQ(host.Player().Has(CurrencyType::HC), diamonds);
    settings.cloneDestination = "tester";
    EXPECT_TRUE(clone());
    EXPECT_EQ(host.Player().Has(CurrencyType::HC), diamonds) << "his own, copied onto himself";
    std::tie(settings.cloneSource, settings.cloneDestination, settings.cloneToCustomId) = before;
}
