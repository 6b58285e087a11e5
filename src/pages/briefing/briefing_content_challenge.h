#pragma once
#include "engine/ui/blocks.h"
#include "pages/briefing/briefing_content_base.h"

namespace game {

// Before a try at the challenge of the day: what counts, and what it costs.
class BriefingContentChallenge : public BriefingContentBase {
protected:
    void Init(const std::shared_ptr<RW_FlightActivity>& flightActivity) override;
    void OnAirplaneLoaded(const AirplaneAssetResult& result) override;
    void ContentWillAppear() override;
    void OnBackButtonPressed() override;               // to the ranking that led here

private:
    void ShowTime();
    Ref<Label> m_title, m_description, m_airport, m_airplane, m_weatherCaption, m_weather, m_timeLeft;
    Ref<Icon> m_weatherIcon;
    Ref<UIBaseButton> m_startChallengeButton;
    FIELDS(m_title, m_description, m_airport, m_airplane, m_weatherCaption, m_weather, m_timeLeft, m_weatherIcon, m_startChallengeButton)
};

}  // namespace game
