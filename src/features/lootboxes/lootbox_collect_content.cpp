#include "features/lootboxes/lootbox_collect_content.h"

#include "app/audio_manager.h"
#include "features/economy/flying_money.h"
#include "features/economy/reward_views.h"
#include "features/lootboxes/lootboxes_manager.h"
#include "ui/application_context.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(LootboxCollectBoxAnimation)
COMPONENT(LootboxCollectContent, UIContent)

void LootboxCollectBoxAnimation::Initialize(const std::string& icon) {
    if (icon.empty()) return;
    const std::string& box = LootboxConfig::Of(icon).box;
    m_lootboxMainImage->SetSprite(Resources::Load<Sprite>(box + "Main"));
    m_lootboxMaskImage->SetSprite(Resources::Load<Sprite>(box + "Mask"));
    m_lootboxDoorImage->SetSprite(Resources::Load<Sprite>(box + "Door"));
}

void LootboxCollectContent::ContentDidLoad() { m_closeButton->Init({this, &LootboxCollectContent::Close}); }

void LootboxCollectContent::InitializeView(const LootboxPreviewData* lootbox, const LootboxRewardsData& rewards) {
    constexpr float lidIsOpen = 1;                    // seconds
    const std::string icon = lootbox ? lootbox->icon : "";
    m_title->SetText(LootboxConfig::Of(icon).Name());
    m_subheading->SetText(LootboxConfig::Of(icon).Subheading());
    m_lootboxAnimation->Initialize(icon);
    m_rewards->Show(rewards.rewardTotals, lidIsOpen);
    FlyingMoney::Hold(rewards.rewardTotals);
    m_topBar.Take(*this, "TopMenuContent");
}
void LootboxCollectContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    m_lootboxAnimation->Open();
    if (auto audio = appContext()->audioManager()) audio->PlayFXOneShot(audio->audioReferences().m_boxOpens);
}
void LootboxCollectContent::Close() {
    if (currentTargetState() != TargetState::VISIBLE) return;
    m_lootboxAnimation->Shut();
    m_topBar.Return();
    FlyingMoney::Launch(*m_rewards->node);
    HideAndUnload();
}
void LootboxCollectContent::ContentDidDisappear() { LootboxesManager::Instance().OnCollectionContentClosed(); }

}  // namespace game
