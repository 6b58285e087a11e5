#pragma once
#include "engine/ui_kit.h"
#include "features/offer_packs/offer_packs_manager.h"

namespace game {

class OfferRewardItemView;
class TimerView;
class UIBaseButton;

// An offer as a card of the shop: its things, until when, and what it costs. It leads to the offer's page, where it is bought.
class ShopOfferPackView : public Component {
public:
    void Initialize(const OfferPackData& pack);

private:
    void ShowOffer();                                 // its page
    OfferPackData m_data;
    Ref<Node> m_things;
    Ref<OfferRewardItemView> m_thing;                 // a template
    Ref<Label> m_name, m_left, m_discount;
    Ref<TimerView> m_timer;
    Ref<UIBaseButton> m_key;
    FIELDS(m_things, m_thing, m_name, m_left, m_discount, m_timer, m_key)
};

// The shelf with the offers of the map.
class ShopOfferPacksContainer : public Component {
public:
    void Initialize(Callback<> onInitialized);        // once they have come

protected:
    void OnCreate() override;

private:
    void Fill();
    Callback<> m_onInitialized;
    Ref<Node> m_cards, m_loadingIndicator;
    Ref<ShopOfferPackView> m_card;                    // a template
    FIELDS(m_cards, m_loadingIndicator, m_card)
};

}  // namespace game
