#include "flight/traffic/aircraft_agent.h"

#include "flight/ground/pushback.h"
#include "flight/ground/take_off_procedure.h"
#include "flight/levels/level.h"
#include "flight/traffic/other_airplane_signs.h"
#include "world/flights/rw_flight.h"
#include "world/navigation/rw_ils.h"

namespace game {

COMPONENT(AircraftAgent)
COMPONENT(AIFanScript)

// ---- Beginning --------------------------------------------------------------------------------------------------------------------------------------
// With the door at the gate's point.
Vec3 AircraftAgent::Stand() const {
    const auto airplane = node->Get<RW_OtherAirplane>();
    return lockedgate->IsStand() && airplane ? lockedgate->Position - lockedgate->Rotation * Vec3(0, 0, airplane->DoorAhead()) : lockedgate->Position;
}
std::vector<Vec3> AircraftAgent::FindPath(std::optional<Vec3> forward) const {
    const auto& ways = *TaxiwayManager::instance;
    const bool lands = m_status == Status::LANDING;
    auto path = lands ? ways.GetLandingPath(Flight->AssignedLandingRunway(), node->Position(), lockedgate->Position, forward)
                      : ways.GetTakeoffPath(Flight->AssignedTakeoffRunway(), lockedgate->Position);
    if (path.empty()) return path;
    (lands ? path.back() : path.front()) = Stand();
    if (auto ils = lands ? Ref<RW_ILS>() : TargetIls()) {                 // from the holding point onto the runway
        const Vec3 start = ils->node->Position(), axis = ils->node->Forward(), on = start + axis * glm::dot(path.back() - start, axis);
        path.insert(path.end(), {on, on + axis * 80.f});
    }
    return path;
}
void AircraftAgent::Begin(std::vector<Vec3> path, float speed) {
    m_drive.Begin(*node, std::move(path), speed);
    m_pushed = m_linesUp = false;
    SetEnabled(true);
}

bool AircraftAgent::StartAINavFromRandomPoint(std::shared_ptr<RW_Flight> flight, Status status, Reached reached) {
    Flight = std::move(flight), _destReachedCbk = std::move(reached), m_status = status;
    auto ways = TaxiwayManager::instance;
    lockedgate = ways && Flight ? ways->LockFreeGateAI(TaxiDrive::SpanOf(node)) : nullptr;
    if (!lockedgate) return false;
    m_path = FindPath({});
    if (status == Status::LANDING && !m_path.empty()) m_path.erase(m_path.begin());              // it has no place yet from which it could come
    if (m_path.size() > 2) {
        Begin(m_path);
        const size_t last = m_path.size() - (status == Status::TAKEOFF ? 3 : 1);
        for (size_t i = 1; i < last; ++i) if (m_drive.JumpTo(m_drive.Way().lenghts[i])) return LeaveGate(), true;
        m_drive.End();
    }
    GiveBackGate();
    return false;
}

bool AircraftAgent::StartAINav(std::shared_ptr<RW_Flight> flight, Status status, Reached reached) {
    Flight = std::move(flight), _destReachedCbk = std::move(reached), m_status = status;
    auto ways = TaxiwayManager::instance;
    if (!ways || !Flight) return false;
    if (!(lockedgate = ways->LockFreeGateAI(TaxiDrive::SpanOf(node))) && status == Status::LANDING) lockedgate = ways->GetNullLanding();
    if (!lockedgate) return false;
    m_path = FindPath(node->Forward());
    if (m_path.size() < 3) return GiveBackGate(), false;
    if (status == Status::LANDING) return Begin(m_path, node->Get<RW_OtherAirplane>()->currentSpeed), true;       // it still rolls
    node->SetPosition(Stand());
    node->SetRotation(lockedgate->Rotation);
    m_pushed = true, m_stands = Random::Shared().Range(5.f, 25.f);
    SetEnabled(true);
    return true;
}

bool AircraftAgent::Park(Reached reached) {
    lockedgate = TaxiwayManager::instance ? TaxiwayManager::instance->LockFreeGateAI(TaxiDrive::SpanOf(node)) : nullptr;
    if (!lockedgate) return false;
    m_status = Status::LANDING, _destReachedCbk = std::move(reached);
    Arrive();
    return true;
}

// Others may have it once it is on its way to the runway.
void AircraftAgent::LeaveGate() {
    if (m_status == Status::TAKEOFF && m_drive.Run() > 250) GiveBackGate();
}
void AircraftAgent::GiveBackGate() {
    const auto gate = std::exchange(lockedgate, nullptr);
    if (!gate || !gate->IsStand() || !TaxiwayManager::instance) return;
    TaxiwayManager::instance->ResetArm(gate);
    TaxiwayManager::instance->ReleaseGate(gate);
}

// ---- Driving ------------------------------------------------------------------------------------------------------------------------------------------
void AircraftAgent::StopTaxi() { m_paused = Random::Shared().Range(4.f, 5.f); }

Ref<RW_ILS> AircraftAgent::TargetIls() const {
    return Flight ? RW_OtherAirplane::Runway(Flight->departureAirport(), Flight->AssignedTakeoffRunway()) : Ref<RW_ILS>();
}
bool AircraftAgent::RunwayInUse(float approach) {
    if ((m_untilLook -= Time::dt) > 0) return m_runwayInUse;
    m_untilLook = 0.5f;
    auto ils = TargetIls();
    return m_runwayInUse = ils && (ils->IsRunwayBusy || RW_OtherAirplane::RunwayUser(*ils, approach, node->Get<RW_OtherAirplane>()));
}
// Whoever is through here rolls on at once, so that nobody has to land on it.
float AircraftAgent::HoldsBefore() {
    constexpr float line = 92, near = 40, landing = 6500;                // metres; the first from the runway's middle
    if (m_status != Status::TAKEOFF || m_pushed || m_linesUp || m_drive.Left() > 600) return 1e6f;
    auto ils = TargetIls();
    if (!ils) return 1e6f;
    const Vec3 off = node->Position() - ils->node->Position(), axis = ils->node->Forward();
    const float left = glm::length(off - axis * glm::dot(off, axis)) - line - TaxiDrive::SizeOf(*node) / 2;
    if (left > near) return left;
    m_linesUp = !TakeOffProcedure::PlayerIsNext(*ils) && !RunwayInUse(landing);
    return m_linesUp ? 1e6f : std::max(left, 0.f);
}
bool AircraftAgent::Seen(Vec3 place) {
    auto level = Level::ActiveLevel;
    auto camera = level ? level->getActiveCamera() : Ref<Camera>();
    return camera && glm::distance(camera->node->Position(), place) < 4000 && Frustum(*camera).Sees({place, Vec3(40)});
}

void AircraftAgent::OnFixedUpdate() {
    const float dt = Time::dt;
    if ((m_paused -= dt) > 0) return;
    if (m_pushed && !m_drive.Drives()) {               // at its gate, until the way is free
        if ((m_stands -= dt) > 0) return;
        m_stands = 2;
        m_drive.Push(*node, PushBackWay(m_path, node->Position()), m_path);
        return;
    }
    if (!m_drive.Drives()) return;
    const bool onRunway = m_status == Status::LANDING && m_drive.Run() < m_drive.Way().lenghts[1] - 150;
    m_drive.Drive(m_pushed ? 2.5f : onRunway ? 28 : m_speed, dt, HoldsBefore());
    if ((m_drive.Waits() > 60 && m_drive.IsStuck() && !Seen()) || (m_drive.Waits() > 25 && m_drive.FacesPlayer())) {            // it can't go on, and nobody looks; or the player can't
        if (auto airplane = node->Get<RW_OtherAirplane>()) airplane->Remove();
        return node->Destroy();
    }
    if (!m_pushed) LeaveGate();
    if (!m_drive.Arrived()) return;
    if (m_pushed) {                                    // now forwards: from here to the way's second point, and on
        m_path.front() = node->Position();
        return Begin(m_path);
    }
    Arrive();
}

void AircraftAgent::Arrive() {
    if (m_status == Status::TAKEOFF) {
        if (RunwayInUse(0)) return;
        if (auto ils = TargetIls()) node->SetRotation(FromEuler({0, ToEuler(ils->node->Rotation()).y, 0}));
    } else {
        node->SetPosition(Stand());
        if (lockedgate->IsStand()) node->SetRotation(lockedgate->Rotation);
    }
    m_drive.End();
    m_linesUp = false;                                 // from now on it is seen there
    SetEnabled(false);
    if (auto reached = std::exchange(_destReachedCbk, {})) reached(lockedgate);
}

void AIFanScript::OnUpdate() {
    const auto signs = node->Get<OtherAirplaneSigns>();
    const float part = signs ? std::min(signs->Power() * 5, 1.f) : 1;    // none turn at a gate
    if (part <= 0) return;
    const Quat turn = FromEuler({0, 0, m_rpm * part * 6 * Time::dt});
    for (auto& fan : m_fans) if (fan) fan->SetLocalRotation(fan->LocalRotation() * turn);
}

}  // namespace game
