#include "pages/hub/home_keys.h"

#include "app/texts/localization.h"
#include "career/player_profile.h"
#include "features/economy/resource_views.h"
#include "features/economy/reward_views.h"
#include "features/economy/shop_manager.h"
#include "features/lootboxes/lootboxes_manager.h"
#include "foundation/app_utils.h"
#include "pages/hub/home_news.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/flights/player_career.h"

namespace game {

COMPONENT(PilotVaultTile, BaseHomeTile)
COMPONENT(BoxTile, BaseHomeTile)

// Not before the first contract is done: until then flying is all that counts.
static bool HasBegun() {
    auto player = PlayerCareer::Current();
    return player && player->Routes() > 0;
}

// ---- The vault --------------------------------------------------------------------------------------------------------------------------

void PilotVaultTile::OnCreate() {
    VaultManager::Instance().OnVaultChanged.Add(this, [this] { Show(), TellWhenLost(); });
}
void PilotVaultTile::UpdateButtonValues() {
    Show();
    VaultManager::Instance().TryRefreshStates();       // the last flight may have filled it
}
void PilotVaultTile::Show() {
    const auto& vault = VaultManager::Instance().GetServerData();
    const PilotVaultState state = vault ? vault->State() : PilotVaultState::timePassed;
    node->SetActive(HasBegun() && (state == PilotVaultState::filling || state == PilotVaultState::allToClaim));
    if (!node->ActiveSelf()) return;
    m_icon->Set(state);
    m_opens->Init();
    m_progressBar->Set(*vault);
    SetBadge(VaultManager::Instance().ClaimableCount());
}

static constexpr const char* Filling = "VaultBeingFilled";               // its code
ENGINE_AT_START((PlayFabLoginData::OnAnotherPlayer.Add(nullptr, [] { Preferences::Delete(Filling); }), true))

// Its days end, and what nobody took out goes with it.
void PilotVaultTile::TellWhenLost() {
    const auto& vault = VaultManager::Instance().GetServerData();
    const PilotVaultState state = vault ? vault->State() : PilotVaultState::timePassed;
    const bool isOpen = state == PilotVaultState::filling || state == PilotVaultState::allToClaim;
    const bool wasEmptied = state == PilotVaultState::freeClaimed || state == PilotVaultState::allClaimed;

    const std::string before = Preferences::GetString(Filling), now = isOpen && vault->state.Points ? vault->state.Code : "";
    if (before == now) return;
    Preferences::SetString(Filling, now);
    if (before.empty() || wasEmptied) return;
    ApplicationContext::current()->ui()->ShowToastMessage("safe", Localization::Get("pilot_vault_closed"));
}
void PilotVaultTile::Open() { PilotVaultContent::Open(); }

ENGINE_AT_START((HomeNews::Gathering.Add(nullptr, [](std::vector<HomeNews>& all) {
    constexpr int soon = 2 * 24 * 3600;                // seconds
    const auto& vault = VaultManager::Instance().GetServerData();
    if (!vault || !vault->state.Points || vault->state.Claimed || vault->state.HasPremium) return;
    if (const int left = vault->EndsIn(); left > 0 && left < soon)
        all.push_back({"safe", Format(Localization::Get("pilot_vault_closes"), AppUtils::FormatPrettyTimeCeil(left)),
            [](HomeContent&) { PilotVaultContent::Open(); }});
}), true))

// ---- A box ------------------------------------------------------------------------------------------------------------------------------

void BoxTile::OnCreate() {
    ShopManager::Instance().ShopDataChanged.Add(this, &BoxTile::UpdateButtonValues);
    Every(1, 1, &BoxTile::UpdateButtonValues, Clock::Real);              // it comes back after some hours
}
void BoxTile::UpdateButtonValues() {
    auto [box, category] = ShopManager::FreeBox();
    const auto waiting = LootboxesManager::NextBox();
    auto player = PlayerProfile::Current();
    node->SetActive(player && player->IsTutorialCompleted() && (box || waiting));
    if (!node->ActiveSelf()) return;
    if (auto view = ResourceViewManager::GetRewardViewData(waiting ? *waiting : box->Content))
        ComplexIconView::Initialize(*node->Find("Picture")->Get<Image>(), *view);
}
void BoxTile::Open() {
    if (LootboxesManager::HasUnopenedLootboxes()) return LootboxesManager::Instance().CheckUnopenedLootboxes();
    if (auto [box, category] = ShopManager::FreeBox(); box) ShopManager::Instance().BuyItem(*box, category);
}

}  // namespace game
