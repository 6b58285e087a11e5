#include "flight/ground/taxiway_manager.h"

#include "engine/core/spare_time.h"
#include "flight/base_level.h"
#include "flight/flown.h"
#include "flight/ground/airport_arm_ik.h"
#include "flight/traffic/cross_path.h"
#include "flight/traffic/rw_other_airplane.h"
#include "foundation/collections/list_extensions.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(Taxiway)
COMPONENT(TaxiwayManager)

using Type = TaxiwayPoint::TaxiwayPointType;
using Status = TaxiwayPoint::TaxiwayGateStatus;
using TaxiPoints = std::vector<TaxiwayPointRef>;

void TaxiwayManager::OnCreate() {
    instance = this;
    Taxiways = node->GetAll<Taxiway>();
    m_airportArmIks = node->GetAllBelow<AirportArmIk>();
}
Ref<CrossPathManager> TaxiwayManager::crossPathManager() const { return node->Get<CrossPathManager>(); }

// ---- Ways -------------------------------------------------------------------------------------------------------------------------------
struct TaxiwayManager::Graph {
    std::unordered_map<std::string, int> numbers;
    std::vector<Vec3> places;
    std::vector<std::vector<int>> next;
};

const TaxiwayManager::Graph& TaxiwayManager::GraphOf(const Taxiway& taxiway) const {
    auto& graph = m_graphs[&taxiway];
    if (graph) return *graph;
    graph = std::make_shared<Graph>();
    for (auto* points : {&TaxiGates, &taxiway.TaxiPoints})
        for (auto& point : *points)
            if (graph->numbers.emplace(point->ID, int(graph->places.size())).second) graph->places.push_back(point->Position);
    graph->next.resize(graph->places.size());
    for (auto& segment : taxiway.TaxiSegments) {
        const auto from = graph->numbers.find(segment.PointFrom), to = graph->numbers.find(segment.PointTo);
        if (from == graph->numbers.end() || to == graph->numbers.end()) continue;
        graph->next[size_t(from->second)].push_back(to->second);
        graph->next[size_t(to->second)].push_back(from->second);
    }
    return *graph;
}

// Into the depth: where ways part, the one listed first is tried first. Each point is entered once, so rings end, too.
TaxiwayManager::Path TaxiwayManager::findPath(const Taxiway& taxiway, const TaxiwayPoint& from, const TaxiwayPoint& to) const {
    const Graph& graph = GraphOf(taxiway);
    const auto start = graph.numbers.find(from.ID), end = graph.numbers.find(to.ID);
    if (start == graph.numbers.end() || end == graph.numbers.end() || start == end) return {};
    std::vector<uint8_t> entered(graph.places.size());
    struct Step { int point; size_t next; };
    std::vector<Step> way{{start->second, 0}};
    entered[size_t(start->second)] = true;
    while (!way.empty() && way.back().point != end->second) {
        Step& last = way.back();
        const auto& next = graph.next[size_t(last.point)];
        if (last.next == next.size()) { way.pop_back(); continue; }
        const int on = next[last.next++];
        if (!std::exchange(entered[size_t(on)], true)) way.push_back({on, 0});
    }
    Path path;
    for (auto& step : way) path.push_back(graph.places[size_t(step.point)]);
    return path;
}

static const Taxiway* For(const std::vector<Ref<Taxiway>>& taxiways, const std::string& runway, bool landing) {
    for (auto& taxiway : taxiways) if (taxiway->IsLanding == landing && taxiway->ID.find(runway) != std::string::npos) return taxiway.Get();
    return nullptr;
}
template<class F> static TaxiwayPointRef Nearest(const TaxiPoints& points, Vec3 to, F counts) {
    TaxiwayPointRef best;
    float near = 1e30f;
    for (auto& point : points)
        if (const float far = glm::distance(point->Position, to); far < near && counts(*point)) {
            best = point;
            near = far;
        }
    return best;
}
static bool Any(const TaxiwayPoint&) { return true; }

TaxiwayManager::Path TaxiwayManager::GetLandingPath(
    const std::string& runway, Vec3 start, Vec3 destination, std::optional<Vec3> forward) const {
    const Taxiway* taxiway = For(Taxiways, runway, true);
    if (!taxiway) return {};
    auto exit = [](const TaxiwayPoint& point) { return point.PointType == Type::LANDING; };
    auto ahead = [&](const TaxiwayPoint& point) { return exit(point) && (!forward || glm::dot(point.Position - start, *forward) > 0); };
    TaxiwayPointRef from = Nearest(taxiway->TaxiPoints, start, ahead);
    if (!from) for (auto& point : taxiway->TaxiPoints) if (exit(*point)) from = point;   // all lie behind: the last one
    const TaxiwayPointRef gate = Nearest(TaxiGates, destination, Any);
    if (!from || !gate) return {};
    Path path = findPath(*taxiway, *from, *gate);
    if (!path.empty()) path.insert(path.begin(), start);
    return path;
}
TaxiwayManager::Path TaxiwayManager::GetTakeoffPath(const std::string& runway, Vec3 start) const {
    const Taxiway* taxiway = For(Taxiways, runway, false);
    const TaxiwayPointRef gate = Nearest(TaxiGates, start, Any);
    if (!taxiway || !gate) return {};
    for (auto& point : taxiway->TaxiPoints) if (point->PointType == Type::TAKEOFF) return findPath(*taxiway, *gate, *point);
    return {};
}
TaxiwayPointRef TaxiwayManager::GetPoint(const std::string& id, const Taxiway* taxiway) const {
    auto in = [&](const TaxiPoints& points) -> TaxiwayPointRef {
        auto found = std::ranges::find_if(points, [&](auto& point) { return point->ID == id; });
        return found == points.end() ? nullptr : *found;
    };
    if (auto gate = in(TaxiGates)) return gate;
    for (auto& one : Taxiways) if (!taxiway || taxiway == one.Get()) if (auto point = in(one->TaxiPoints)) return point;
    return {};
}

