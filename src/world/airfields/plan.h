#pragma once
#include "world/airfields/airfields.h"
#include "world/airfields/model.h"

namespace game {

// An airport seen from above: its runways as the world has them, and taxiways, apron, stands and terminal by rule. Metres from `middle`.
class AirfieldPlan {
public:
    static constexpr float RunwayTaxi = 190, Taxi = 23, Shoulder = 7.5f; // between runway and taxiway; widths
    static constexpr float Stand = 50, Parked = 26.7f;                   // between two stands; from the terminal to a parked airplane,
    static constexpr float Lane = 130;                                   // and to the lane behind: the widest pass the tails of the longest there

    struct Way { Vec2 from, way; std::string ident; float displaced; };  // of landing; what lies before the threshold
    struct Runway {
        Vec2 a, b, u;                                  // ends; the way from a to b
        float length, width;
        bool concrete;
        Way ways[2];
        Vec2 At(float s) const { return a + u * s; }
        Vec2 Middle() const { return (a + b) / 2.0f; }
    };
    enum Kind { LaneKind, Taxiway, Link, Exit, Entry, StandKind };
    struct Line { Vec2 a, b; Kind kind; };
    struct Edge { int a, b; Kind kind; };
    struct Hold { Vec2 at, way; int runway; };         // airplanes stop there before they cross

    struct CrossWay {                                  // where one taxis across the way of others
        static constexpr float Ahead = 170;            // metres before it, from where one sees him start
        Vec2 from, to, at, taxiway;                    // from a place beside the taxiway to one on its other side
    };

    struct Bend {                                      // the arc from one way into another, near the point where they meet
        static constexpr float Radius = 40;
        Vec2 from, to, center, start;                  // ends, on the two ways; start: from the center to `from`
        float turn;                                    // radians, from `from` to `to`; to the left above 0
        Vec2 At(float t) const { return center + start * std::cos(turn * t) + Vec2(-start.y, start.x) * std::sin(turn * t); }
    };

    using ToPlan = std::function<Vec2(double latitude, double longitude)>;
    AirfieldPlan(const Airfields::Airport& airport, const ToPlan& place);

    std::string ident;
    Color meadow;                                      // what grows there, or the sand
    std::vector<Runway> runways;                       // the longest first
    std::vector<int> order;                            // of the table's rows: runways[i] is row order[i]
    Vec2 front{0}, along{0}, out{0};                   // the middle of the terminal's front; along it; towards the airplanes
    float half = 0;                                    // of the terminal's length
    int main = 0;                                      // the runway that it faces
    Vec2 lane[2];
    std::vector<Vec2> stands;                          // at the terminal's wall
    std::vector<Vec2> points;                          // of the ways airplanes taxi on,
    std::vector<Edge> edges;                           // which join them
    std::vector<Hold> holds;
    std::vector<CrossWay> crossings;
    mutable Random random;

    bool OnRunway(Vec2 p, float margin = 0) const;
    std::vector<int> Neighbours(int point) const;      // without those on stands
    std::vector<Bend> Bends(int point) const;
    std::vector<int> Before(int start) const;          // the shortest ways from there: which point comes before each; -1 for none
    int Nearest(Vec2 p) const;

private:
    void PlaceTerminal();
    void LayTaxiways();
    void Weave(const std::vector<Line>& lines);
    void FindHolds();
    void FindCrossings();
    bool ThroughTerminal(Vec2 p, Vec2 q) const;
};

}  // namespace game
