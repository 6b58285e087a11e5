#include "world/airports/local_clock.h"

namespace game {

DateTime LocalClock::Change::In(int year) const {
    constexpr int64_t day = DateTime::PerDay, week = 7 * day;
    const DateTime first = DateTime::Of(year, Month, 1, 0, 0, 0, DateTime::Utc);
    const int64_t weekday = (first.ticks / day + 1) % 7;                 // the first day of year 1 was a Monday
    DateTime date{first.ticks + (Weekday - weekday + 7) % 7 * day + (Week - 1) * week, DateTime::Utc};
    if (date.Split().month != Month) date.ticks -= week;                 // it has only four
    return date.AddSeconds(Hour * 3600);
}

bool LocalClock::IsSummer(const DateTime& utc, float hours) const {
    if (Summer.size() != 2) return false;
    const DateTime winter = utc.AddSeconds(hours * 3600), summer = winter.AddSeconds(3600);
    const int year = winter.Split().year;
    const DateTime begins = Summer[0].In(year), ends = Summer[1].In(year);
    const bool hasBegun = winter >= begins, hasEnded = summer >= ends;
    return begins < ends ? hasBegun && !hasEnded : hasBegun || !hasEnded;                                // in the south it lasts over New Year
}

}  // namespace game
