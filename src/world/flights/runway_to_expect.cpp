#include "world/flights/runway_to_expect.h"

#include "world/airfields/airfields.h"
#include "world/flights/rw_flight.h"
#include "world/navigation/rw_ils.h"
#include "world/terrain/earth.h"
#include "world/weather/rw_weather.h"

namespace game {

namespace {
struct Way {
    const Airfields::End *from, *to;
    float length;                                      // metres between both thresholds
    static RW_Coordinate PlaceOf(const Airfields::End& end) { return {float(end.longitude), float(end.latitude)}; }
    float Heading() const { return RW_Coordinate::TargetHeading(PlaceOf(*from), PlaceOf(*to)); }
};
}  // namespace

static std::vector<Way> WaysDown(const Airfields::Airport& field, float enough) {
    std::vector<Way> ways;
    for (auto& [ends, length, width, concrete] : field.runways)
        for (int i : {0, 1}) ways.push_back({&ends[i], &ends[1 - i], std::min(length - ends[0].displaced - ends[1].displaced, enough)});
    const float longest = ways.empty() ? 0 : std::ranges::max(ways, {}, &Way::length).length;
    std::erase_if(ways, [&](const Way& way) { return way.length < longest; });
    return ways;
}

// A valley leads through them to each runway. Its far end may be steep, and only who is there sees it.
static bool HillsStandBefore(const Way& way, const Airfields::Airport& field) {
    constexpr float nearest = 7000, step = 500;        // metres
    const Land::Level& valley = (*Airfields::Levels())[size_t(&field - Airfields::All().data())];
    const float back = Radians(way.Heading() + 180), metres = 2446 * std::cos(Radians(float(field.latitude)));         // of a pixel
    for (float out = nearest; out <= RW_ILS::Far; out += step) {
        const RW_Coordinate place = Way::PlaceOf(*way.from).TranslateBearing(back, out);
        const Vec2 pixel(WorldMap::CalculatePixelFromLongitude(place.Longitude), WorldMap::CalculatePixelFromLatitude(place.Latitude));
        const float high = Earth::Get().HeightAt(place.Latitude, place.Longitude);
        if (valley.Under(pixel, metres, high) < high) return true;
    }
    return false;
}

std::string RunwayToExpect(const RW_Flight& flight) {
    const auto& airport = flight.arrivalAirport();
    const auto* field = airport ? Airfields::Find(airport->Ident) : nullptr;
    if (!field) return {};

    auto ways = WaysDown(*field, RW_Airport::LongEnough(flight.Aircraft().get()));
    if (std::ranges::any_of(ways, [&](const Way& way) { return HillsStandBefore(way, *field); })) return {};

    const auto weather = airport->CurrentWeather();
    auto fromBehind = [&](const Way& way) { return weather->BlowsFromBehind(way.Heading()); };
    if (!std::ranges::all_of(ways, fromBehind)) std::erase_if(ways, fromBehind);
    return ways.empty() ? "" : ways[flight.GetHashCode() % ways.size()].from->ident;
}

}  // namespace game
