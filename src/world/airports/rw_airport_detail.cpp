/*
 * Brings procedure points into the units that flights use and, once an airport's detail is loaded,
 * drops those without a usable place, altitude or speed.
 */
#include "world/airports/rw_airport_detail.h"

#include "world/places/row.h"

namespace game {

DATA_ASSET(RW_AirportDetail)

RW_ProcedurePoint::RW_ProcedurePoint(const std::string& ident, float latitude, float longitude, float feet, float knots)
    : RW_ProcedurePoint(ident, latitude, longitude) {
    // Replaces the -1 left by the other constructor, which stands for "as before".
    Altitude = feet * Foot;
    Speed = knots * Knot;
}

float RW_ProcedurePoint::compute_degrees(const std::string& text) {
    Row row(text);
    float degrees = row.Number<float>(), minutes = row.Number<float>();
    // The minutes take the sign of the degrees; simply added, "-45;30" would come out as -44.5.
    return degrees + std::copysign(minutes / 60, degrees);
}

void RW_AirportDetail::OnLoaded() {
    auto clean = [&](ProcedurePoints& points) {
        // A list may end up empty here, so whoever asks for its first or last point has to check
        // that first.
        std::erase_if(points, [&](auto& point) {
            const bool good = point.Waypoint.IsOnEarth() && std::isfinite(point.Altitude) && std::isfinite(point.Speed);
            if (!good) LogWarning(Ident + ": no place called " + point.Waypoint.Ident);
            return !good;
        });
    };
    for (auto& way : ApproachList) {
        clean(way.ProcedurePoints);
        for (auto& transition : way.Transitions) clean(transition.ProcedurePoints);
    }
    for (auto& way : SidList) { clean(way.ProcedurePoints); for (auto& transition : way.Transitions) clean(transition.ProcedurePoints); }
    for (auto& way : StarList) clean(way.ProcedurePoints);
}

}  // namespace game
