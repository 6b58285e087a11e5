#pragma once
#include "engine/ui_kit.h"
#include "model/reward.h"

namespace game {

class RewardItemView;
class TimerView;

// The season on its shelf: what it can bring, the most valuable first, and how long it runs. Who has a premium account sees what comes next.
class ShopFlightPassContainer : public Component {
public:
    void Refresh();

protected:
    void OnCreate() override;

private:
    static std::vector<Reward> OneOfEachKind(const std::vector<Reward>& rewards);
    void ShowRewards(const std::vector<Reward>& rewards);
    void ShowSeason();                                // its page
    void GetPremium();
    Ref<Image> m_sky;
    Ref<Label> m_name, m_details, m_promo, m_caption;
    Ref<TimerView> m_timer;
    Ref<ProgressBar> m_progress;                      // to the next level, for who has a premium account
    Ref<Node> m_rewards, m_premium;
    Ref<RewardItemView> m_reward;                     // a template
    FIELDS(m_sky, m_name, m_details, m_promo, m_caption, m_timer, m_progress, m_rewards, m_premium, m_reward)
    METHODS(ShowSeason, GetPremium)
};

}  // namespace game
