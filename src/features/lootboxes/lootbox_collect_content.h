#pragma once
#include "backend/requests/lootboxes.h"
#include "engine/ui_kit.h"
#include "ui/animators/show_hide_animator_player.h"
#include "ui/content_aside.h"
#include "ui/ui_content.h"

namespace game {

class RewardRow;
class UIBaseButton;

// A box that drops in and opens: its lid flies up, light comes out. Template "UI/LootboxBox".
class LootboxCollectBoxAnimation : public Component {
public:
    void Initialize(const std::string& icon);         // how the box looks; empty: as the template has it
    void Open() { m_player->StartAnimation(); }
    void Shut() { m_player->FinishAnimation(); }
private:
    Ref<ShowHideAnimatorPlayer> m_player;
    Ref<Image> m_lootboxMainImage, m_lootboxMaskImage, m_lootboxDoorImage;
    FIELDS(m_player, m_lootboxMainImage, m_lootboxMaskImage, m_lootboxDoorImage)
};

// A box is opened: what was in it comes out, one thing after the other. The bars of the menu make room meanwhile.
class LootboxCollectContent : public UIContent {
public:
    void InitializeView(const LootboxPreviewData* lootbox, const LootboxRewardsData& rewards);           // null: nobody knows what it was
    bool ContentBackNavigation() override { return Close(), true; }

protected:
    void ContentDidLoad() override;
    void ContentWillAppear() override;
    void ContentDidDisappear() override;

private:
    void Close();
    ContentAside m_topBar;
    Ref<Label> m_title, m_subheading;
    Ref<LootboxCollectBoxAnimation> m_lootboxAnimation;
    Ref<RewardRow> m_rewards;
    Ref<UIBaseButton> m_closeButton;
    FIELDS(m_title, m_subheading, m_lootboxAnimation, m_rewards, m_closeButton)
};

}  // namespace game
