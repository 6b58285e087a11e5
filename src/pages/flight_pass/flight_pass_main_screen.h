#pragma once
#include "pages/flight_pass/flight_pass_views.h"
#include "pages/menu/menu_page.h"
#include "ui/effects/graphic_effects.h"
#include "ui/widgets/timers.h"

namespace game {

// The season: its levels along the way of an airplane, and above them what the chosen one brings.
class FlightPassMainScreenView : public MenuPage {
public:
    void SelectLevel(int levelId, Animate animate = Animate::Yes);
    void ContentDidLoad() override;
    bool ContentBackNavigation() override;

protected:
    void ContentWillAppear() override;
    void ContentWillDisappear() override;
    void ContentDidDisappear() override;

private:
    void CreateView();                                // another season has begun, perhaps
    void RefreshView();
    Task<> ShowSky(std::string sky);
    std::string m_skyShown;
    int m_selectedLevel = 0, m_season = 0;
    Ref<Image> m_sky;
    Ref<Label> m_seasonNumber, m_upTo;
    Ref<IntProgressCounter> m_progressCounter;        // experience of the level that is being filled
    Ref<TimerView> m_timer;
    Ref<ProgressBar> m_progressBar;
    Ref<FlightPassLevelBadgeView> m_reached, m_next;
    Ref<FlightPassContainer> m_container;
    Ref<FlightPassLevelRewardPreview> m_rewardPreview;
    FIELDS(m_sky, m_seasonNumber, m_upTo, m_progressCounter, m_timer, m_progressBar, m_reached, m_next, m_container, m_rewardPreview)
};

}  // namespace game
