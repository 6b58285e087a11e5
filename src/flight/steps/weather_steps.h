#pragma once
#include "flight/steps/level_step.h"
#include "world/weather/rw_weather.h"

namespace game {

// The weather changes. Each acts as it begins, and ends with its message.

// Within 10 seconds. Clouds at an airport are as high above its ground as the record says; nothing changes it any more.
class LevelStep_WeatherChange : public LevelStep {
public:
    LevelStep_WeatherChange(Message message, std::shared_ptr<RW_Weather> weather) :
        LevelStep(std::move(message)), m_weather(std::move(weather)) {}
    void Init() override;
private:
    std::shared_ptr<RW_Weather> m_weather;
};

// m/s and degrees. Its gusts follow from it, unless they are given.
class LevelStep_WeatherWind : public LevelStep {
public:
    static constexpr float SameDirection = 999;
    LevelStep_WeatherWind(Message message, float wind, float direction, float variation, float directionVariation);
    LevelStep_WeatherWind(Message message, float wind, float variation, float directionVariation)
        : LevelStep_WeatherWind(std::move(message), wind, SameDirection, variation, directionVariation) {}
    static std::shared_ptr<LevelStep_WeatherWind> WithGusts(
        Message message, float wind, float variation, float directionVariation, float gustDuration, float gustStrength);
    void Init() override;
private:
    float m_wind, m_windDirection, m_variation, m_directionVariation, m_rafficaDuration, m_rafficaStrength;
};

class LevelStep_WeatherIce : public LevelStep {
public:
    explicit LevelStep_WeatherIce(Message message, float factor = 0.6f) : LevelStep(std::move(message)), m_factor(factor) {}
    void Init() override;
private:
    float m_factor;                                                      // how fast it grows on the wings
};
class LevelStep_WeatherIceSevere : public LevelStep_WeatherIce {
public:
    explicit LevelStep_WeatherIceSevere(Message message) : LevelStep_WeatherIce(std::move(message), 1) {}
};

// A cell with downdraughts, as the weather radar paints it: a picture of content/WeatherTemplate.
class LevelStep_WeatherMicroburst : public LevelStep {
public:
    LevelStep_WeatherMicroburst(Message message, int template_) : LevelStep(std::move(message)), m_template(template_) {}
    void Init() override;
private:
    int m_template;
};

// Lightning strikes: a second of flickering light.
class LevelStep_Thunder : public LevelStep {
public:
    LevelStep_Thunder() { audioClipName = "thunder"; }
    void Init() override;
    void Stop() override;
    bool isAccomplished() override;
private:
    std::optional<float> m_flashBefore;
};

}  // namespace game
