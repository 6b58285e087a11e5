#include "../backend/client_test.h"
#include "../pages/stranger.h"
#include "backend/client/server_request.h"
#include "backend/requests/economy.h"
#include "backend/requests/vault.h"
#include "career/player_data.h"
#include "features/economy/shop_manager.h"
#include "features/vault/pilot_vault_content.h"
#include "features/vault/vault_manager.h"

struct Vault : ClientTest {
    static constexpr int day = 86400;
    VaultManager& vault = VaultManager::Instance();
    const VaultServerData& Now() {
        vault.TryRefreshStates();
        Answered();
        return *vault.GetServerData();
    }
    void Begin() {                                     // of the next one
        const int64_t ends = Now().model.From + 14 * day;
        Wait(ends - ShopManager::Now() + 10);
    }
    void Fill() {
        Now();
        auto player = backend->Player();
        auto& states = *player.Record<std::vector<VaultStateData>>("Vaults", DocumentBase::Own);
        states.back().Points = Now().capacities.Limit();
        player.Save();
    }
    std::string Claim() {                              // what came, or nothing
        std::string soft;
        ServerRequest<VaultClaimResponse>(*server).Request("Vault.Claim", Json(VaultClaimRequest{Now().state.Code}),
            {server.get(), [&](const VaultClaimResponse& answer) { soft = answer.Rewards.SC; }},
            {server.get(), [](const BackendError&) {}});
        Answered();
        return soft;
    }
};
TEST_F(Vault, FillsWithFlightsAndOpensOnceForItsFreePart) {
    Begin();
    EXPECT_EQ(Now().state.Points, 0);
    EXPECT_EQ(Now().State(), PilotVaultState::filling);
    EXPECT_EQ(Claim(), "");

    Accept(Offer("S340"));
    const int flights = int(Contract().SlotActivities().size()), pay = 100 * flights + 1;
    Change([&](HostPlayer& player) { player.Contracts->back().Reward = pay; });
    for (int flown = 1; flown <= flights; ++flown) {
        Fly(Of(*Contract().SlotActivities()[size_t(flown - 1)], false), 0, 3);
        EXPECT_EQ(Now().state.Points, pay * flown / flights) << "in the end what the contract pays";
    }

    Fill();
    EXPECT_EQ(Now().State(), PilotVaultState::allToClaim);
    const int before = Shown().Balance(SC);
    EXPECT_EQ(Claim(), std::to_string(Now().capacities.FreeCapacity));
    EXPECT_EQ(Shown().Balance(SC), before + Now().capacities.FreeCapacity);
    EXPECT_EQ(Now().State(), PilotVaultState::freeClaimed);
    EXPECT_EQ(Claim(), "");

    Begin();                                           // the next one is empty
    EXPECT_EQ(Now().State(), PilotVaultState::filling);
    EXPECT_EQ(Now().state.Points, 0);
}
TEST_F(Vault, KeepsAllForWhoHasBoughtItsKey) {
    auto buy = [this] {
        std::string answer = "refused";
        ServerRequest<std::vector<Reward>>(*server).Request("Shop.BuyItem", Json(ShopRequest{"vault_key", "shop_vault"}),
            {server.get(), [&](auto& got) { answer = got.at(0).itemId; }}, {server.get(), [](const BackendError&) {}});
        Answered();
        return answer;
    };
    Begin();
    Give(HC, 100);
    EXPECT_EQ(buy(), "refused");                       // it is not full: nothing would come of it
    EXPECT_EQ(backend->Player().Has(HC), 113);
    Fill();
    EXPECT_EQ(buy(), "vault");
    EXPECT_EQ(buy(), "refused");                       // once
    EXPECT_EQ(backend->Player().Has(HC), 113 - VaultManager::GetPremiumItemData()->Cost.Price);

    // the game was closed right after that: what he has paid for waits, also for who comes back late
    Wait(68 * day);
    EXPECT_EQ(Now().State(), PilotVaultState::allToClaim);
    EXPECT_EQ(Claim(), std::to_string(Now().capacities.Limit()));
    vault.TryRefreshStates();
    Answered();
    EXPECT_FALSE(vault.IsVaultAvailable());            // and that was it
}
TEST_F(Vault, ClosesWhenItsTimeIsUp) {
    Begin();
    Fill();
    Wait(10 * day);
    vault.TryRefreshStates();
    Answered();
    EXPECT_FALSE(vault.IsVaultAvailable());
}

