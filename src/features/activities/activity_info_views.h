#pragma once
#include "engine/ui_kit.h"
#include "foundation/jobs/timer.h"

namespace game {

struct CharterActivityData;
class RW_Weather;

// One thing each that a card tells of a charter flight: from where, to where, in which weather, for how long still.
class FlightActivityDepartureInfoView : public Component {
public:
    void SetInfo(const CharterActivityData& activity);
private:
    Ref<Label> m_departureAirportCode, m_departureAirportLocation, m_departureAirportTime;           // "LHR", "London", "10:13 PM" UTC
    FIELDS(m_departureAirportCode, m_departureAirportLocation, m_departureAirportTime)
};

class FlightActivityArrivalInfoView : public Component {
public:
    void SetInfo(const CharterActivityData& activity);
private:
    Ref<Label> m_arrivalAirportCode, m_arrivalAirportLocation, m_arrivalAirportTime;
    FIELDS(m_arrivalAirportCode, m_arrivalAirportLocation, m_arrivalAirportTime)
};

class FlightActivityWeatherInfoView : public Component {
public:
    void SetWeather(const std::string& place, const std::shared_ptr<RW_Weather>& activityWeather, const DateTime& flownAt);
    // The one that he will fly in: who learns to fly has a fine day, whatever the station reports.
    static std::shared_ptr<RW_Weather> AdjustWeadther(std::shared_ptr<RW_Weather> activityWeather);
private:
    Ref<Label> m_weatherDescriptionText, m_temperatureText, m_windStrengthText, m_windDirectionText;
    Ref<Image> m_weatherImage, m_windImage;           // the second turns with the wind
    FIELDS(m_weatherDescriptionText, m_temperatureText, m_windStrengthText, m_windDirectionText, m_weatherImage, m_windImage)
};

class FlightActivityTimerView : public Component {
public:
    void Initialize();                                // nothing runs
    void RefreshTimer(int64_t refreshTimestamp, Callback<> OnTimerEnd);
protected:
    void OnDisable() override { m_timer.StopTimer(false); }
private:
    void Show(int seconds);
    Ref<Label> m_timerView;
    FIELDS(m_timerView)
    Timer m_timer{Timer::TimingPolicy::ALL};
};

}  // namespace game
