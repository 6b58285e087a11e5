#pragma once
#include "engine/engine.h"

namespace game {

// Makes up the weather reports of all airports: by their climate, the season and the hour, with fronts that move on over the hours and
// bring neighbours the same. The embedded content host hands them out. May be used on any thread.
class WeatherReports {
public:
    static const WeatherReports& Get();
    std::string At(const DateTime& time) const;        // "EGLL 071120Z 25012KT 9999 -RA BKN022 11/09 Q1006", one a line

    // The mean temperature of these weeks, as it would be at the height of the sea; degrees Celsius. The day is one of the year.
    float Warmth(float latitude, float longitude, int day) const;
    static constexpr float Colder = 0.0065f;           // degrees, with each metre that one is higher

    struct Station {
        std::string ident;
        float latitude = 0, longitude = 0;
        float elevation = 0;                           // metres
        float heading = 0;                             // in which one lands there: into the usual wind
        float january = 0, july = 0;                   // mean temperatures
        float wetJanuary = 0, wetJuly = 0;             // share of days with rain
        float wind = 0;                                // knots, in the mean
        float fog = 0;                                 // share of calm mornings with it
        FIELDS(ident, latitude, longitude, elevation, heading, january, july, wetJanuary, wetJuly, wind, fog)
    };

private:
    WeatherReports();
    std::vector<Station> m_stations;
};

}  // namespace game
