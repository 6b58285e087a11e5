#include "pages/hub/home_keys.h"

#include "features/economy/resource_views.h"
#include "features/economy/reward_views.h"
#include "features/economy/shop_manager.h"
#include "features/lootboxes/lootboxes_manager.h"

namespace game {

COMPONENT(PilotVaultTile, BaseHomeTile)
COMPONENT(BoxTile, BaseHomeTile)

// Not before the first contract is done: until then flying is all that counts.
static bool HasBegun() {
    auto player = PlayerData::Current();
    return player && player->Routes() > 0;
}

// ---- The vault --------------------------------------------------------------------------------------------------------------------------

void PilotVaultTile::OnCreate() { VaultManager::Instance().OnVaultChanged.Add(this, &PilotVaultTile::Show); }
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
void PilotVaultTile::Open() { PilotVaultContent::Open(); }

// ---- A box ------------------------------------------------------------------------------------------------------------------------------

void BoxTile::OnCreate() {
    ShopManager::Instance().ShopDataChanged.Add(this, &BoxTile::UpdateButtonValues);
    Every(1, 1, &BoxTile::UpdateButtonValues, Clock::Real);              // it comes back after some hours
}
void BoxTile::UpdateButtonValues() {
    auto [box, category] = ShopManager::FreeBox();
    const auto waiting = LootboxesManager::NextBox();
    auto player = PlayerData::Current();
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
