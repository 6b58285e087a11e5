#include "devtools/test_flight_weather.h"

namespace game {

COMPONENT(CircleSelector)
COMPONENT(TestFlightWeather)

void CircleSelector::Initialize(int minValue, int maxValue, int currentValue, int step) {
    m_minValue = minValue;
    m_maxValue = maxValue;
    m_currentValue = currentValue;
    m_step = step;
    m_plusButton->Init({this, &CircleSelector::IncreaseValue});
    m_minusButton->Init({this, &CircleSelector::DecreaseValue});
}
void CircleSelector::IncreaseValue() { Take(m_currentValue + m_step > m_maxValue ? m_minValue : m_currentValue + m_step); }
void CircleSelector::DecreaseValue() { Take(m_currentValue - m_step < m_minValue ? m_maxValue : m_currentValue - m_step); }
void CircleSelector::Take(int value) {
    m_currentValue = value;
    if (onValueUpdate) onValueUpdate(value);
}

void TestFlightWeather::Refresh(std::vector<std::shared_ptr<RW_Weather>> weathers) {
    m_weathers = std::move(weathers);
    node->SetActive(!m_weathers.empty());
    if (m_weathers.empty()) return;

    const RW_Weather& now = *m_weathers.front();
    m_weatherSelector->Initialize(0, int(RW_WeatherType::Snow), int(now.WeatherType), 1);
    m_cloudSelector->Initialize(0, int(RW_CloudType::Overcast), int(now.CloudType), 1);
    m_windStrengthSelector->Initialize(0, int(RW_Weather::MAX_WIND), ToInt(now.Wind()), 1);
    m_windDirectionSelector->Initialize(0, 350, ToInt(now.WindDirection) / 10 * 10, 10);
    m_temperatureSelector->Initialize(-40, 50, ToInt(now.Temperature), 5);

    m_weatherSelector->onValueUpdate = {this, &TestFlightWeather::RefreshWeather};
    m_cloudSelector->onValueUpdate = {this, &TestFlightWeather::RefreshCloud};
    m_windStrengthSelector->onValueUpdate = {this, &TestFlightWeather::RefreshWindStrength};
    m_windDirectionSelector->onValueUpdate = {this, &TestFlightWeather::RefreshWindDirection};
    m_temperatureSelector->onValueUpdate = {this, &TestFlightWeather::RefreshTemperature};
    Show();
}

void TestFlightWeather::RefreshWindStrength(int wind) {
    for (auto& weather : m_weathers) weather->SetWind(float(wind));
    Steady();
}
void TestFlightWeather::RefreshWindDirection(int direction) {
    for (auto& weather : m_weathers) weather->WindDirection = float(direction);
    Steady();
}
void TestFlightWeather::RefreshCloud(int cloudType) {
    for (auto& weather : m_weathers) weather->CloudType = RW_CloudType(cloudType);
    Show();
}
void TestFlightWeather::RefreshWeather(int weatherType) {
    for (auto& weather : m_weathers) weather->WeatherType = RW_WeatherType(weatherType);
    Show();
}
void TestFlightWeather::RefreshTemperature(int temperature) {
    for (auto& weather : m_weathers) weather->Temperature = float(temperature);
    Show();
}
void TestFlightWeather::Steady() {
    for (auto& weather : m_weathers) weather->WindVariation = weather->WindDirectionVariation = 0;
    Show();
}

void TestFlightWeather::Show() {
    const RW_Weather& now = *m_weathers.front();
    m_weatherSelector->SetText(Name(now.WeatherType));
    m_cloudSelector->SetText(Name(now.CloudType));
    m_windStrengthSelector->SetText(Format("{0:0} m/s", now.Wind()));
    m_windDirectionSelector->SetText(Format("{0:0}°", now.WindDirection));
    m_temperatureSelector->SetText(Format("{0:0} °C", now.Temperature));
}

}  // namespace game
