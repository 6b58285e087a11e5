#pragma once
#include "ui/widgets/ui_base_button.h"
#include "world/weather/rw_weather.h"

namespace game {

// A number that two keys change. Behind its last value comes the first.
class CircleSelector : public Component {
public:
    void Initialize(int minValue, int maxValue, int currentValue, int step);
    void IncreaseValue();
    void DecreaseValue();
    void SetText(const std::string& text) { m_label->SetText(text); }    // what the number means
    Callback<int> onValueUpdate;

private:
    void Take(int value);
    int m_currentValue = 0, m_minValue = 0, m_maxValue = 0, m_step = 1;
    Ref<Label> m_label;
    Ref<UIBaseButton> m_minusButton, m_plusButton;
    FIELDS(m_label, m_minusButton, m_plusButton)
};

// The weather at both ends of a test flight, as the stations have it, and as the developer changes it.
class TestFlightWeather : public Component {
public:
    void Refresh(std::vector<std::shared_ptr<RW_Weather>> weathers);     // the airports' own; the first one is shown

private:
    void RefreshWindStrength(int wind);                // m/s
    void RefreshWindDirection(int direction);          // degrees, where it comes from
    void RefreshCloud(int cloudType);
    void RefreshWeather(int weatherType);
    void RefreshTemperature(int temperature);          // degrees Celsius
    void Steady();                                     // neither gusts nor turns
    void Show();
    std::vector<std::shared_ptr<RW_Weather>> m_weathers;
    Ref<CircleSelector> m_temperatureSelector, m_weatherSelector, m_cloudSelector, m_windStrengthSelector, m_windDirectionSelector;
    FIELDS(m_temperatureSelector, m_weatherSelector, m_cloudSelector, m_windStrengthSelector, m_windDirectionSelector)
};

}  // namespace game