// ---- Gates ------------------------------------------------------------------------------------------------------------------------------
TaxiwayPointRef TaxiwayManager::First(Type type) const {
    for (auto& gate : TaxiGates) if (gate->PointType == type) return gate;
    return {};
}
TaxiwayPointRef TaxiwayManager::Lock(TaxiwayPointRef gate, float span) {
    gate->GateStatus = Status::LOCKED;
    gate->Span = span;
    if (std::ranges::find(LockedTaxiGates, gate) == LockedTaxiGates.end()) LockedTaxiGates.push_back(gate);
    return gate;
}
void TaxiwayManager::ReleaseGate(const TaxiwayPointRef& gate) {
    gate->GateStatus = Status::FREE;
    std::erase(LockedTaxiGates, gate);
}

static bool Touch(const TaxiwayPoint& a, float spanA, const TaxiwayPoint& b, float spanB) {
    constexpr float apart = 4;                         // metres between two wing tips
    return glm::distance(a.Position, b.Position) < (spanA + spanB) / 2 + apart;
}
static float PlayersSpan() {
    auto plane = FlownAircraft();
    return TaxiDrive::SpanOf(plane ? plane->node : nullptr);
}
bool TaxiwayManager::Fits(const TaxiwayPoint& gate, float span) const {
    return std::ranges::none_of(
        LockedTaxiGates, [&](auto& other) { return other.get() != &gate && Touch(gate, span, *other, other->Span); });
}
bool TaxiwayManager::LeavesOne(const TaxiwayPoint& gate, float span) const {
    const float players = PlayersSpan();
    return std::ranges::any_of(TaxiGates, [&](auto& other) {
        return other.get() != &gate && other->PointType == Type::GATEHD && other->GateStatus == Status::FREE &&
               !Touch(gate, span, *other, players) && Fits(*other, players);
    });
}
// Free, or one who has time stands there.
bool TaxiwayManager::SuitsAI(const TaxiwayPoint& gate, float span) const {
    return gate.IsStand() && gate.GateStatus != Status::LOCKED && Fits(gate, span) &&
           ((gate.GateStatus == Status::FREEABLE && span <= gate.Span) || LeavesOne(gate, span));
}

// Whoever has the gate goes. False: nobody has it, or one that has time does so before the player's eyes.
static bool Clear(const TaxiwayPointRef& gate, bool unseen) {
    bool gone = false;
    for (auto& other : std::vector(OtherAirplanes()))
        if (other && !other->Removed && other->Gate() == gate && !(unseen && other->node->Get<AircraftAgent>()->Seen()))
            other->Forget(), gone = true;
    return gone;
}

TaxiwayPointRef TaxiwayManager::LockFreeGate() {
    TaxiwayPointRef free;
    const float span = PlayersSpan();
    for (auto& gate : TaxiGates) {
        if (gate->PointType != Type::GATEHD || gate->GateStatus != Status::FREE) continue;
        if (Fits(*gate, span)) return Lock(gate, span);
        if (!free) free = gate;
    }
    return free ? LockFreeGate(free->ID) : nullptr;
}
TaxiwayPointRef TaxiwayManager::LockFreeGate(const std::string& id) {
    const auto gate = std::ranges::find_if(TaxiGates, [&](auto& gate) { return gate->ID == id; });
    if (gate == TaxiGates.end()) return {};
    const float span = PlayersSpan();
    for (auto& other : TaxiPoints(LockedTaxiGates)) if (other == *gate || Touch(**gate, span, *other, other->Span)) Clear(other, false);
    return Lock(*gate, span);
}
bool TaxiwayManager::HasGateAI(float span, bool unseen) const {
    return std::ranges::any_of(
        TaxiGates, [&](auto& gate) { return SuitsAI(*gate, span) && !(unseen && AircraftAgent::Seen(gate->Position)); });
}
int TaxiwayManager::FreeGatesAI(float span) const {
    return int(std::ranges::count_if(TaxiGates, [&](auto& gate) { return gate->GateStatus == Status::FREE && SuitsAI(*gate, span); }));
}
// Small ones side by side and large ones at the ends: so there is room for the next large one, too.
int TaxiwayManager::RoomBeside(const TaxiwayPoint& gate, float span) const {
    constexpr float large = 61;                        // metres, from wing tip to wing tip
    return int(std::ranges::count_if(TaxiGates, [&](auto& other) {
        return other.get() != &gate && other->IsStand() && other->GateStatus == Status::FREE && !Touch(gate, span, *other, large) &&
            Fits(*other, large);
    }));
}
TaxiwayPointRef TaxiwayManager::LockFreeGateAI(float span, bool unseen) {
    TaxiwayPointRef best;
    std::tuple most{false, -1, false};
    for (auto& gate : TaxiGates) {
        if (!gate->IsStand() || gate->GateStatus != Status::FREE || !SuitsAI(*gate, span)) continue;
        const bool hidden = !AircraftAgent::Seen(gate->Position);
        if (unseen && !hidden) continue;
        if (const std::tuple suits{hidden, RoomBeside(*gate, span), gate->PointType == Type::GATEHD}; suits > most) {
            best = gate;
            most = suits;
        }
    }
    if (best) return Lock(best, span);
    for (auto& gate : TaxiPoints(LockedTaxiGates)) if (SuitsAI(*gate, span) && Clear(gate, true)) return Lock(gate, span);
    return {};
}

