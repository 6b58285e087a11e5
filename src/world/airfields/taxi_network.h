#pragma once
#include "world/airfields/plan.h"

namespace game {

// The ways that airplanes taxi on, in the words of those who drive there. Each taxiway is a tree: between any two of its points there is
// one way only, the shortest.
struct TaxiNetwork {
    enum Kind { Normal, Landing, Takeoff, Gate, GateHD, NullLanding, NullTakeoff };      // a gate in full detail is for the player
    struct Point {
        std::string ID;
        int PointType = Normal;
        Vec3 Position{0};                              // metres; of a gate: where an airplane stands
        Quat Rotation{1, 0, 0, 0};
        FIELDS(ID, PointType, Position, Rotation)
    };
    struct Segment { std::string PointFrom, PointTo; FIELDS(PointFrom, PointTo) };
    struct Way {                                       // for one end of a runway
        std::string ID;                                // "Takeoff 27L"
        bool IsLanding = false;
        std::vector<Segment> TaxiSegments;             // also name gates
        std::vector<Point> TaxiPoints;
        FIELDS(ID, IsLanding, TaxiSegments, TaxiPoints)
    };
    std::vector<Point> TaxiGates;                      // shared by all ways
    std::vector<Way> Taxiways;
    FIELDS(TaxiGates)

    TaxiNetwork() = default;
    TaxiNetwork(const AirfieldPlan& plan, float elevation);

    static bool IsDetailed(size_t stand) { return stand % 3; }
    // As a template: the network, jet bridges, holding points, airplanes that cross.
    static std::string Template(const AirfieldPlan& plan, float elevation);
};

}  // namespace game
