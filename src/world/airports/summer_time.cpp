#include "world/airports/summer_time.h"

#include "world/airports/rw_airport.h"

namespace game {

// The first Sunday of a month, or so many weeks later; before 1: counted back from the next month.
static DateTime Sunday(int year, int month, int week) {
    constexpr int64_t day = DateTime::PerDay;
    const DateTime first = DateTime::Of(year, month, 1, 0, 0, 0, DateTime::Utc);
    const int64_t weekday = first.ticks / day % 7;     // the first day of year 1 was a Monday
    return {first.ticks + (6 - weekday + 7 * (week - 1)) * day, DateTime::Utc};
}

bool IsSummerTime(const RW_Airport& airport, const DateTime& utc) {
    const auto in = [&](auto... countries) { return ((airport.Country == countries) || ...); };
    const float north = airport.Latitude, east = airport.Longitude;
    const int year = utc.Split().year;

    if (in("United States", "Canada")) {
        const bool hawaii = north < 25 && east < -150, arizona = north < 37 && east > -114.8f && east < -109.1f;
        const bool saskatchewan = north > 49 && north < 60 && east > -110 && east < -101.4f;
        return !hawaii && !arizona && !saskatchewan && utc >= Sunday(year, 3, 2) && utc < Sunday(year, 11, 1);
    }
    if (in("Australia")) {
        const bool south = north < -28.9f && east > 129;                 // the west and the tropics have none
        return south && (utc >= Sunday(year, 10, 1) || utc < Sunday(year, 4, 1));
    }
    if (in("New Zealand")) return utc >= Sunday(year, 10, 0) || utc < Sunday(year, 4, 1);
    if (airport.Continent != "Europe" || in("Russia", "Türkiye", "Belarus", "Iceland")) return false;
    return utc >= Sunday(year, 4, 0) && utc < Sunday(year, 11, 0);
}

}  // namespace game