// ---- Jet bridges ------------------------------------------------------------------------------------------------------------------------
Ref<AirportArmIk> TaxiwayManager::ArmOf(const TaxiwayPointRef& gate) const {
    for (auto& arm : m_airportArmIks) if (arm && gate && arm->m_taxiwayPointID == gate->ID) return arm;
    return {};
}
Ref<Node> TaxiwayManager::ExtendArm(const std::vector<Ref<Node>>& doorTargets, const TaxiwayPointRef& gate, Callback<> finished) {
    const auto arm = ArmOf(gate);
    if (!arm) return LogInfo("ExtendArm: arm not found!"), nullptr;
    if (doorTargets.empty()) return LogInfo("ExtendArm: m_doorTargets is  null or zero length"), nullptr;
    const Vec3 cab = arm->DoorPosition();
    auto far = [&](const Ref<Node>& door) { return door ? glm::distance(door->Position(), cab) : 1e30f; };
    const Ref<Node> door = *std::ranges::min_element(doorTargets, {}, far);
    if (doorTargets.size() < 2 || !door) return door;
    arm->SetGoal(door);
    arm->SetObjToTargetAnim(std::move(finished));
    return door;
}
void TaxiwayManager::ResetArm(const TaxiwayPointRef& gate) { if (auto arm = ArmOf(gate)) arm->Reset(); }

// ---- Those who stand there already ------------------------------------------------------------------------------------------------------
using Flights = std::vector<std::shared_ptr<RW_Flight>>;

// The same ones all day.
static Flights AnyOfTheDay(int gates, int count) {
    Random chance(uint64_t(RW_Main::TimeUtc.ticks / DateTime::PerDay) * 1000 + uint64_t(gates));
    Flights some;
    for (int i = 0; i < count; ++i) {
        some.push_back(RW_Main::Flights.empty() ? nullptr : RW_Main::Flights[size_t(chance.Range(0, int(RW_Main::Flights.size())))]);
    }
    return some;
}

// The next ones to leave from here, the first one first.
static Flights LeaveSoon(int most) {
    Flights next;
    for (auto& flight : RW_Main::VisibleFlights) {
        const auto& from = flight->departureAirport();
        const bool here = from && from->IsManaged && IsLoaded(from);
        if (here && flight->status == RW_FlightState::GROUND) next.push_back(flight);
    }
    std::ranges::stable_sort(next, {}, [](auto& flight) { return flight->departureTerminalDate.ticks; });
    next.resize(std::min(next.size(), size_t(most)));
    return next;
}

Task<> TaxiwayManager::LoadParkedAirplanes() {
    constexpr float usual = 36;                        // metres from wing tip to wing tip
    constexpr int land = 5;                            // gates for those who come meanwhile
    const int gates = int(TaxiGates.size()), count = std::min(int(0.3f * float(gates)), gates - int(LockedTaxiGates.size()) - 1);
    Flights parked = AnyOfTheDay(gates, count);
    for (auto& flight : LeaveSoon(gates / 2)) parked.push_back(flight);

    for (size_t i = 0; i < parked.size(); ++i) {
        while (BaseLevel::UnderWay() && !SpareTime::Left()) co_await NextFrame();
        auto world = RW_WorldManager::instance;
        if (!Alive() || !world || !world->CurrentCoord) co_return;
        if (int(i) >= count && FreeGatesAI(usual) <= land) co_return;

        const auto flight = parked[i];
        auto made = co_await world->AddAirElementAsync(
            *world->CurrentCoord, 10'000, Format("Parked{0}", ++m_parked), flight ? flight->AircraftID() : "A320", BaseLevel::UnderWay());
        while (BaseLevel::UnderWay() && !SpareTime::Left()) co_await NextFrame();
        if (!Alive() || !FlownLevel()) co_return;
        if (auto airplane = made ? made->Get<RW_OtherAirplane>() : nullptr) airplane->Park(flight);
    }
}

}  // namespace game
