#pragma once
#include "features/economy/reward_views.h"
#include "pages/briefing/briefing_content_base.h"
#include "ui/tooltips/tooltip_trigger_view.h"

namespace game {

class RW_Weather;
class UserContractData;

// Before a flight of a contract, or for another airline: from where to where, in which weather, how hard it will be and what it pays.
class BriefingContentActivity : public BriefingContentBase {
protected:
    void Init(const std::shared_ptr<RW_FlightActivity>& flightActivity) override;
    void ContentWillAppear() override;
    void ContentWillDisappear() override;
    void OnBackButtonPressed() override;
    void ShowDestination();                            // the page's title
    virtual void SetUpRewards();
    virtual void SetExpirationTimer();
    virtual std::string FlightTitle() const;           // whose flight it is
    virtual std::shared_ptr<RW_Weather> Weather() const;                 // where he flies
    virtual std::string Wind(const RW_Weather& weather) const;
    virtual int Difficulty() const;                    // so many of five windows are lit
    virtual void SetDateTimeTexts();
    void ShowTimes(const std::string& departure, const std::string& arrival, int seconds);
    void ExpireIn(int seconds);                        // 0: never
    // an empty one: it can't be flown so
    void ShowRewards(const std::string& easy, const std::string& simulation, bool canSimulate = true);
    void ExplainSimulation();

private:
    struct End { Ref<Label> code, city, time; FIELDS(code, city, time) };
    void InitInfo();
    std::shared_ptr<UserContractData> Contract() const;                  // that it belongs to, if any
    int64_t EndsAt() const;                            // seconds since 1970; 0: never
    void OfferReports(bool readsThem);                 // of the stations at both ends, for who presses weather or wind
    void ShowTimeLeft(int seconds);
    void Expired();

    bool m_wasLeft = false;                            // for another page: its countdown has stopped
    End m_departure, m_arrival;
    Ref<Label> m_flightID, m_message, m_activityLongDesc;                // its title; what he will do; the ways out or in
    Ref<Label> m_duration, m_weatherCaption, m_weather, m_wind, m_airplane, m_runway, m_timeLeft, m_simReward;
    Ref<Caption> m_easyReward;
    Ref<Icon> m_weatherIcon;
    std::vector<Ref<TooltipTriggerView>> m_reports;
    Ref<CabinWindows> m_difficulty;
    Ref<PremiumAirplaneBadgeView> m_cabin;             // for contracts: only their pay grows with it
    Ref<Node> m_expiration;                            // for contracts only in their last hour
    Ref<Box> m_takeoffPart, m_flightPart, m_landingPart;                 // what the player flies of it is bright
    Ref<UIBaseButton> m_startEasyButton, m_startSimButton;
    FIELDS(m_departure, m_arrival, m_flightID, m_message, m_activityLongDesc, m_duration, m_weatherCaption, m_weather, m_wind, m_airplane, m_runway,
        m_timeLeft, m_easyReward, m_simReward, m_weatherIcon, m_difficulty, m_expiration, m_takeoffPart, m_flightPart, m_landingPart,
        m_startEasyButton, m_startSimButton, m_cabin, m_reports)
};

}  // namespace game
