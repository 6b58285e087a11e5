#include "world/schedule/weather_reports.h"

namespace game {

const WeatherReports& WeatherReports::Get() {
    static const WeatherReports reports;
    return reports;
}
WeatherReports::WeatherReports() { FromJson(Files::ReadText(Resources::File("rworld/host/airports", "json")).value_or("[]"), m_stations); }

// Smooth chance between 0 and 1, each value as likely, for a place and a time. Systems are 1,500 km wide, move east and last two days.
static float Chance(const WeatherReports::Station& at, double hours, uint32_t kind, double lasts = 48) {
    const double east = at.longitude + 180 - hours * 0.45, place[] = {east / 14, (at.latitude + 90) / 10, hours / lasts};
    double sum = 0, squares = 0;
    for (int corner = 0; corner < 8; ++corner) {
        double weight = 1;
        uint64_t seed = kind;
        for (int axis = 0; axis < 3; ++axis) {
            const double cell = std::floor(place[axis]), part = place[axis] - cell, smooth = part * part * (3 - 2 * part);
            const int upper = corner >> axis & 1;
            weight *= upper ? smooth : 1 - smooth;
            seed = seed * 0x9E3779B97F4A7C15 + uint64_t(int64_t(cell) + upper);
        }
        Random random(seed * 0xD1342543DE82EF95);
        sum += weight * (random.Value() - 0.5);
        squares += weight * weight;
    }
    return float(0.5 * std::erfc(-sum / std::sqrt(squares / 12) / std::sqrt(2)));        // about normal: back to even
}

// Near airports it is theirs; far from all of them only the latitude counts.
float WeatherReports::Warmth(float latitude, float longitude, int day) const {
    const float summer = std::cos(2 * Pi * float(day - 200) / 365);      // 1 in July, -1 in January
    auto usual = [&](float north) {
        const float far = std::abs(north), swing = 0.15f * far + 0.5f * std::max(far - 56, 0.f);
        return 27 - 0.0085f * far * far + (north > 0 ? swing : -swing) * summer;
    };
    constexpr float near = 60, least = 1 / (800.f * 800.f);              // km; the weight of one that is too far away to count
    float sum = 0, weights = least * least;
    for (auto& s : m_stations) {
        const float north = (s.latitude - latitude) * 111;
        const float east = std::remainder(s.longitude - longitude, 360.f) * 111 * std::cos(Radians(latitude));
        const float weight = 1 / (north * north + east * east + near * near);
        if (weight < least) continue;
        const float mean = (s.january + s.july) / 2 + (s.july - s.january) / 2 * summer + s.elevation * Colder;
        sum += weight * weight * (mean - usual(s.latitude));
        weights += weight * weight;
    }
    return usual(latitude) + sum / weights;
}

std::string WeatherReports::At(const DateTime& time) const {
    std::string out;
    const auto date = time.Split(), last = time.AddSeconds(-20 * 60).Split();            // they come at 20 and at 50 minutes past
    const double hours = double(time.ticks / (600 * DateTime::PerSecond)) / 6;
    // in the north
    const float winter = 0.5f + 0.5f * std::cos(2 * Pi * (float(date.month - 1) * 30.4f + float(date.day) - 15) / 365);
    for (auto& s : m_stations) {
        const float hour = std::fmod(float(date.hour) + float(date.minute) / 60 + s.longitude / 15 + 24, 24.f);
        const float wetDays = Lerp(s.wetJuly, s.wetJanuary, winter), mean = Lerp(s.july, s.january, winter);
        const float front = Chance(s, hours, 1), other = Chance(s, hours, 2), quick = Chance(s, hours, 3, 5);
        // above 0 it rains, at 1 it pours
        const float wetness = (front - (1 - 0.45f * wetDays)) / std::max(0.45f * wetDays, 0.01f);
        const bool wet = wetness > 0, warm = mean > 21;

        const float warmth = std::cos(2 * Pi * (hour - 15) / 24) * (3 + 5 * (1 - wetDays)) * (wet ? 0.3f : 1);
        const float temperature = mean + warmth + (other - 0.5f) * (std::abs(s.latitude) > 25 ? 10 : 3) - (wet ? 2 : 0);
        const float spread = wet ? 1 + 2 * quick : 2.5f + (1 - wetDays) * 12 * (1 - front) + std::max(warmth, 0.f) * 0.6f;
        float knots = s.wind * (0.35f + 1.1f * quick + (wet ? 0.5f * wetness : 0)) * (hour > 9 && hour < 20 ? 1.15f : 0.75f);
        const bool storm = wet && warm && hour > 12 && other > 0.6f;
        const bool fog = !wet && hour > 2.5f && hour < 9.5f && front < 0.6f &&
            other < s.fog * (mean < 16 || winter > 0.5f == s.latitude > 0 ? 1 : 0.4f);
        if (fog) knots = std::min(knots, 3.f);
        if (storm) knots += 8 + 10 * quick;
        const int speed = RoundToInt(knots), from = (RoundToInt((s.heading + (quick - 0.5f) * 100) / 10) * 10 + 360) % 360;

        out += s.ident + Format(" {0:00}{1:00}{2}Z ", last.day, last.hour, last.minute < 30 ? "20" : "50");
        if (speed < 1) out += "00000KT";
        else if (speed < 4) out += Format("VRB{0:00}KT", speed);
        else
            out += Format(
                speed > 17 ? "{0:000}{1:00}G{2:00}KT" : "{0:000}{1:00}KT", from ? from : 360, speed, speed + 6 + RoundToInt(8 * other));
        if (fog) out += Format(" {0:0000} FG VV001", 100 + RoundToInt(5 * quick) * 100);
        else if (wet) {
            const char* strength = wetness < 0.4f ? "-" : wetness > 0.85f ? "+" : "";
            const char* kind = storm ? "TSRA" : temperature < 1 ? "SN" : temperature < 4 && wetness < 0.3f ? "DZ" : "RA";
            // Who comes in to land is below the clouds and sees the runway. Thunderclouds stand high above warm land.
            const int base = storm ? 44 : 20;          // hundreds of feet
            out += Format(" {0:0000} {1}{2} {3}{4:000}{5}", std::max(1500, 9000 - RoundToInt(wetness * 8) * 1000), strength, kind,
                wetness > 0.5f ? "OVC" : "BKN", RoundToInt(float(base) + spread * 5 + (1 - wetness) * 22), storm ? "CB" : "");
        } else if (const float cover = front / std::max(1 - 0.45f * wetDays, 0.5f); cover < 0.3f) out += " CAVOK";
        else
            out += Format(" 9999 {0}{1:000}",
                cover < 0.55f      ? "FEW"
                    : cover < 0.8f ? "SCT"
                                   : "BKN",
                std::clamp(RoundToInt(spread * 4.5f), 8, 60));
        auto degrees = [](float t) { const int whole = RoundToInt(t); return Format(whole < 0 ? "M{0:00}" : "{0:00}", std::abs(whole)); };
        out += " " + degrees(temperature) + "/" + degrees(temperature - (fog ? 0 : spread)) +
            Format(" Q{0:0000}\n", RoundToInt(1028 - 26 * front - 6 * other));
    }
    return out;
}

}  // namespace game
