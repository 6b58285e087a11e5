#include "features/activities/activity_info_views.h"

#include "app/texts/localization.h"
#include "backend/client/server_playfab.h"
#include "foundation/app_utils.h"
#include "foundation/date_time_extensions.h"
#include "model/charter_fleet.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather.h"
#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(FlightActivityDepartureInfoView)
COMPONENT(FlightActivityArrivalInfoView)
COMPONENT(FlightActivityWeatherInfoView)
COMPONENT(FlightActivityTimerView)

static void ShowPlace(const std::string& airportID, double moment, Label& code, Label& city, Label& time) {
    auto airport = RW_Main::GetAirport(airportID);
    code.SetText(airport ? airport->IataCode : airportID);
    city.SetText(airport ? airport->City : "");
    time.SetText(ToUtcString(DateTime::FromUnix(moment)));
}
void FlightActivityDepartureInfoView::SetInfo(const CharterActivityData& activity) {
    ShowPlace(activity.departureAirportId, activity.departureTimestamp, *m_departureAirportCode, *m_departureAirportLocation,
        *m_departureAirportTime);
}
void FlightActivityArrivalInfoView::SetInfo(const CharterActivityData& activity) {
    ShowPlace(activity.destinationAirportId, double(activity.departureTimestamp) + activity.flightDuration, *m_arrivalAirportCode,
        *m_arrivalAirportLocation, *m_arrivalAirportTime);
}

std::shared_ptr<RW_Weather> FlightActivityWeatherInfoView::AdjustWeadther(std::shared_ptr<RW_Weather> activityWeather) {
    auto server = ServerPlayFab::current();
    if (!server || !server->isTutorial) return activityWeather;
    auto fair = std::make_shared<RW_Weather>();
    fair->UpdateDateTimeTo(activityWeather->Date);
    fair->Latitude = activityWeather->Latitude;       // else it has the sun of Greenwich
    fair->Longitude = activityWeather->Longitude;
    fair->WindDirection = activityWeather->WindDirection;                // the runway was chosen by it, and the tower reports it
    fair->Temperature = activityWeather->Temperature;                    // a minute later, with his first route, he reads the day's
    return fair;
}
void FlightActivityWeatherInfoView::SetWeather(
    const std::string& place, const std::shared_ptr<RW_Weather>& activityWeather, const DateTime& flownAt) {
    const auto weather = AdjustWeadther(activityWeather);
    auto picture = [](const std::string& name) { return Resources::Load<Sprite>("Pictures/Weather/" + name); };
    m_weatherImage->SetSprite(picture(weather->getMeteoIcon(flownAt)));
    m_weatherDescriptionText->SetText(Localization::Labelled(place, weather->GetWeatherDescription()));
    m_temperatureText->SetText(Format("{0:0}°", weather->Temperature));
    m_windImage->SetSprite(picture(weather->GetWindIcon()));
    m_windImage->node->SetLocalEuler({0, 0, -weather->WindDirection});

    // As it will blow on his flight: who hasn't learned to fly in wind is spared the strongest.
    const float wind = RW_WeatherSet::WindOfCareer(weather->Wind());
    m_windStrengthText->SetText(Format(Localization::Get("charter_fleet_wind_speed"), RoundToInt(wind / Knot)));
    m_windDirectionText->SetText(Format("{0:000}°", weather->WindDirection));
}

void FlightActivityTimerView::Initialize() {
    m_timer.OnTimerUpdate.Remove(this, &FlightActivityTimerView::Show);
    m_timer.StopTimer(false);
}
void FlightActivityTimerView::Show(int seconds) { if (m_timerView) m_timerView->SetText(AppUtils::FormatPrettyTimeCeil(seconds)); }
void FlightActivityTimerView::RefreshTimer(int64_t refreshTimestamp, Callback<> OnTimerEnd) {
    const int left = ToInt(refreshTimestamp - RW_Main::TimeUtc.Unix());
    Show(left);
    if (left < 1) return;
    m_timer.OnTimerEnd.Add(OnTimerEnd);
    m_timer.OnTimerUpdate.Add(this, &FlightActivityTimerView::Show);
    m_timer.StartTimer(left);
}

}  // namespace game
