#include "features/vault/vault_collect_content.h"

#include "features/economy/flying_money.h"
#include "features/economy/reward_views.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(VaultCollectContent, UIContent)

void VaultCollectContent::ContentDidLoad() { m_closeButton->Init({this, &VaultCollectContent::Close}); }

void VaultCollectContent::Initialize(const VaultRewards& rewards) {
    constexpr float vaultIsThere = 0.7f;              // seconds
    std::vector<Reward> cards;
    for (auto& [type, text] : {std::pair(RewardType::SC, &rewards.SC), {RewardType::HC, &rewards.HC}})
        if (const int amount = std::atoi(text->c_str()); amount > 0) cards.push_back({type, float(amount)});
    if (cards.empty()) return;

    FlyingMoney::Hold(cards);
    m_rewards->Show(cards, vaultIsThere);
    Show();
}
void VaultCollectContent::Close() {
    if (currentTargetState() != TargetState::VISIBLE) return;
    FlyingMoney::Launch(*m_rewards->node);
    HideAndUnload();
}

}  // namespace game
