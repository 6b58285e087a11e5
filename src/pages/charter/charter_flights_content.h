#pragma once
#include "features/activities/activity_info_views.h"
#include "features/world_map/rw_flight_manager.h"
#include "pages/charter/charter_views.h"
#include "ui/ui_content.h"
#include "ui/widgets/timers.h"

namespace game {

class CharterFleetWorldMapContent;

// Something that a charter flight pays.
class CharterReward : public Component, public ISetupable<Reward> {
public:
    void Setup(const Reward& reward) override;
};

// The flights of an airport for the chosen charter airplane, one at a time: the way, the weather, what it pays.
class CharterFlightAirportActivityView : public Component {
public:
    void Show(const std::vector<CharterActivityData>& activities, const std::shared_ptr<RW_Airport>& airport);
    void ShowKey();                                    // off while the tank has too little
    const CharterActivityData& Activity() const { return m_activities[m_index]; }

private:
    void SelectActivityAtIndex(int index);
    std::vector<CharterActivityData> m_activities;
    size_t m_index = 0;
    Ref<Label> m_code, m_name, m_kind, m_price;
    Ref<FlightActivityTimerView> m_timer;              // until it expires
    Ref<UIBaseButton> m_previous, m_next, m_go, m_look;
    Ref<FlightActivityDepartureInfoView> m_departureInfo;
    Ref<FlightActivityArrivalInfoView> m_arrivalInfo;
    Ref<FlightActivityWeatherInfoView> m_weatherInfo;
    Ref<ProgressBar> m_emergency;
    Ref<Node> m_calm;                                  // in its place when nothing is to be feared
    Ref<Node> m_rewards;
    Ref<CharterReward> m_reward;                       // a template
    FIELDS(m_code, m_name, m_kind, m_timer, m_price, m_previous, m_next, m_go, m_look, m_departureInfo, m_arrivalInfo, m_weatherInfo,
        m_emergency, m_calm, m_rewards, m_reward)
};

// What there is to fly at an airport of the charter fleet, beside the map; or, once all of it is flown, when there will be more.
class CharterFlightsContent : public UIContent, public IMapFlightList {
public:
    void SetMap(CharterFleetWorldMapContent& map) { m_map = &map; }
    void ShowAirportActivities(const std::shared_ptr<RW_Airport>& airport) override;
    void HandleAirportClick(const std::shared_ptr<RW_Airport>& airport) override { ShowAirportActivities(airport); }
    void HandleSingleFlightClick(const std::shared_ptr<RW_Flight>&) override { Close(); }
    void HandleNothingClick() override { Close(); }
    void Close();
    void LookAround();                                 // at the airport, in 3D
    void DrawWay(const CharterActivityData& flight);
    void GoToBriefing(const CharterActivityData& flight);

    void ContentDidLoad() override;

protected:
    void ContentWillDisappear() override;

private:
    void Refresh();
    void ShowCooldown(int64_t ends);
    void EachSecond();
    Ref<CharterFleetWorldMapContent> m_map;
    std::shared_ptr<RW_Airport> m_airport;
    int64_t m_changesAt = 0;                          // when the first flight expires, or there are new ones; 0: never
    bool m_asks = false;
    Ref<CharterFlightAirportActivityView> m_activity;
    Ref<Node> m_cooldown;
    Ref<Label> m_restCode, m_restName, m_restSign, m_restWords, m_skipPrice;
    Ref<TimerWithText> m_restTime;
    Ref<UIBaseButton> m_skip, m_restLook;
    FIELDS(m_activity, m_cooldown, m_restCode, m_restName, m_restSign, m_restWords, m_restTime, m_skipPrice, m_skip, m_restLook)
};

}  // namespace game
