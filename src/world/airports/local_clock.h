#pragma once
#include "engine/engine.h"

namespace game {

// What the clocks of a place show in the course of a year.
struct LocalClock {
    struct Change {                                    // "the last Sunday of March at two", by the clock that ends there
        int Month = 0, Week = 0, Weekday = 0;          // the fifth week is the last; weekdays count from Sunday, which is 0
        float Hour = 0;
        FIELDS(Month, Week, Weekday, Hour)
        DateTime In(int year) const;
    };
    std::optional<float> Hours;                        // from UTC, without summer time. Absent: its longitude tells it
    std::vector<Change> Summer;                        // when its clocks go an hour ahead, and back; none where they never do
    FIELDS(Hours, Summer)

    bool IsSummer(const DateTime& utc, float hours) const;               // hours from UTC, without summer time
};

}  // namespace game
