#pragma once
#include "model/reward.h"
#include "ui/ui_content.h"

namespace game {

// Money that was received flies from its cards to the purse above the page, which counts up as it arrives.
//     FlyingMoney::Hold(rewards);                    when the cards come: the purse doesn't know of it yet
//     FlyingMoney::Launch(*m_rewards->node);         when they were collected; the page may go meanwhile
class FlyingMoney : public UIContent {
public:
    static void Hold(const std::vector<Reward>& rewards);
    static void Launch(const Node& cards);            // all RewardItemViews below it
    static inline std::function<Ref<Node>(CurrencyType)> PlaceInPurse;               // the bar tells. Null: it isn't there

private:
    void Fly(CurrencyType currency, Vec3 from, const Ref<Node>& to, float after, Callback<> landed);
    void Landed();
    Ref<Node> m_coin;                                 // a template
    int m_flying = 0;
    FIELDS(m_coin)
};

}  // namespace game
