// The path of a flight: out of one airport, along the great circle, into the other; and when it passes each point.
#include "foundation/maths/randomizer.h"
#include "world/rw_main.h"

namespace game {

float RW_Flight::bearing(const RW_Coordinate& p1, const RW_Coordinate& p2) { return -TargetHeading(p2, p1); }
Vec2 RW_Flight::pointFromDistanceAndBearing(const RW_Coordinate& origin, float bearing, float distance) {
    return origin.TranslateBearing(Radians(-bearing), distance).Coordinate();
}
static RW_FlightPoint Towards(const RW_FlightPoint& from, const RW_FlightPoint& to, float distance) {
    return RW_FlightPoint(RW_Coordinate(RW_Flight::pointFromDistanceAndBearing(from, RW_Flight::bearing(to, from), distance)));
}
// Seconds for a way whose speed changes evenly; none where nothing moves.
static float Duration(float distance, float speed, float otherSpeed) {
    float mean = (speed + otherSpeed) / 2;
    return mean > 0 ? distance / mean : 0;
}

// What a flight with an unknown type flies like.
static const RW_Aircraft& TypeOf(const RW_Flight& flight) {
    static const RW_Aircraft usual = [] { RW_Aircraft type; type.maxSpeed = 250; return type; }();
    return flight.Aircraft() ? *flight.Aircraft() : usual;
}

// ---- Where it leads ------------------------------------------------------------------------------------------------------------------
void RW_Flight::addTargetToFlightPath(const RW_FlightPoint& target) {
    const float longest = std::max(MinimumOrthodromicKmDistance, 200.f) * 1000;          // a path of some hundred points at most
    while (!FlightPath.empty() && FlightPath.back() - target >= longest)
        addTargetToFlightPath(RW_FlightPoint(CalculateOrthodromicMidPoint(FlightPath.back(), target)));
    FlightPath.push_back(target);
}

// Points of a procedure that say nothing about speed or height are passed as the one before them.
struct Running {
    float speed, altitude;
    std::shared_ptr<RW_Airport> airport;

