/*
 * Reads the styles once, at the first call of All, and brings their values into ranges that can be
 * built. Of picks a style by the start of an airport's ident, and Near by the ident of the nearest
 * airport.
 */
#include "world/airfields/style.h"

#include "foundation/string_ext.h"
#include "world/airfields/airfields.h"

namespace game {

const std::vector<AirfieldStyle>& AirfieldStyle::All() {
    static const auto all = [] {
        std::vector<AirfieldStyle> read;
        Resources::Read("Airports/Styles", read);
        // The list is never empty after this, which is why Of and Near may take its front.
        if (read.empty()) read.emplace_back();
        for (auto& style : read) {                     // what is missing in the file, or can't be built
            style.bay = std::clamp(style.bay, 15.0f, 500.0f);
            style.rise = std::clamp(style.rise, 0.0f, 40.0f);
            style.sides = std::clamp(style.sides, 3, 24);
            style.tall = std::clamp(style.tall, 0.5f, 3.0f);
            style.town = std::clamp(style.town, 0.2f, 5.0f);
            if (style.tower.size() < 3) style.tower = {{99, 4.6f}, {12, 3.4f}, {6.5f, 7.4f}, {5, 7.7f}, {0, 8.1f}, {-1.3f, 8.6f}};
            for (auto* colors : {&style.hangars, &style.offices}) if (colors->empty()) colors->push_back({0.82f, 0.85f, 0.90f});
        }
        return read;
    }();
    return all;
}
const AirfieldStyle& AirfieldStyle::Of(std::string_view ident) {
    const AirfieldStyle* best = &All().front();
    // Only a longer match replaces the last: "EGLL" prefers "EG" to "E", the earlier row wins a
    // tie, and without a match the first row stays.
    size_t fits = 0;
    for (auto& style : All())
        for (std::string_view place : Split(style.places, ' '))
            if (place.size() > fits && ident.starts_with(place)) {
                best = &style;
                fits = place.size();
            }
    return *best;
}

const AirfieldStyle& AirfieldStyle::Near(float latitude, float longitude) {
    // Degrees of longitude shrink towards the poles: at 60 degrees, 10 count as 5. The remainder
    // below crosses the date line, so 179 and -179 are 2 apart.
    const float narrow = std::cos(Radians(latitude));
    auto away = [&](const Airfields::Airport& airport) {
        return glm::length(Vec2(std::remainder(float(airport.longitude) - longitude, 360.0f) * narrow, float(airport.latitude) - latitude));
    };
    const auto& airports = Airfields::All();
    return airports.empty() ? All().front() : Of(std::ranges::min_element(airports, {}, away)->ident);
}

}  // namespace game
