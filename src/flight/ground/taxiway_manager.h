#pragma once
#include "engine/engine.h"

namespace game {

class AirportArmIk;
class CrossPathManager;

// A place of an airport's ways.
class TaxiwayPoint {
public:
    // A corner of the ways; where one leaves a runway; where one enters it; a stand, and one in full detail, for the player; where those go
    // who find no stand.
    INNER_ENUM(TaxiwayPointType, NORMAL, LANDING, TAKEOFF, GATE, GATEHD, NULL_LANDING, NULL_TAKEOFF)
    // Taken: somebody is on his way to it, or the player has it. An airplane that may go for somebody else stands there.
    INNER_ENUM(TaxiwayGateStatus, FREE, LOCKED, FREEABLE)

    std::string ID;
    TaxiwayPointType PointType = TaxiwayPointType::NORMAL;
    Vec3 Position{0};                                                    // in the scene
    Quat Rotation{1, 0, 0, 0};                                           // of an airplane that stands there
    TaxiwayGateStatus GateStatus = TaxiwayGateStatus::FREE;
    float Span = 0;                                                      // metres, from wing tip to wing tip, of who has it
    FIELDS(ID, PointType, Position, Rotation, GateStatus)

    bool IsStand() const { return PointType == TaxiwayPointType::GATE || PointType == TaxiwayPointType::GATEHD; }
};
using TaxiwayPointRef = std::shared_ptr<TaxiwayPoint>;

struct TaxiwaySegment { std::string PointFrom, PointTo; FIELDS(PointFrom, PointTo) };    // both ways

// The ways for one end of a runway, either to it or from it.
class Taxiway : public Component {
public:
    std::string ID;                                                      // names its runways: "Takeoff 27L"
    bool IsLanding = false;
    std::vector<TaxiwaySegment> TaxiSegments;                            // may lead to the airport's gates, too
    std::vector<TaxiwayPointRef> TaxiPoints;
    FIELDS(ID, IsLanding, TaxiSegments, TaxiPoints)
};

// The ways and gates of the airport in the scene: who may stand where, and how one gets there.
class TaxiwayManager : public Component {
public:
    using Path = std::vector<Vec3>;                                      // places in the scene; empty: there is no way
    static inline Ref<TaxiwayManager> instance;                          // none where the airport has none
    std::vector<TaxiwayPointRef> TaxiGates;
    std::vector<Ref<Taxiway>> Taxiways;
    std::vector<TaxiwayPointRef> LockedTaxiGates;                        // in the order in which they were taken
    FIELDS(TaxiGates)

    // From the start over the exit that comes next to the gate nearest to the destination. Without a direction any exit may be next.
    Path GetLandingPath(const std::string& runway, Vec3 start, Vec3 destination, std::optional<Vec3> forward = {}) const;
    Path GetTakeoffPath(const std::string& runway, Vec3 start) const;    // from the gate nearest to the start
    Path findPath(const Taxiway& taxiway, const TaxiwayPoint& from, const TaxiwayPoint& to) const;
    TaxiwayPointRef GetPoint(const std::string& id, const Taxiway* taxiway = nullptr) const;

    // A gate has room for both wings, also beside those who stand at the next ones.
    TaxiwayPointRef LockFreeGate();                                      // for the player; null: all are taken
    TaxiwayPointRef LockFreeGate(const std::string& id);                 // whoever has it, or is in the way there, has to go
    // For others; one in full detail is left for the player. `unseen`: they begin there, so it has to be where nobody looks.
    TaxiwayPointRef LockFreeGateAI(float span, bool unseen = false);
    // it may find one; it can still be that the player sees who would have to go
    bool HasGateAI(float span, bool unseen = false) const;
    int FreeGatesAI(float span) const;                                   // where nobody stands
    void ReleaseGate(const TaxiwayPointRef& gate);
    TaxiwayPointRef GetNullLanding() const { return First(TaxiwayPoint::TaxiwayPointType::NULL_LANDING); }

    // The gate's jet bridge comes to the nearest of these doors, which is the answer. None: there is no bridge.
    Ref<Node> ExtendArm(const std::vector<Ref<Node>>& doorTargets, const TaxiwayPointRef& gate, Callback<> finished);
    void ResetArm(const TaxiwayPointRef& gate);

    Task<> LoadParkedAirplanes();                                        // on about a third of the gates
    Ref<CrossPathManager> crossPathManager() const;

protected:
    void OnCreate() override;

private:
    struct Graph;                                                        // of one taxiway: points by number, and where one gets from each
    const Graph& GraphOf(const Taxiway& taxiway) const;
    TaxiwayPointRef First(TaxiwayPoint::TaxiwayPointType type) const;
    TaxiwayPointRef Lock(TaxiwayPointRef gate, float span);
    bool Fits(const TaxiwayPoint& gate, float span) const;
    bool LeavesOne(const TaxiwayPoint& gate, float span) const;          // for the player, when somebody of that size takes this one
    // for how many large ones, when somebody of that size takes this one
    int RoomBeside(const TaxiwayPoint& gate, float span) const;
    bool SuitsAI(const TaxiwayPoint& gate, float span) const;
    Ref<AirportArmIk> ArmOf(const TaxiwayPointRef& gate) const;
    std::vector<Ref<AirportArmIk>> m_airportArmIks;
    int m_parked = 0;
    mutable std::map<const Taxiway*, std::shared_ptr<Graph>> m_graphs;
};

}  // namespace game
