#pragma once
#include "world/weather/rw_weather.h"

namespace game {

class LightsGroup;
class RW_WeatherEvents;

// Makes the scene look and feel like a weather: sky, haze, clouds, wind, rain and snow, and the lamps of the night. Above the clouds it is clear.
class RW_WeatherSet : public Component {
public:
    static inline Ref<RW_WeatherSet> instance;
    static inline bool DynamicWeather = true;          // it changes with the nearest report on the way
    static constexpr int LONGITUDE_TO_UTC_OFFSET = 15; // degrees for an hour
    // What the player has learnt limits the weather of a career flight. Unset without a player.
    static inline std::function<bool(std::string_view skill)> IsSkillAvailable;
    static inline std::function<bool()> IsJunior;      // a beginner, in an airplane of his own

    std::shared_ptr<RW_Weather> currentWeather;
    bool isUnder = true;                               // the airplane is below the clouds
    bool isNight = false;
    std::vector<Ref<LightsGroup>> lightsGroups;
    float cloudDensity = 0;                            // 0 to 1, of the weather or of the clear sky above it

    void LoadWeather(std::shared_ptr<RW_Weather> _weather, float _fadeTime);             // seconds; 0: at once
    void CheckStartUnder(float altitude);              // a flight begins at this height, metres
    void CheckStartUnder();
    void RefreshWeather();
    bool isRaining() const;
    bool isSnowing() const;
    void InitReplay();
    float CloudsDensity() const { return cloudDensity; }
    float wind() const { return _wind; }
    void SetWind(float wind) { _wind = std::max(wind, 0.0f); }

private:
    float _wind = 0;                                   // m/s, around which it changes
};

}  // namespace game
