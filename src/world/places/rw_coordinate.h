#pragma once
#include "engine/engine.h"
#include "foundation/maths/units.h"

namespace game {

// A place on Earth, in degrees. Distances are metres along great circles of a sphere, all in single precision.
class RW_Coordinate {
public:
    static constexpr float EarthRadius = 6371000;

    float Latitude = 0, Longitude = 0;                 // north and east are positive
    FIELDS(Latitude, Longitude)

    RW_Coordinate() = default;
    RW_Coordinate(float Longitude, float Latitude) : Latitude(Latitude), Longitude(Longitude) {}
    explicit RW_Coordinate(Vec2 coordinate) : RW_Coordinate(coordinate.x, coordinate.y) {}
    RW_Coordinate(float Longitude, float Latitude, float dx, float dy) : RW_Coordinate(Longitude, Latitude) { TranslateMeters(dx, dy); }
    static RW_Coordinate OfQuadro(int quadroX, int quadroY);              // its south-west corner

    bool IsOnEarth() const { return std::abs(Latitude) <= 90 && std::abs(Longitude) <= 180; }        // files may say anything
    Vec2 Coordinate() const { return {Longitude, Latitude}; }
    void SetCoordinate(Vec2 coordinate) { Longitude = coordinate.x, Latitude = coordinate.y; }

    static float Distance(float lat1, float lon1, float lat2, float lon2);
    float Distance(const RW_Coordinate& to) const { return Distance(Latitude, Longitude, to.Latitude, to.Longitude); }
    friend float operator-(const RW_Coordinate& a, const RW_Coordinate& b) { return a.Distance(b); }          // the same
    float ActualDistance() const;                      // from where the world is shown now; 1,000 km without a world
    static float TargetHeading(const RW_Coordinate& from, const RW_Coordinate& to);      // clockwise from north, above -180, up to 180
    static Rect GetArea(const RW_Coordinate& start, const RW_Coordinate& end);           // x is the longitude
    static RW_Coordinate CalculateOrthodromicMidPoint(const RW_Coordinate& a, const RW_Coordinate& b);       // of the great circle

    // Moved by metres. The longitude is not brought back across 180, so that a tile there has two edges side by side.
    RW_Coordinate AddMeters(float dx, float dy) const { return TranslateLongitude(dx).TranslateLatitude(dy); }   // east, then north
    void TranslateMeters(float dx, float dy) { *this = AddMeters(dx, dy); }
    RW_Coordinate TranslateLongitude(float value) const;
    RW_Coordinate TranslateLatitude(float value) const;
    RW_Coordinate TranslateBearing(float brng, float d) const;            // bearing in radians

    // The square of the world's map that it lies in: 64 columns from -180, and rows of the same size, the 21st north of the equator.
    int QuadroX() const;
    int QuadroY() const;

    std::string ToString() const;                      // "45.5000,9.2500"
    std::string ToDecimalGradeString() const;          // "45.5000, 9.2500"
    std::string GetFormattedText() const;              // "45.5N 9.2E"
};

}  // namespace game
