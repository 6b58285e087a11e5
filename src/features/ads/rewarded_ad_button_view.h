#pragma once
#include "engine/ui/blocks.h"
#include "features/economy/shop_manager.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// A key for a film that pays. After it was seen there is the time until the next one in its place; while there is none at all, nothing.
class RewardedAdButtonView : public Component {
public:
    void UpdateContent();

protected:
    void OnCreate() override;
    virtual bool IsOpen() = 0;                        // the player has the feature
    virtual int64_t NextTime() const = 0;             // Unix seconds; in the past: now
    virtual bool IsAvailable() const = 0;             // one is there
    virtual void Watch() = 0;
    void MoveTo(Node& place);

private:
    Ref<UIBaseButton> m_playAdButton;
    Ref<Caption> m_countDown;
    FIELDS(m_playAdButton, m_countDown)
};

// On the map: a little money, which the server pays. It also says where the key stands.
class MapRewardedAdButtonView : public RewardedAdButtonView {
private:
    bool IsOpen() override;
    int64_t NextTime() const override;
    bool IsAvailable() const override;
    void Watch() override;
    Ref<Label> m_reward;
    Ref<Node> m_placementBottom;
    FIELDS(m_reward, m_placementBottom)
};

// On the home page: the first box of the shop that costs a film.
class MenuRewardedAdButtonView : public RewardedAdButtonView {
private:
    bool IsOpen() override;
    int64_t NextTime() const override;
    bool IsAvailable() const override;
    void Watch() override;
    const ShopItemData* m_shopItem = nullptr;
    std::string m_categoryId;
};

}  // namespace game
