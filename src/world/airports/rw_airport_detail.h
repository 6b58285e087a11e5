#pragma once
#include "world/places/rw_waypoint.h"

namespace game {

// The ways into and out of an airport: what a flight follows between its runway and the open sky.

struct RW_ProcedurePoint {
    RW_Waypoint Waypoint;
    float Altitude = 0, Speed = 0;                     // metres, m/s; 0 or less: as before
    float CAltitude = 0, CSpeed = 0;                   // nothing reads them
    FIELDS(Waypoint, Altitude, Speed, CAltitude, CSpeed)

    RW_ProcedurePoint() = default;
    explicit RW_ProcedurePoint(RW_Waypoint waypoint, float altitude = -1, float speed = -1)
        : Waypoint(std::move(waypoint)), Altitude(altitude), Speed(speed) {}
    RW_ProcedurePoint(const std::string& ident, float latitude, float longitude)
        : RW_ProcedurePoint(RW_Waypoint(ident, ident, "D", {longitude, latitude})) {}
    RW_ProcedurePoint(const std::string& ident, float latitude, float longitude, float feet, float knots);
    // Degrees and minutes: "45;30" is 45.5, "-45;30" is -45.5.
    RW_ProcedurePoint(const std::string& ident, const std::string& latitude, const std::string& longitude)
        : RW_ProcedurePoint(ident, compute_degrees(latitude), compute_degrees(longitude)) {}
    RW_ProcedurePoint(const std::string& ident, const std::string& latitude, const std::string& longitude, float feet, float knots)
        : RW_ProcedurePoint(ident, compute_degrees(latitude), compute_degrees(longitude), feet, knots) {}
    static float compute_degrees(const std::string& text);
};
using ProcedurePoints = std::vector<RW_ProcedurePoint>;

struct RW_Transition {                                 // joins two of the others
    std::string Name;
    game::ProcedurePoints ProcedurePoints;
    FIELDS(Name, ProcedurePoints)
};
struct RW_Sid {                                        // from the runway outwards
    std::string Name, Runways;                         // all that it serves, one after the other: "09L 09R"
    game::ProcedurePoints ProcedurePoints;
    std::vector<RW_Transition> Transitions;            // to the points where the airport's air ends
    FIELDS(Name, Runways, ProcedurePoints, Transitions)
};
struct RW_Star {                                       // inwards, up to where the approach begins
    std::string Name, Runways;                         // as above, or "All"
    bool EndInVector = false;                          // leads on by itself, without a transition
    game::ProcedurePoints ProcedurePoints;
    FIELDS(Name, Runways, EndInVector, ProcedurePoints)
    bool Serves(const std::string& runway) const { return Runways.find(runway) != Runways.npos || Runways.find("All") != Runways.npos; }
};
struct RW_Approach {                                   // down to one runway
    std::string Name, Runway;
    game::ProcedurePoints ProcedurePoints;
    std::vector<RW_Transition> Transitions;            // from the end of a STAR
    FIELDS(Name, Runway, ProcedurePoints, Transitions)
};
struct RW_Proc {                                       // where flights with that runway come in or leave
    std::string Runway;
    std::vector<RW_Waypoint> BorderWPList;
    FIELDS(Runway, BorderWPList)
};

// All of one airport. Only managed ones have it.
class RW_AirportDetail : public DataAsset {
public:
    std::string Ident;
    std::vector<RW_Approach> ApproachList;
    std::vector<RW_Star> StarList;
    std::vector<RW_Sid> SidList;
    std::vector<RW_Proc> LandingRunwayList, TakeoffRunwayList;
    std::vector<std::string> ActiveLandingRunwayList, ActiveTakeoffRunwayList;     // in use; flights choose by index
    float Elevation = 0;                               // metres
    std::string LandingExclusions, TakeoffExclusions;  // border waypoints that are never used: "ABC,DEF"
    FIELDS(Ident, ApproachList, StarList, SidList, LandingRunwayList, TakeoffRunwayList, ActiveLandingRunwayList, ActiveTakeoffRunwayList,
           Elevation, LandingExclusions, TakeoffExclusions)
    void OnLoaded() override;                          // without points that lie nowhere
};

// What one flight follows at one end. The records belong to the airport; all null where nothing fits.
struct RW_Route {
    const RW_Sid* Sid = nullptr;
    const RW_Transition* SidTransition = nullptr;
    const RW_Star* Star = nullptr;
    const RW_Approach* Approach = nullptr;
    const RW_Transition* ApproachTransition = nullptr;
};

}  // namespace game
