/*
 * Does the geometry of places on a round Earth: distances, headings, midpoints and shifts by
 * metres, and the change between coordinates and numbered quadros of a Mercator grid. Angles are
 * kept in degrees and turned into radians inside the functions. Places are built with longitude
 * first, but the texts give latitude first.
 */
#include "world/places/rw_coordinate.h"

#include "app/master.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

// degrees; units of 1/256 row for each unit of Mercator
constexpr float QuadroWidth = 5.625f, QuadroScale = 2607.5945f, QuadroSouth = 5376;

float RW_Coordinate::Distance(float lat1, float lon1, float lat2, float lon2) {
    float south = lat1 * ToRadians, north = lat2 * ToRadians;
    float up = std::sin((north - south) / 2), across = std::sin((lon2 - lon1) * ToRadians / 2);
    float h = up * up + std::cos(south) * std::cos(north) * across * across;
    // Rounding can lift h slightly above 1 for places on opposite sides of the Earth, and the root
    // of a negative number would spoil the result.
    return EarthRadius * 2 * std::atan2(std::sqrt(h), std::sqrt(std::max(0.f, 1 - h)));
}

float RW_Coordinate::ActualDistance() const {
    auto& world = RW_WorldManager::instance;
    // Without a known current place everything counts as 1000 km away.
    return world && world->CurrentCoord ? Distance(*world->CurrentCoord) : 1e6f;
}

float RW_Coordinate::TargetHeading(const RW_Coordinate& from, const RW_Coordinate& to) {
    float a = from.Latitude * ToRadians, b = to.Latitude * ToRadians, turn = (to.Longitude - from.Longitude) * ToRadians;
    // The heading at the start of the great circle, from -180 to 180 with 0 for north: from 0, 0
    // to 10 degrees east on the equator it is 90.
    return std::atan2(std::sin(turn) * std::cos(b), std::cos(a) * std::sin(b) - std::sin(a) * std::cos(b) * std::cos(turn)) * ToDegrees;
}

Rect RW_Coordinate::GetArea(const RW_Coordinate& start, const RW_Coordinate& end) {
    return {glm::min(start.Coordinate(), end.Coordinate()), glm::max(start.Coordinate(), end.Coordinate())};
}

// Adds both places as unit vectors, with a's meridian as the x axis, and takes the direction of
// the sum. On the equator, 0 and 90 east give atan2(1, 1), which is 45.
RW_Coordinate RW_Coordinate::CalculateOrthodromicMidPoint(const RW_Coordinate& a, const RW_Coordinate& b) {
    float south = a.Latitude * ToRadians, north = b.Latitude * ToRadians, turn = (b.Longitude - a.Longitude) * ToRadians;
    float x = std::cos(north) * std::cos(turn), y = std::cos(north) * std::sin(turn);
    float latitude = std::atan2(std::sin(south) + std::sin(north), std::sqrt(Square(std::cos(south) + x) + y * y));
    float longitude = a.Longitude + std::atan2(y, std::cos(south) + x) * ToDegrees;
    // Brings the longitude back into range: between 175 and -165 the sum is 185, which becomes
    // -175.
    return {longitude < -180 ? longitude + 360 : longitude > 180 ? longitude - 360 : longitude, latitude * ToDegrees};
}

RW_Coordinate RW_Coordinate::TranslateLongitude(float value) const {
    float latitude = Latitude * ToRadians, d = std::abs(value) / EarthRadius, east = value < 0 ? -1 : 1;
    // The same metres turn farther near the poles: at 60 degrees latitude about twice as far as on
    // the equator. The result isn't wrapped at 180.
    float turn = std::atan2(east * std::sin(d) * std::cos(latitude), std::cos(d) - Square(std::sin(latitude)));
    return {Longitude + turn * ToDegrees, Latitude};
}
RW_Coordinate RW_Coordinate::TranslateLatitude(float value) const {
    float latitude = Latitude * ToRadians, d = std::abs(value) / EarthRadius, north = value < 0 ? -1 : 1;
    // The clamp keeps rounding near the poles from pushing asin outside its domain.
    return {Longitude,
        std::asin(std::clamp(std::sin(latitude) * std::cos(d) + north * std::sin(d) * std::cos(latitude), -1.f, 1.f)) * ToDegrees};
}
// The bearing is in radians, clockwise from north, so a result of TargetHeading must be converted
// first. The distance is in metres.
RW_Coordinate RW_Coordinate::TranslateBearing(float brng, float d) const {
    float a = Latitude * ToRadians, way = d / EarthRadius;
    float b = std::asin(std::clamp(std::sin(a) * std::cos(way) + std::cos(brng) * std::sin(way) * std::cos(a), -1.f, 1.f));
    float turn = std::atan2(std::sin(brng) * std::sin(way) * std::cos(a), std::cos(way) - std::sin(a) * std::sin(b));
    return {Longitude + turn * ToDegrees, b * ToDegrees};
}

// Columns count from longitude -180, 64 of them around the Earth; longitude 0 gives 32.
int RW_Coordinate::QuadroX() const { return ToInt((Longitude + 180) / QuadroWidth); }
int RW_Coordinate::QuadroY() const {
    float latitude = Latitude * ToRadians;
    // The logarithm is the Mercator height, 0 on the equator, where the row is 5376 / 256 = 21.
    return ToInt((std::log((1 + std::sin(latitude)) / std::cos(latitude)) * QuadroScale + QuadroSouth) / 256);
}
RW_Coordinate RW_Coordinate::OfQuadro(int quadroX, int quadroY) {
    // Undoes QuadroX and QuadroY, as asin(tanh(m)) is the inverse of that logarithm: quadro 32, 21
    // gives 0, 0.
    double mercator = (quadroY * 256 - QuadroSouth) / 2607.594515054685;
    return {float(quadroX) * QuadroWidth - 180, std::asin(float(std::tanh(mercator))) * 180 / 3.1415927f};
}

std::string RW_Coordinate::ToString() const { return Format("{0:0.0000},{1:0.0000}", Latitude, Longitude); }
std::string RW_Coordinate::ToDecimalGradeString() const { return Format("{0:0.0000}, {1:0.0000}", Latitude, Longitude); }
std::string RW_Coordinate::GetFormattedText() const {
    // The letter carries the sign, so the number is printed without it: longitude -9.5 reads 9.5W.
    // Exactly 0 comes out as S and W.
    return Format(Master::SysCulture, Latitude > 0 ? "{0:0.0}N" : "{0:0.0}S", std::abs(Latitude)) + " " +
           Format(Master::SysCulture, Longitude > 0 ? "{0:0.0}E" : "{0:0.0}W", std::abs(Longitude));
}

}  // namespace game
