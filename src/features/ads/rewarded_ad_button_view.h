#pragma once
#include "engine/ui/blocks.h"
#include "features/economy/shop_manager.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// A key for a film that pays. In its place there is the time until the next one, once it was seen, or a word that there is none now.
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
    enum class PanelState { INIT, TIMER, AD_BUTTON, UNAVAILALBE };       // INIT: nothing yet
    void ChangePanelState(PanelState target);         // its panel comes in by itself
    Ref<UIBaseButton> m_playAdButton;
    Ref<Caption> m_countDown, m_notAvailable;
    std::string m_nextIn = "ads_next_in";             // a text's key: what comes after that time
    FIELDS(m_playAdButton, m_countDown, m_notAvailable, m_nextIn)
    double m_missingSince = 0;                        // real seconds; 0: a film is there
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
    void FindBox();
    const ShopItemData* m_shopItem = nullptr;
    std::string m_categoryId, m_whyClosed;
};

}  // namespace game
