#include "backend/titledata/challenge_data.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "backend/world_lookup.h"
#include "foundation/date_time_extensions.h"

#include <charconv>

namespace game {

RW_ChallengeType ChallengeData::ChallengeTypeEnum() const {
    const std::string name = Upper(ChallengeType);
    if (auto type = Parse<RW_ChallengeType>(name)) return *type;
    LogError("Unable to parse challenge type: " + ChallengeType + " " + name);
    return RW_ChallengeType::INVALID;
}
DateTime ChallengeData::GetChallengeTime() const {
    auto* hub = WorldLookup::Find(Hub);
    return TimeZoneToUtc(DateTime::Of(2017, 6, 1).AddSeconds(3600.0 * Time), hub ? hub->Longitude : 0);
}
ChallengeData::WeatherAtHub ChallengeData::GetChallengeWeather() const {
    auto* hub = WorldLookup::Find(Hub);
    const float ground = hub ? hub->Elevation : 0;
    if (Weather == "Rain") return {"Rain", "Overcast", ground + 700, 4, 15};
    if (Weather == "Storm") return {"Storm", "Overcast", ground + 500, 10, 40};
    if (Weather == "Fog") return {"Fog", "Broken", ground + 700, 0, 0};
    return {"Clear", "Few", ground + 700, 0, 0};
}

// ---- Results as the player reads them --------------------------------------------------------------------------------------------------
static std::string Result(const char* key, const char* pattern) {
    std::string text = Localization::Get(key);
    if (auto at = text.find("{result}"); at != text.npos) text.replace(at, 8, pattern);
    return text;
}
std::string ChallengeConfigData::ConvertLeaderboardScore(int score) const {
    const float value = Factor ? float(score) / float(Factor) : 0;
    if (ChallengeType == "stop_here" || ChallengeType == "fast_land") return ConvertSecondToTime(value);
    if (ChallengeType == "soft_land") return Format(Master::AppCulture, Result("challenge_result_in_meters_per_second", "{0:N3}"), value);
    if (ChallengeType == "short_landing") return Format(Master::AppCulture, Result("challenge_result_in_meters", "{0:N3}"), value);
    if (ChallengeType == "hit_point") return Format(Master::AppCulture, Result("challenge_result_in_meters", "{0:N4}"), value);
    return {};
}
std::string ChallengeConfigData::ConvertSecondToTime(float seconds) {
    if (seconds < 0) return Localization::Get("challenge_invalid_result_in_time_unit");
    const int whole = ToInt(seconds);
    return Format(Master::AppCulture, Result("challenge_result_in_time_unit", "{0:00}:{1:00}.{2:000}"), whole / 60, whole % 60,
                  ToInt((seconds - float(whole)) * 1000));
}

// ---- Limits -----------------------------------------------------------------------------------------------------------------------------
static float Number(std::string_view text) {          // with a point in every language
    float number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}
void ChallengeLimitData::Init() {
    if (auto type = Parse<RW_ChallengeType>(Challenge)) ChallengeEnum = *type;
    else LogError("ChallengeLimit: there is no challenge \"" + Challenge + '"');
    for (const Field& field : detail::RecordOf<ChallengeLimitData>().fields) {
        const auto& limits = *reinterpret_cast<const std::string*>(reinterpret_cast<const char*>(this) + field.offset);
        const size_t colon = limits.find(':');
        if (colon == limits.npos || limits.find(':', colon + 1) != limits.npos) continue;
        m_airplaneChallengeMapping[std::string(field.name)] = {Number(std::string_view(limits).substr(0, colon)),
                                                               Number(std::string_view(limits).substr(colon + 1))};
    }
}
std::pair<float, float> ChallengeLimitData::GetAirplaneChallengeLimit(const std::string& airplaneID) const {
    auto limit = m_airplaneChallengeMapping.find(airplaneID);
    return limit == m_airplaneChallengeMapping.end() ? std::pair<float, float>() : limit->second;
}

}  // namespace game
