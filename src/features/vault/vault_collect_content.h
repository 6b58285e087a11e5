#pragma once
#include "backend/requests/vault.h"
#include "ui/ui_content.h"

namespace game {

class RewardRow;
class UIBaseButton;

// What came out of the vault.
class VaultCollectContent : public UIContent {
public:
    void Initialize(const VaultRewards& rewards);     // shows it; nothing came out: it stays away
    bool ContentBackNavigation() override { return Close(), true; }

protected:
    void ContentDidLoad() override;

private:
    void Close();
    Ref<RewardRow> m_rewards;
    Ref<UIBaseButton> m_closeButton;
    FIELDS(m_rewards, m_closeButton)
};

}  // namespace game
