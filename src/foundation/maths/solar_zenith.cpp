#include "foundation/maths/solar_zenith.h"

namespace game {

// The general solar position formulas of the NOAA Global Monitoring Division.
float SolarZenith::ComputeSolarZenith(float Latitude, float Longitude, const DateTime& date) {
    auto [year, month, day, hour, minute, second, millisecond, dayOfWeek] = date.Split();
    auto dayOfYear = (date.ticks - DateTime::Of(year, 1, 1).ticks) / DateTime::PerDay;              // from 0

    float g = 0.017214207f * (float(dayOfYear) + float(hour - 12) / 24);                                       // the year as an angle
    float equationOfTime = 229.18f * (0.000075f + 0.001868f * std::cos(g) - 0.032077f * std::sin(g)
                                      - 0.014615f * std::cos(2 * g) - 0.040849f * std::sin(2 * g));            // minutes
    float declination = 0.006918f - 0.399912f * std::cos(g) + 0.070257f * std::sin(g) - 0.006758f * std::cos(2 * g)
                        + 0.000907f * std::sin(2 * g) - 0.002697f * std::cos(3 * g) + 0.00148f * std::sin(3 * g);
    float solarTime = float(hour * 60 + minute) + float(second) / 60 + equationOfTime + 4 * Longitude;         // minutes
    float hourAngle = Radians(solarTime / 4 - 180), latitude = Radians(Latitude);
    float cosine = std::sin(latitude) * std::sin(declination) + std::cos(latitude) * std::cos(declination) * std::cos(hourAngle);
    return Degrees(std::acos(std::clamp(cosine, -1.0f, 1.0f)));
}
float SolarZenith::ConvertToJulian2000(const DateTime& date) {
    auto parts = date.Split();
    int year = parts.year, month = parts.month;
    if (month < 3) --year, month += 12;               // the year begins in March, so that the leap day is its last
    float days = float(parts.hour) / 24;
    for (int term : {parts.day, (153 * month - 457) / 5, 365 * year, year / 4, -(year / 100), year / 400, 1721119, -2451545})
        days += float(term);
    return days;
}

}  // namespace game
