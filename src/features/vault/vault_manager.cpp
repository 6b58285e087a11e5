#include "features/vault/vault_manager.h"

#include "app/main_menu_multi_controller.h"
#include "app/texts/localization.h"
#include "backend/client/server_playfab.h"
#include "backend/client/server_request.h"
#include "backend/client/server_wait.h"
#include "backend/rules.h"
#include "features/economy/currency_manager.h"
#include "features/economy/resource_views.h"
#include "features/economy/shop_manager.h"
#include "features/vault/vault_collect_content.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

ENGINE_AT_START((PlayFabPlayerData::OnCreatePlayerData.Add(nullptr, [](auto...) { VaultManager::Instance().Forget(); }), true))

VaultManager::VaultManager() {
    OnVaultChanged.Add(this, [this] { PilotVault::IsAvailable.SetValue(IsVaultAvailable()); });
}

// His key is in the lock as soon as it is bought.
ENGINE_AT_START((RewardKind::Of(RewardType::Vault) = {
    .describe = [](ResourceViewData& view) {
        view.Name = VaultManager::GetVaultName();
        if (view.value <= 1) view.VisibleRewardAmount.clear();
        view.SortOrder = 2;
        view.IsRare = true;
    },
    .isAvailable = [](const Reward&) { return VaultManager::Instance().ClaimableCount() > 0; },
    .receive = [] {}}, true))                         // what comes out is shown

// ---- What is in it ----------------------------------------------------------------------------------------------------------------------

int VaultServerData::EndsIn() const { return ToInt(model.To - ShopManager::Now()); }
PilotVaultState VaultServerData::State() const {
    using enum PilotVaultState;
    if (state.Claimed) return state.HasPremium ? allClaimed : freeClaimed;
    const bool full = state.Points >= capacities.Limit();
    if (full && state.HasPremium) return allToClaim;  // paid for: no time passes
    if (EndsIn() < 1 || !VaultManager::GetPremiumItemData()) return timePassed;
    return full ? allToClaim : filling;
}
const ShopItemData* VaultManager::GetPremiumItemData() {
    auto& vault = Instance().m_server;
    return vault ? ShopManager::GetItemById(vault->model.ProductId).first : nullptr;
}
std::string VaultManager::GetVaultName() { return Localization::Get("vault_name"); }

void VaultManager::TryRefreshStates() {
    auto server = ServerPlayFab::current();
    if (!server || std::exchange(m_isAsking, true)) return;
    using Active = ActiveVaultsResponse;
    using States = VaultStatesResponse;
    const ServerRequest<Active>::Error failed{this, &VaultManager::Failed};
    const Callback<> over{this, [this] { m_isAsking = false; }};         // also when an answer was lost
    ServerRequest<Active>(*server).Request("Vault.GetActiveVaults", {}, {this, [=, this](const Active& active) {
        VaultStatesRequest request;
        for (auto& vault : active.vaults) request.Codes.push_back(vault.Code);
        ServerRequest<States>(*server).Request(
            "Vault.GetStates", Json(request), {this, [this, active](const States& states) { StatesCame(active, states); }}, failed, over);
    }}, failed, over);
}
void VaultManager::StatesCame(const ActiveVaultsResponse& active, const VaultStatesResponse& states) {
    m_server.reset();
    if (!states.states.empty()) {
        const VaultStateData& state = states.states[0];
        auto model = std::ranges::find(active.vaults, state.Code, &VaultModelData::Code);
        if (model == active.vaults.end()) return OnVaultChanged();
        auto room = std::ranges::find(model->Capacities, state.InitialRank, &VaultCapacities::Rank);
        if (room != model->Capacities.end()) m_server = VaultServerData{*model, state, *room};
    }
    AskAgainWhenItEnds();
    OnVaultChanged();
}
// Home has its key only as long as it can be filled or opened.
void VaultManager::AskAgainWhenItEnds() {
    m_untilEnd.ClearEvents();
    const int left = m_server ? m_server->EndsIn() : 0;
    if (left <= 0) return;
    m_untilEnd.OnTimerEndOneShot.Add(this, &VaultManager::TryRefreshStates);
    m_untilEnd.StartTimer(left + Rules::ClockTolerance);                 // by then it has ended for the server, too
}
void VaultManager::Failed(const BackendError& error) { LogWarning("VaultManager OnError: " + error.Report()); }

// ---- It opens ---------------------------------------------------------------------------------------------------------------------------

void VaultManager::BuyPremium() {
    auto* key = GetPremiumItemData();
    if (!key) return;
    if (m_server->state.HasPremium) return ClaimReward();
    ShopManager::Instance().BuyItem(*key, ShopManager::GetItemById(key->Id).second, {this, &VaultManager::ClaimReward}, {this, [this] {
        LogInfo("[VaultManager] OnPurchaseError");     // or he has thought better of it
        TryRefreshStates();
    }});
}
void VaultManager::ClaimReward() {
    auto server = ServerPlayFab::current();
    if (!server || !m_server) return;
    const ServerWait wait({this, &VaultManager::TryRefreshStates});
    ServerRequest<VaultClaimResponse>(*server).Request("Vault.Claim", Json(VaultClaimRequest{m_server->state.Code}),
        wait.Then(Callback<const VaultClaimResponse&>(this, [this](const VaultClaimResponse& response) { Claimed(response); })),
        wait.Then(Callback<const BackendError&>(this, [this](const BackendError& error) {
            Failed(error);
            CurrencyManager::ShowRefusal({"ShopPurchasedItems"}, {this, &VaultManager::TryRefreshStates});
        })));
}
void VaultManager::Claimed(const VaultClaimResponse& response) {
    auto page = ApplicationContext::current()->ui()->GetOrLoadContentForCurrentPageFromTemplate<VaultCollectContent>("VaultCollectContent");
    if (page) page->Initialize(response.Rewards);

    // Nobody tells of it any more once its days are over: then home would take it for one that was lost.
    if (m_server) {
        m_server->state.Claimed = true;
        OnVaultChanged();
    }
    TryRefreshStates();
}

}  // namespace game
