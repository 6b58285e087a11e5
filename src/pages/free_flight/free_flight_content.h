#pragma once
#include "engine/ui/blocks.h"
#include "features/free_flight/free_flight_manager.h"
#include "pages/briefing/briefing_content_activity.h"
#include "pages/debrief/mission_end_content_activity.h"
#include "ui/input_observable.h"

namespace game {

// The player composes a flight: airplane, hub, destination and what he flies of it. What doesn't fit any more changes with it. The page
// opens with what was chosen last.
class FreeFlightContent : public UIContent {
public:
    // none named: the one before. Says so when there is no way that it can fly
    static void Open(UIContent& from, const std::string& airplaneId = {});
    static void OpenAfterFlight(UIContent& home);      // back from there leads to where he had come from

    bool ContentBackNavigation() override;

protected:
    void ContentDidLoad() override;
    void ContentWillAppear() override;

private:
    struct Selector {                                  // one of several, by arrows; off with a single one
        Ref<Node> previous, next;
        FIELDS(previous, next)
    };
    void Refresh();
    void Turn(const char* what, int by, size_t count);
    void Bind(const Selector& selector, const char* what, size_t count);
    void Swiped(PointerEvent& e);                      // over the airplane: to the next one, as on a page that is turned
    void ShowHubs(const std::vector<std::shared_ptr<RW_Airport>>& hubs, size_t chosen);
    void MakeRoomFor(size_t hubs);
    Task<> ShowAirplane();
    void ShowSky();                                    // where the flight begins
    void PaintSky(const DateTime& at);
    void ShowTime();                                   // when it does
    void OnFly();
    void GoToRoutes();

    FreeFlightManager::Choice m_choice;
    std::string m_shown;                                       // the airplane in the picture
    Ref<UIContent> m_previousPage;
    std::vector<Ref<Node>> m_parts;                            // all that there is to choose
    Ref<Node> m_nothing;                                       // in their place
    Ref<Node> m_from, m_view;                                  // the panels with the hubs, and with the sky
    Ref<UIInputObservable> m_swipe;
    Ref<Node> m_hubs, m_hub, m_air, m_gain, m_cost;            // m_hub: a template; m_air: time and weather
    Ref<Label> m_hubsCaption, m_otherCaption, m_code, m_city, m_kind, m_time, m_weather, m_wind, m_gainText, m_costText;
    Ref<Caption> m_airplaneName;
    Ref<Image> m_airplane, m_sky, m_weatherPicture, m_windPicture;
    Ref<UIBaseButton> m_start;
    Selector m_airplanes, m_others, m_kinds;
    FIELDS(m_parts, m_nothing, m_from, m_view, m_hubs, m_hub, m_air, m_gain, m_cost, m_hubsCaption, m_otherCaption, m_code, m_city, m_kind,
        m_time, m_weather, m_wind, m_gainText, m_costText, m_airplaneName, m_airplane, m_sky, m_weatherPicture, m_windPicture, m_start,
        m_airplanes, m_others, m_kinds, m_swipe)
    METHODS(GoToRoutes)
};

// The way to it from the season, beside the season's clock: flights with his own airplanes come with the pass. Without it this leads to
// where he gets it.
class FreeFlightContentButton : public Component {
protected:
    void OnCreate() override;
private:
    void Refresh();
    void Open();
    METHODS(Open)
};

// Before it: it brings experience, and costs its points only now.
class FreeFlightBriefingContent : public BriefingContentActivity {
protected:
    void SetUpRewards() override;
    void SetExpirationTimer() override { ExpireIn(0); }
    std::string FlightTitle() const override;
    void OnAirplaneLoaded(const AirplaneAssetResult& result) override;
};

// After it: how it was flown, and the experience that it brings all the same.
class MissionEndContentFreeFlight : public MissionEndContentActivity {
protected:
    void OnRestartClick() override;                    // for the same price
    int MostReward() const override { return m_flightActivity->FlightPassXPRewardAmount; }
    void Calculate() override;                         // each mark brings the same: it is paid for having flown
    const char* EarnedWord() const override { return "flightpass_short"; }
    std::string EarnedIcon() const override;
    void SendEndFlightRequest() override;

private:
    bool m_isPerfect = false;                          // by its marks
};

}  // namespace game
