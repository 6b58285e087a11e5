#pragma once
#include "engine/ui_kit.h"
#include "model/reward.h"

namespace game {

// How a reward looks: as a picture where there is one, else as an icon.
struct RewardViewConfig {
    static std::string GetRewardIcon(RewardType type);                   // of the icon font; empty: none
    static std::string GetRewardIcon(const Reward& reward);              // tells tickets and cards apart
    static std::string GetPicture(const Reward& reward);                 // a sprite; empty: it has none
    static std::string AirplanePicture(const std::string& airplaneID);
    static std::string GetAmount(const Reward& reward);                  // "18.4K", "3x", "2h", "+25%"; a word for what is new
};

// One reward as a card. Template "UIViews/RewardItemView".
class RewardItemView : public Component {
public:
    void Initialize(const Reward& reward, Callback<const Reward&> onClick = {});
protected:
    void OnCreate() override { m_picture->node->SetFirst(); }
private:
    Ref<Caption> m_caption;
    Ref<Label> m_name;
    Ref<Image> m_picture;
    Ref<Button> m_button;
    FIELDS(m_caption, m_name, m_picture, m_button)
};

// What something costs, on the words and icon of any block: "-1.20K" and the coin. Only money and experience are prices.
class GenericPriceView : public Component {
public:
    void Initialize(const Reward& cost);
};

// What a VIP cabin adds to an airplane's rewards: "+15%". Without one there is nothing to see.
class PremiumAirplaneBadgeView : public Component {
public:
    void Initialize(std::string airplaneId);
    void RefreshBadge();
private:
    std::string m_airplaneId;
};

}  // namespace game