struct VaultPage : Stranger {};
TEST_F(VaultPage, TellsWhatHeGotAndWhatHeMissed) {
    ReachHome();
    PilotVaultContent::Open();
    ASSERT_TRUE(Until([] { return ui()->IsContentVisible("PilotVaultContent") && VaultManager::Instance().GetServerData(); }));
    Frames(60);
    VaultServerData vault = *VaultManager::Instance().GetServerData();
    auto bar = ui()->GetContentByName("PilotVaultContent")->node->GetBelow<PilotVaultProgressBarView>();
    auto tick = [&](const char* name) { return bar->node->Find(name)->Get<Icon>()->Name(); };
    EXPECT_FALSE(bar->node->Find("FreeTick")->Active());

    vault.state.Claimed = true;
    bar->Set(vault);
    Picture("emptied for free");
    EXPECT_TRUE(bar->node->Find("FreeTick")->Active());
    EXPECT_EQ(tick("FreeTick"), "check-circle");
    EXPECT_EQ(tick("PremiumTick"), "close-circle");

    vault.state.HasPremium = true;
    bar->Set(vault);
    EXPECT_EQ(tick("PremiumTick"), "check-circle");
}
TEST_F(VaultPage, WhoHasEverythingHasCollectedOnce) {
    ReachHome();
    auto& vault = VaultManager::Instance();
    ASSERT_TRUE(Until([&] { return vault.IsVaultAvailable(); }));
    HostPlayer player = dynamic_cast<LocalBackend&>(Backend::Get()).Player();
    VaultStateData& state = player.Record<std::vector<VaultStateData>>("Vaults", DocumentBase::Own)->back();
    state.HasPremium = state.Claimed = true;
    player.Save();
    PilotVaultContent::Open();
    auto collected = [] {
        return std::ranges::count_if(Node::FindAll<Label>(), [](auto& label) { return label->node->Active() && label->Text() == "Collected"; });
    };
    EXPECT_TRUE(Until([&] { return collected() == 1; }));
    Frames(60);
    Picture("everything collected");
    EXPECT_EQ(collected(), 1);
}
TEST_F(VaultPage, HeHearsOfOneThatClosedWithHisCoins) {
    Preferences::SetString("VaultBeingFilled", "vault.1");               // when he last looked
    ReachHome();
    EXPECT_TRUE(Until([] { return Says("The vault closed unopened."); }));
}
TEST_F(VaultPage, WhoBuysItsKeyAndCollectsAfterItsDaysHasLostNothing) {
    ReachHome();
    auto& vault = VaultManager::Instance();
    ASSERT_TRUE(Until([&] { return vault.IsVaultAvailable(); }));
    auto& host = dynamic_cast<LocalBackend&>(Backend::Get());
    HostPlayer player = host.Player();
    VaultStateData& state = player.Record<std::vector<VaultStateData>>("Vaults", DocumentBase::Own)->back();
    state.Points = vault.GetServerData()->capacities.Limit();
    state.HasPremium = true;
    player.Save();
    vault.TryRefreshStates();
    ASSERT_TRUE(Until([&] { return vault.ClaimableCount() > 0; }));

    const int days = vault.GetServerData()->EndsIn() + 60;
    host.SkipTime(days);
    ServerPlayFab::current()->AddFixRealTimeSinceStartupOffset(days);
    PilotVaultContent::Open();
    ASSERT_TRUE(Until([] { return Says("Everything"); }));
    Frames(60);
    Picture("paid for");
    EXPECT_FALSE(Says("Take your choice!")) << "he has taken it";
    EXPECT_FALSE(ui()->GetContentByName("PilotVaultContent")->node->Find("Panel/Head/Time")->Active()) << "none passes for him";
    Tap("Everything");
    Tap("Collect");
    ASSERT_TRUE(Until([&] { return !vault.ClaimableCount(); }));
    EXPECT_FALSE(Until([] { return Says("The vault closed unopened."); }, 300));
}
