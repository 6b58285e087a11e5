#pragma once
#include "engine/ui_kit.h"
#include "foundation/collections/serializable_dictionary.h"
#include "model/reward.h"

namespace game {

struct ResourceViewData;

// How a reward looks: as a picture where there is one, else as an icon of content/Styles/Rewards.json.
class RewardViewConfig : public DataAsset {
public:
    static std::string GetRewardIcon(RewardType type);                   // of the icon font; empty: none
    static std::string GetRewardIcon(const Reward& reward);              // tells tickets and cards apart
    static std::string GetPicture(const Reward& reward);                 // a sprite; empty: it has none
    static std::string AirplanePicture(const std::string& airplaneID);
    static std::string AirplaneName(const std::string& airplaneID);      // of the career or the charter fleet; empty: there is none
    static std::string GetAmount(const Reward& reward);                  // "18,400", "3x", "2h", "+25%"; a word for what is new

private:
    SerializableDictionary<RewardType, std::string> m_rewardIcons;
    FIELDS(m_rewardIcons)
};

// A reward's picture, with what it is for in front of it: the airplane on its card.
struct ComplexIconView {
    static bool Initialize(Image& where, const ResourceViewData& view);  // false: it has none, and the image is gone
};

// One reward as a card. Template "UIViews/RewardItemView".
class RewardItemView : public Component {
public:
    void Initialize(const Reward& reward, Callback<const Reward&> onClick = {});
    void CountUp(float seconds);                      // its amount, from nothing
    const Reward& Shown() const { return m_reward; }
protected:
    void OnCreate() override { m_picture->node->SetFirst(); }
private:
    Task<> ShowPaint();                               // on its airplane
    Reward m_reward;
    std::string m_look;                               // of a card that is not rare
    Ref<Caption> m_caption;
    Ref<Label> m_name;
    Ref<Image> m_picture;
    Ref<Button> m_button;
    FIELDS(m_caption, m_name, m_picture, m_button)
};

// A touch on a reward's card tells what it is good for, in a bubble beside it; of a box, what may be in it.
class RewardInfoButton : public Component, public IPointerClick {
public:
    void SetView(const Reward& reward);
    void OnPointerClick(PointerEvent&) override;
private:
    Reward m_reward;
    std::string m_info;
};

// What was received, side by side: each card pops up and counts, one after the other. Where there are too many for the screen, a swipe
// shows the rest.
class RewardRow : public Component {
public:
    void Show(const std::vector<Reward>& rewards, float after = 0);      // seconds until the first one comes, the most important

private:
    Routine PopUp(float after);
    Ref<RectTransform> m_cards;
    Ref<RewardItemView> m_card;                       // a template
    FIELDS(m_cards, m_card)
};

// What something costs, on the words and icon of any block: "-1,200" and the coin. Only money and experience are prices.
class GenericPriceView : public Component {
public:
    void Initialize(const Reward& cost);
};

// A key that costs something, with its price on it.
class GenericPriceButton : public Component {
public:
    void InitializePriceView(const Reward& cost) { m_priceView->Initialize(cost); }
    void Show() { node->SetActive(true); }
    void Hide() { node->SetActive(false); }
protected:
    void OnCreate() override { m_upgradeButton->clicked.Add(this, &GenericPriceButton::OnButtonClicked); }
    virtual void OnButtonClicked() = 0;
    Ref<Button> m_upgradeButton;
    Ref<GenericPriceView> m_priceView;
    FIELDS(m_upgradeButton, m_priceView)
};

// What a VIP cabin adds to an airplane's rewards: "+15%". Without one there is nothing to see.
class PremiumAirplaneBadgeView : public Component {
public:
    void Initialize(std::string airplaneId);
    void RefreshBadge();
    static std::string BonusOf(const std::string& airplaneId);           // "+10 %"; empty: it has no such cabin
private:
    std::string m_airplaneId;
};

}  // namespace game
