#pragma once
#include "backend/requests/vault.h"
#include "foundation/jobs/timer.h"
#include "foundation/singleton.h"

namespace game {

struct BackendError;
struct ShopItemData;

ENUM(PilotVaultState, allClaimed, freeClaimed, filling, allToClaim, timePassed)

// The vault that runs, and the player's part in it.
struct VaultServerData {
    VaultModelData model;
    VaultStateData state;
    VaultCapacities capacities;                       // for him
    int EndsIn() const;                               // seconds
    PilotVaultState State() const;
};

// The pilot vault: it fills while he flies, and opens once, for its free part or, with its key, for everything.
class VaultManager : public Singleton<VaultManager> {
public:
    VaultManager();
    Event<> OnVaultChanged;

    void TryRefreshStates();                          // asks the server
    bool IsVaultAvailable() const { return m_server.has_value(); }
    const std::optional<VaultServerData>& GetServerData() const { return m_server; }
    int ClaimableCount() const { return m_server && m_server->State() == PilotVaultState::allToClaim; }
    static const ShopItemData* GetPremiumItemData();  // its key; null: the shop has none
    static std::string GetVaultName();

    // What he gets is shown at once. The key pays for itself when he bought it before, but the game was closed too early.
    void ClaimReward();
    void BuyPremium();
    void Forget() { m_server.reset(), m_isAsking = false; }              // somebody else has logged in

private:
    void StatesCame(const ActiveVaultsResponse& active, const VaultStatesResponse& states);
    void AskAgainWhenItEnds();
    void Claimed(const VaultClaimResponse& response);
    void Failed(const BackendError& error);
    std::optional<VaultServerData> m_server;
    bool m_isAsking = false;
    Timer m_untilEnd;
};

}  // namespace game
