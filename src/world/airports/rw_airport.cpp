/*
 * Finds an airport's routes, its runway ends in the loaded scene, its weather and its local time.
 * The routes need LoadDetail first and come back empty without it. Asked by coordinates, a route
 * takes the nearest border point that is not excluded and hands its ident to the overload that
 * picks the procedures. Both runway ends are worked out together, on demand and again whenever the
 * one asked for is empty, with a choice that depends on the current activity, its airplane and the
 * weather.
 */
#include "world/airports/rw_airport.h"

#include "foundation/string_ext.h"
#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather.h"

namespace game {

// ---- Ways in and out -------------------------------------------------------------------------------------------------------------------
void RW_Airport::LoadDetail() {
    AirportDetail = Resources::Load<RW_AirportDetail>("rworld/airac/" + Ident);
    // Without a detail the airport keeps the elevation it had and is not marked as managed.
    if (!AirportDetail) return;
    Elevation = AirportDetail->Elevation;
    LandingExclusions = Split(AirportDetail->LandingExclusions);
    TakeoffExclusions = Split(AirportDetail->TakeoffExclusions);
    IsManaged = true;
}

// The nearest of the points where an airport's air ends.
static const RW_Waypoint* Nearest(
    const std::vector<RW_Waypoint>& border, const std::vector<std::string>& exclusions, const RW_Coordinate& to) {
    const RW_Waypoint* nearest = nullptr;
    // The start value lies beyond every distance on earth, of which the longest is some 2e7
    // metres, so the first point allowed is taken. Null comes back when the border is empty or
    // wholly excluded; of two equally near points the earlier one stays.
    float best = 1e8f;
    for (auto& point : border) {
        if (std::ranges::find(exclusions, point.Ident) != exclusions.end()) continue;
        if (float far = point - to; far < best) {
            best = far;
            nearest = &point;
        }
    }
    return nearest;
}

// The runway must match its entry exactly here, while the takeoff lists are searched for it as a
// part of their text. The route points into AirportDetail and must not outlive it.
RW_Route RW_Airport::GetLandingRoute(const RW_Coordinate& coords, const std::string& assignedRunway) const {
    if (!AirportDetail || !IsManaged) return {};
    auto runway = std::ranges::find(AirportDetail->LandingRunwayList, assignedRunway, &RW_Proc::Runway);
    if (runway == AirportDetail->LandingRunwayList.end()) return {};
    auto entry = Nearest(runway->BorderWPList, LandingExclusions, coords);
    return entry ? GetLandingRoute(entry->Ident, assignedRunway) : RW_Route{};
}
RW_Route RW_Airport::GetTakeoffRoute(const RW_Coordinate& coords, const std::string& assignedRunway) const {
    if (!AirportDetail || !IsManaged) return {};
    for (auto& runway : AirportDetail->TakeoffRunwayList) {
        // An entry may name several runways: "09L 09R" is found for "09L" as well as for "09R".
        // The first such entry decides, even if all its border points are excluded.
        if (runway.Runway.find(assignedRunway) == std::string::npos) continue;
        auto exit = Nearest(runway.BorderWPList, TakeoffExclusions, coords);
        return exit ? GetTakeoffRoute(exit->Ident, assignedRunway) : RW_Route{};
    }
    return {};
}

// A STAR fits if it serves the runway and starts at entrypoint. For each approach to that runway a
// STAR with a matching transition is tried first, then a STAR alone. So an earlier approach with
// only a STAR wins over a later one that has a transition too.
RW_Route RW_Airport::GetLandingRoute(const std::string& entrypoint, const std::string& assignedRunway) const {
    if (!AirportDetail) return {};
    for (auto& approach : AirportDetail->ApproachList) {
        if (approach.Runway != assignedRunway) continue;
        auto begins = [&](const RW_Star& star) {
            return !star.ProcedurePoints.empty() && star.Serves(approach.Runway) &&
                star.ProcedurePoints.front().Waypoint.Ident == entrypoint;
        };
        // STAR and transition join where the last point of the one is the first of the other: a
        // STAR that ends at "ABC" goes with a transition that begins at "ABC".
        for (auto& transition : approach.Transitions) {
            if (transition.ProcedurePoints.empty()) continue;
            auto& joint = transition.ProcedurePoints.front().Waypoint.Ident;
            for (auto& star : AirportDetail->StarList)
                if (begins(star) && star.ProcedurePoints.back().Waypoint.Ident == joint)
                    return {.Star = &star, .Approach = &approach, .ApproachTransition = &transition};
        }
        // With no such joint, a STAR that leads on by itself is preferred, and only then is any
        // other taken; ApproachTransition stays null in both cases.
        for (bool vector : {true, false})
            for (auto& star : AirportDetail->StarList)
                if (star.EndInVector == vector && begins(star)) return {.Star = &star, .Approach = &approach};
    }
    return {};
}
RW_Route RW_Airport::GetTakeoffRoute(const std::string& exitpoint, const std::string& assignedRunway) const {
    if (!AirportDetail) return {};
    auto ends = [&](const ProcedurePoints& points) { return !points.empty() && points.back().Waypoint.Ident == exitpoint; };
    for (auto& sid : AirportDetail->SidList) {
        if (sid.ProcedurePoints.empty() || sid.Runways.find(assignedRunway) == std::string::npos) continue;
        // A SID with transitions is judged by where those end, not by its own last point. One
        // without any must itself end at exitpoint.
        if (sid.Transitions.empty() && ends(sid.ProcedurePoints)) return {.Sid = &sid};
        for (auto& transition : sid.Transitions)
            if (ends(transition.ProcedurePoints)) return {.Sid = &sid, .SidTransition = &transition};
    }
    return {};
}

// ---- The runway in the loaded scene -----------------------------------------------------------------------------------------------------
Ref<RW_ILS> RW_Airport::GetruntimeILS() {
    if (!m_runtimeIls) evaluateRuntimeIls();
    return m_runtimeIls;
}
Ref<RW_ILS> RW_Airport::GetruntimeILSTakeoffAI() {
    if (!m_runtimeIlsTakeoffAI) evaluateRuntimeIls();
    return m_runtimeIlsTakeoffAI;
}
float RW_Airport::LongEnough(const RW_Aircraft* type) { return std::max(1800.f, type ? type->RunwayWithFullTanks() : 0); }
// Only of its longest runways, or of all that are long enough: the first in the list may be a strip for small airplanes.
void RW_Airport::evaluateRuntimeIls() {
    const auto registered = RW_ILS::OfAirport(Ident);
    // With no runway registered both ends stay empty, and the next call tries again.
    if (registered.empty()) return;
    auto byIndex = registered;
    std::ranges::stable_sort(byIndex, {}, [](auto& ils) { return ils->runwayIndex; });
    const auto& activity = RW_Main::Activity;
    const auto aircraft = activity && activity->Flight ? activity->Flight->Aircraft() : nullptr;
    const float enough = LongEnough(aircraft.get());
    // Length beyond enough does not count. With enough at 2400, runways of 3000, 2500 and 1200
    // metres are worth 2400, 2400 and 1200, so the first two stay and the lower index goes first.
    auto useful = [=](auto& ils) { return std::min(ils->Length(), enough); };
    const float longest = useful(*std::ranges::max_element(byIndex, {}, useful));
    std::erase_if(byIndex, [&](auto& ils) { return useful(ils) < longest; });
    m_runtimeIls = byIndex.front();
    // Only the arrival airport of a flight that lands gets the finer choice below; elsewhere the
    // end with the lowest runway index stands.
    if (activity && activity->Flight && RW_FlightActivityEnum::HasLanding(activity->Type) &&
        activity->Flight->arrivalAirport().get() == this) {
        std::vector<std::pair<float, Ref<RW_ILS>>> ways;                 // those free of mountains; where none is, the one with the lowest
        for (auto& ils : byIndex) ways.emplace_back(ils->Obstacle(), ils);
        const float lowest = std::ranges::min(ways, {}, &std::pair<float, Ref<RW_ILS>>::first).first;
        // Measured from the lowest obstacle, so at least the way that has it remains and the list
        // cannot run empty.
        std::erase_if(ways, [&](auto& way) { return way.first > lowest + RW_ILS::LittleObstacle; });

        // Nobody is sent down with the wind from behind where another way is as good.
        const auto weather = CurrentWeather();
        auto fromBehind = [&](auto& way) { return weather->BlowsFromBehind(ToEuler(way.second->node->Rotation()).y); };
        // If the wind is from behind on every way, all are kept, since the choice below needs at
        // least one.
        if (!std::ranges::all_of(ways, fromBehind)) std::erase_if(ways, fromBehind);

        // His briefing may have named one.
        const std::string& told = activity->Flight->assignedLandingRunway;
        // The named runway counts only if it is still among the ways left; otherwise chance
        // decides between them.
        const auto same = std::ranges::find(ways, told, [](auto& way) { return way.second->runwayIdent; });
        m_runtimeIls = same != ways.end() ? same->second : ways[size_t(Random::Shared().Range(0, int(ways.size())))].second;
    }
    // Others take off from the first registered end of another runway, which keeps them off the
    // player's; with a single runway they share his end.
    auto other = std::ranges::find_if(registered, [&](auto& ils) { return ils->runwayIndex != m_runtimeIls->runwayIndex; });
    m_runtimeIlsTakeoffAI = other == registered.end() ? m_runtimeIls : *other;
}

// ---- Weather, time, names ---------------------------------------------------------------------------------------------------------------
const std::shared_ptr<RW_Weather>& RW_Airport::CurrentWeather() {
    // The nearest report is asked for once and then kept, until SetCurrentWeather puts in another,
    // or null to have it asked for again.
    if (!m_currentWeather) m_currentWeather = RW_Main::GetNearestWeather(Latitude, Longitude);

    // A report holds for hours, and meanwhile the sun moves on.
    m_currentWeather->UpdateDateTimeTo(RW_Main::TimeUtc);
    return m_currentWeather;
}

static const RW_ZoneHD* ZoneOf(const RW_Airport& airport) {
    // Null for an airport that has no zone, and for all of them before LoadZoneHDs has run.
    auto zone = std::ranges::find(RW_Main::ZoneHDs, airport.Ident, [](auto& z) { return z->ID; });
    return zone == RW_Main::ZoneHDs.end() ? nullptr : zone->get();
}
float RW_Airport::GetLocalDateTimeOffset() const { return GetLocalDateTimeOffset(RW_Main::TimeUtc); }
float RW_Airport::GetLocalDateTimeOffset(const DateTime& utcTime) const {
    auto zone = ZoneOf(*this);
    // The zone's offset goes first, then the airport's own clock, and last the longitude at 15
    // degrees an hour: -58.4 / 15 is -3.9, which rounds to -4. IsSummer needs these hours before
    // summer time is added.
    const float hours = zone ? zone->FuseOffset : Clock.Hours.value_or(Round(Longitude / 15));
    return hours + (Clock.IsSummer(utcTime, hours) ? 1.f : 0.f);
}
// Offsets may be broken hours: 5.5 becomes 19800 seconds.
DateTime RW_Airport::GetLocalDateTime(const DateTime& utcTime) const { return utcTime.AddSeconds(GetLocalDateTimeOffset(utcTime) * 3600); }

std::string RW_Airport::MenuDescription() const { return Name + " <b>" + IataCode + "/" + Ident + "</b>"; }
std::string RW_Airport::ToString() const {
    return "[RW_Airport " + uid + " " + Ident + " " + Continent + " " + Country + " " + City + " " + Name + " " + ToText(Latitude) + " " +
           ToText(Longitude) + "]";
}
uint32_t RW_Airport::GetHashCode() const { return TextHash(Ident.data(), Ident.size()); }

}  // namespace game