    RW_FlightPoint Next(const RW_ProcedurePoint& from) {
        if (from.Speed > 0) speed = from.Speed;
        if (from.Altitude > 0) altitude = from.Altitude;
        RW_FlightPoint point(from.Waypoint);
        point.Speed = speed;
        point.Altitude = altitude;
        point.IsProcedure = true;
        point.Airport = airport;
        return point;
    }
};

void RW_Flight::addTakeoffProcedure() {
    flightPathCruiseIndexStart = 0;
    auto& airport = departureAirport();
    if (!airport->IsManaged) return;
    const RW_AirportDetail& detail = *airport->AirportDetail;
    auto& runways = detail.ActiveTakeoffRunwayList;
    auto chosen = airport->GetTakeoffRoute(FlightPath[1], runways.empty() ? "" : AssignedTakeoffRunway());
    Sid = chosen.Sid;
    SidTransition = chosen.SidTransition;
    if (Sid) {
        Running running{120 * Knot, detail.Elevation + 3000 * Foot, airport};
        std::vector<RW_FlightPoint> out;
        for (auto& point : Sid->ProcedurePoints) out.push_back(running.Next(point));
        if (SidTransition) for (auto& point : SidTransition->ProcedurePoints) out.push_back(running.Next(point));
        flightPathCruiseIndexStart = int(out.size()) - 1;
        FlightPath.erase(FlightPath.begin());
        FlightPath.insert(FlightPath.begin(), out.begin(), out.end());
        return;
    }
    // Straight to the edge of the airport's air.
    if (detail.LandingRunwayList.empty() || detail.LandingRunwayList[0].BorderWPList.empty()) return;
    auto& border = detail.LandingRunwayList[0].BorderWPList;
    auto nearest = std::ranges::min_element(border, {}, [&](auto& point) { return point - FlightPath[1]; });
    FlightPath[0] = Running{150, 2000, airport}.Next(RW_ProcedurePoint(*nearest));
}

void RW_Flight::addLandingProcedure() {
    flightPathCruiseIndexEnd = int(FlightPath.size()) - 1;
    auto& airport = arrivalAirport();
    if (!airport->IsManaged) return;
    const RW_AirportDetail& detail = *airport->AirportDetail;
    auto& runways = detail.ActiveLandingRunwayList;
    auto chosen = airport->GetLandingRoute(FlightPath[FlightPath.size() - 2], runways.empty() ? "" : AssignedLandingRunway());
    Star = chosen.Star;
    Approach = chosen.Approach;
    ApproachTransition = chosen.ApproachTransition;
    if (!Star) return;
    Running running{250 * Knot, detail.Elevation + 2500 * Foot, airport};
    FlightPath.pop_back();
    for (auto& point : Star->ProcedurePoints) FlightPath.push_back(running.Next(point));
    if (ApproachTransition && !ApproachTransition->ProcedurePoints.empty()) {
        auto& transition = ApproachTransition->ProcedurePoints;
        if (transition[0].Waypoint.Ident == FlightPath.back().Ident) {
            RW_FlightPoint joint = running.Next(transition[0]);
            FlightPath.back().Speed = joint.Speed;
            FlightPath.back().Altitude = joint.Altitude;
        }
        for (size_t i = 1; i < transition.size(); ++i) FlightPath.push_back(running.Next(transition[i]));
    }
    for (auto& point : Approach->ProcedurePoints) FlightPath.push_back(running.Next(point));
    FlightPath.back().Type = "Y";
}

void RW_Flight::BuildPath() {
    FlightPath.clear();
    static_cast<RW_Route&>(*this) = {};
    if (!departureAirport() || !arrivalAirport()) return;
    addTargetToFlightPath(RW_FlightPoint(*departureAirport()));
    addTargetToFlightPath(RW_FlightPoint(*arrivalAirport()));
    addTakeoffProcedure();
    addLandingProcedure();
    // Points of the great circle that lie close to a procedure would only be a detour.
    auto& start = flightPathCruiseIndexStart;
    auto& end = flightPathCruiseIndexEnd;
    const float close = MinimumOrthodromicKmDistance * 1000;
    if (end - start > 1 && FlightPath[start + 1] - FlightPath[start] < close) FlightPath.erase(FlightPath.begin() + start + 1), --end;
    if (end - start > 1 && FlightPath[end - 1] - FlightPath[end] < close) FlightPath.erase(FlightPath.begin() + end - 1), --end;
}
void RW_Flight::CalculateFlightPath(bool AddRandomOffset) {
    BuildPath();
    RecalculatePath(AddRandomOffset);
}

void RW_Flight::RecalculareDistanceProgression() {
    for (size_t i = 0; i < FlightPath.size(); ++i)
        FlightPath[i].FlightDistance = i ? FlightPath[i - 1].FlightDistance + (FlightPath[i] - FlightPath[i - 1]) : 0;
}

// ---- How high, how fast, when ----------------------------------------------------------------------------------------------------------
// No airliner climbs or comes down more steeply than this.
static constexpr float kClimbs = 0.06f, kSinks = 0.055f;                 // of the way

// Ways out of hubs end low, for whoever flies only a short way. All others go on climbing there.
static void ClimbOn(std::vector<RW_FlightPoint>& path, int last, float ground, float highest) {
    for (int i = 1; i <= last; ++i) {
        const float reached = std::min(ground + kClimbs * path[size_t(i)].FlightDistance, highest);
        path[size_t(i)].Altitude = std::max(path[size_t(i)].Altitude, reached);
    }
}

// Where little time is left for the way between two airports, others than the player hurry as soon as they are away from them.
static void Hurry(std::vector<RW_FlightPoint>& path, float speed) {
    constexpr float away = 45000;                      // metres: nearer than that he sees them
    for (RW_FlightPoint& point : path)
        if (point.IsProcedure && point.Airport && point - *point.Airport > away) point.Speed = std::max(point.Speed, speed);
}

void RW_Flight::RecalculatePath(bool AddRandomOffset) {
    if (AddRandomOffset && FlightPath.size() > 3)
        for (size_t i = 1; i < FlightPath.size() - 2; ++i) {
            const int most = FlightPath[i].IsProcedure ? 3000 : 500;     // metres
            const int east = Randomizer::Range(-most, most), north = Randomizer::Range(-most, most);
            FlightPath[i].TranslateMeters(float(east), float(north));
        }
    cruiseDistance = totalDistance = 0;
    if (FlightPath.size() < 2) return;
    const RW_Aircraft& type = TypeOf(*this);
    const int start = flightPathCruiseIndexStart, end = flightPathCruiseIndexEnd;
    FlightPath.front().Altitude = departureAirport()->Elevation + 500;
    FlightPath.front().Speed = type.takeoffSpeed;
    FlightPath.back().Altitude = arrivalAirport()->Elevation;
    FlightPath.back().Speed = type.landingSpeed;

    FlightPath[0].FlightDistance = 0;
    for (int i = 1; i < int(FlightPath.size()); ++i) {
        const float leg = FlightPath[i] - FlightPath[i - 1];
        if (start < i && i <= end) cruiseDistance += leg;
        FlightPath[i].FlightDistance = totalDistance += leg;
    }
    auto onProcedures = [&] {                          // seconds
        float seconds = 0;
        for (int i = 1; i < int(FlightPath.size()); ++i) {
            const RW_FlightPoint &before = FlightPath[i - 1], &point = FlightPath[i];
            if (i <= start || i > end) seconds += Duration(point.FlightDistance - before.FlightDistance, before.Speed, point.Speed);
        }
        return seconds;
    };
    if (AddRandomOffset && flightTime - onProcedures() < cruiseDistance / type.CruiseSpeed()) Hurry(FlightPath, type.CruiseSpeed());
    const float procedures = onProcedures();
    cruiseAltitude = cruiseDistance > 500000 ? type.CruiseAltitude : type.shortCruiseAltitude;
    ClimbOn(FlightPath, start, departureAirport()->Elevation, std::min(cruiseAltitude, FlightPath[end].Altitude + kSinks * cruiseDistance));
    cruiseTime = std::max(flightTime - procedures, 0.f);                 // the ways in and out may take longer than all that was planned

    float up = type.takeoffRampTime * (departureAirport()->IsManaged ? 1.f : 2.f), down = type.landingRampTime;
    if (cruiseTime < up + down + 3600) {
        up = std::min(0.2f * cruiseTime, 100.f);
        down = std::min(0.6f * cruiseTime, 300.f);
    }
    KeepFlyable(up, down);
    // It covers the rest of the way in the rest of the time, with an even change of speed at both ends.
    const float from = FlightPath[start].Speed, to = FlightPath[end].Speed, level = 2 * cruiseTime - up - down;
    cruiseSpeed = level > 0 ? (2 * cruiseDistance - up * from - down * to) / level : type.CruiseSpeed();
    if (!(cruiseSpeed > 0)) cruiseSpeed = type.CruiseSpeed();            // a schedule that nobody could fly

    auto edge = [&](int at, int towards, float distance, float flown) {
        RW_FlightPoint point = Towards(FlightPath[at], FlightPath[towards], distance);
        point.Speed = cruiseSpeed;
        point.Altitude = cruiseAltitude;
        point.FlightDistance = flown;
        return point;
    };
    const float climb = up * (cruiseSpeed + from) / 2, descent = down * (cruiseSpeed + to) / 2;
    FlightPath.insert(FlightPath.begin() + start + 1, edge(start, start + 1, climb, FlightPath[start].FlightDistance + climb));
    ++flightPathCruiseIndexEnd;
    FlightPath.insert(FlightPath.begin() + end + 1, edge(end + 1, end, descent, FlightPath[end + 1].FlightDistance - descent));
    ++flightPathCruiseIndexEnd;

    int named = 0;
    for (size_t i = 0; i < FlightPath.size(); ++i) {
        RW_FlightPoint& point = FlightPath[i];
        if (i && point.Speed == 0) {
            point.Speed = cruiseSpeed;
            point.Altitude = cruiseAltitude;
        }
        point.FlightTime = i ? FlightPath[i - 1].FlightTime + Duration(point.FlightDistance - FlightPath[i - 1].FlightDistance,
                                                                       FlightPath[i - 1].Speed, point.Speed) : 0;
        if (!point.uid.empty()) continue;
        point.uid = "GPSROUTE_" + std::to_string(++named);
        point.Ident = Format("R{0:000}", named);
    }
}

// Where the way is too short to climb and come down as airliners do, it stays lower.
void RW_Flight::KeepFlyable(float& up, float& down) {
    constexpr float most = 0.8f;                       // of the time between both
    const RW_FlightPoint &from = FlightPath[flightPathCruiseIndexStart], &to = FlightPath[flightPathCruiseIndexEnd];
    const float cruise = TypeOf(*this).CruiseSpeed();
    const float rises = kClimbs * (cruise + from.Speed) / 2, falls = kSinks * (cruise + to.Speed) / 2;         // m/s
    up = std::max(up, (cruiseAltitude - from.Altitude) / rises);
    down = std::max(down, (cruiseAltitude - to.Altitude) / falls);
    if (up + down <= most * cruiseTime) return;

    const float part = most * cruiseTime / (up + down);
    up *= part;
    down *= part;
    const float reached = std::min(from.Altitude + up * rises, to.Altitude + down * falls);
    cruiseAltitude = std::min(cruiseAltitude, std::max({from.Altitude, to.Altitude, reached}));
}

float RW_Flight::CalculateEstimatedFlightDuration() {
    BuildPath();
    if (FlightPath.size() < 2) return 0;
    if (!FlightPath.front().IsProcedure) FlightPath.insert(FlightPath.begin() + 1, Towards(FlightPath[0], FlightPath[1], 15000));
    if (!FlightPath.back().IsProcedure) {
        size_t last = FlightPath.size() - 1;
        FlightPath.insert(FlightPath.end() - 2, Towards(FlightPath[last - 1], FlightPath[last], 15000));
    }
    RecalculareDistanceProgression();
    const RW_Aircraft& type = TypeOf(*this);
    FlightPath.front().Speed = type.takeoffSpeed;
    FlightPath.back().Speed = type.landingSpeed;
    float seconds = 360;                               // that it takes longer to climb, and to slow down, than to cruise
    for (size_t i = 1; i < FlightPath.size(); ++i) {
        RW_FlightPoint &before = FlightPath[i - 1], &point = FlightPath[i];
        const float leg = point.FlightDistance - before.FlightDistance;
        const bool follows = before.IsProcedure && point.IsProcedure && before.Airport == point.Airport;
        if (point.Speed == 0) point.Speed = point.IsProcedure ? before.Speed : type.CruiseSpeed();
        seconds += follows ? Duration(leg, before.Speed, point.Speed) : leg / type.CruiseSpeed();        // between both airports it is fast
    }
    return seconds;
}

}  // namespace game
