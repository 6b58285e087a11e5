#include "engine/scene/world.h"
#include "engine/text/format.h"

#include <chrono>

namespace engine {
namespace {


// Seconds that the device's clock is ahead of UTC at a moment, summer time included.
int64_t ZoneOffset(int64_t unixSeconds) {
    std::time_t t = std::time_t(unixSeconds);
    std::tm local{};
    tzset();                                           // a traveller's computer has another zone meanwhile
    return localtime_r(&t, &local) ? local.tm_gmtoff : 0;
}

int64_t UnixSeconds(int64_t ticks) { return (ticks - DateTime::Epoch) / DateTime::PerSecond; }

}  // namespace

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second, Kind kind) {
    using namespace std::chrono;
    // A month or day beyond its range runs over into the next one.
    auto first = std::chrono::year(year) / January / 1 + months(month - 1);
    int64_t days = sys_days(first).time_since_epoch().count() + day - 1;
    return {Epoch + days * PerDay + ((int64_t(hour) * 60 + minute) * 60 + second) * PerSecond, kind};
}

DateTime::Parts DateTime::Split() const {
    using namespace std::chrono;
    int64_t day = ticks / PerDay, rest = ticks % PerDay;
    if (rest < 0) --day, rest += PerDay;
    sys_days date{days(day - Epoch / PerDay)};
    year_month_day d(date);
    int seconds = int(rest / PerSecond);
    return {int(d.year()), int(unsigned(d.month())), int(unsigned(d.day())), seconds / 3600, seconds / 60 % 60, seconds % 60,
            int(rest % PerSecond / 10'000), int(weekday(date).c_encoding())};
}

DateTime DateTime::UtcNow() {
    if (Time::utc.ticks) return Time::utc;
    auto now = std::chrono::system_clock::now().time_since_epoch();      // before the first world
    return {Epoch + std::chrono::duration_cast<std::chrono::microseconds>(now).count() * 10, Utc};
}

DateTime DateTime::ToLocal() const {
    return kind == Local ? *this : DateTime(ticks + ZoneOffset(UnixSeconds(ticks)) * PerSecond, Local);
}

DateTime DateTime::ToUtc() const {
    if (kind != Local) return {ticks, Utc};
    int64_t seconds = UnixSeconds(ticks), guess = seconds - ZoneOffset(seconds);
    return {ticks - ZoneOffset(guess) * PerSecond, Utc};
}

}  // namespace engine
