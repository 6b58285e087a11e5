/*
 * Keeps the flight's current target and turns it into the figures in NavigationState. SetWaypoint
 * stores a target and refreshes at once through UpdateEvery, which clears the old figures, fills
 * in those of the waypoint and hands over to OnUpdate. OnUpdate asks CurrentILS for a runway: with
 * one, the calculator's node is placed there and Calculate overwrites position, distance and
 * heading; without one, FollowPath sets just a height to hold. A mission that sets
 * customAltitudeTarget keeps its own targetAltitude on both ways.
 */
#include "world/navigation/rw_navigation_manager.h"

#include "app/master.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(RW_NavigationManager, UpdateEveryBase)
COMPONENT(RW_AccurateILSCalculator)

std::string RW_NavigationState::ToString() const {
    // The placeholders are numbered out of order, so a new argument belongs at the end or the
    // numbers must move with it. Speed and altitude are divided to print as knots and feet.
    return Format(
        "[Target:{7} ILSState:isAirportIstantiate:{6} inRange:{0} isAlignedForLanding:{5} vAngle:{1} hAngle:{2} TargetSpeed:{3:0} "
        "TargetAlt:{4:0} ]",
        isInRange, VAngle, HAngle, targetSpeed / Knot, targetAltitude / Foot, isAlignedForLanding, isILSAvailable, Ident);
}

// ---- The glide path ---------------------------------------------------------------------------------------------------------------------
void RW_AccurateILSCalculator::OnCreate() {
    m_ILSPov = node->Get<Camera>();
    if (m_ILSPov) m_ILSPov->SetEnabled(false);             // only asked where things lie in its view
}

// Expects its node to be placed already, as OnUpdate does: above the threshold and looking back
// along the approach. View depth z is thus positive before the runway and negative past it.
// Without an airplane or a camera the state stays as it was.
void RW_AccurateILSCalculator::Calculate(RW_NavigationState& state) {
    auto& flight = WorldFlight::Active;
    const Ref<Node> airplane = flight ? flight->Aircraft() : nullptr;
    if (!airplane || !m_ILSPov) return;
    const Vec3 here = node->Position(), axis = node->Forward(), at = airplane->Position(), view = m_ILSPov->WorldToViewport(at);
    // The middle of the view is 0.5 in viewport units, so x and y are 0 on the glide path and 0.5
    // at the edge of the cone.
    const float near = m_ILSPov->nearClip, far = m_ILSPov->farClip, x = view.x - 0.5f, y = view.y - 0.5f, z = view.z;
    const bool landingWay = -glm::dot(airplane->Forward(), axis) > 0.5f;             // within 60 degrees
    const bool ahead = z > 0 && z < far;
    state.isInRange = ahead || (z < 0 && z * z + x * x + y * y > Square(3700));
    state.isTo = z > 0;
    // Before the runway, anything nearer than the near plane counts as aligned, and farther out up
    // to three times the half width of the view does. Past the threshold it stays aligned while
    // the signal is out of range, so it holds during the roll along the runway.
    state.isAlignedForLanding = landingWay && (ahead ? z < near || (std::abs(x) < 1.5f && std::abs(y) < 1.5f) : z < 0 && !state.isInRange);
    // Full deflection comes at the edge of the view: view.x 0.75 gives x 0.25 and VAngle 0.5. The
    // vertical sign is turned round, so an airplane above the path gets a negative HAngle.
    state.VAngle = std::clamp(2 * x, -1.f, 1.f);
    state.HAngle = std::clamp(-2 * y, -1.f, 1.f);

    auto& manager = RW_NavigationManager::instance;
    // Altitude() less at.y turns a scene height into an altitude. Where the flight has no path
    // height, the camera's axis at depth z serves: a tilt of 3.5 degrees makes about 305 m over
    // 5000 m.
    if (!manager || !manager->customAltitudeTarget)
        state.targetAltitude = flight->Altitude() + flight->PathHeight().value_or(here.y + z * axis.y) - at.y;
    // Landing speed at the threshold, stable flight at the far plane, and the mean of both halfway
    // between.
    state.targetSpeed = Lerp(flight->LandingSpeed(), flight->StableFlight(), std::abs(z) / far);
    state.Distance = glm::distance(at, here);
    state.Position = here;
    state.Heading = Degrees(std::atan2(here.x - at.x, here.z - at.z));
}

// ---- The target -------------------------------------------------------------------------------------------------------------------------
void RW_NavigationManager::OnCreate() {
    instance = this;
    Master::ReleasingInGameResources.Add(this, [] { instance = nullptr; });
}

void RW_NavigationManager::SetWaypoint(std::shared_ptr<RW_Waypoint> Waypoint) {
    m_currentWaypoint = std::move(Waypoint);
    // The ident stays when the waypoint is taken away, so that the next UpdateEvery can look it up
    // in the world again.
    if (!m_currentWaypoint) return;
    // The runway found for the last target must go, or CurrentILS could return it again for
    // another runway of the same airport.
    m_currentIls = nullptr;
    m_currentIdent = m_currentWaypoint->Ident;
    if (m_currentWaypoint->isAirport()) m_ilsRunwayIdent = m_currentIdent;
    // This can't go round in circles: UpdateEvery calls back here only while there is no waypoint,
    // and now there is one.
    UpdateEvery();
}
void RW_NavigationManager::SetTarget(const std::shared_ptr<RW_FlightPoint>& target) {
    if (target) m_ilsRunwayIdent = target->Ident;
    SetWaypoint(target);
}

// A flight point may carry its airport separately from its own ident, which can name a runway;
// then the airport's ident counts.
std::string RW_NavigationManager::TargetAirport() const {
    if (!m_currentWaypoint || !m_currentWaypoint->isAirport()) return {};
    auto point = dynamic_cast<const RW_FlightPoint*>(m_currentWaypoint.get());
    return point && point->Airport ? point->Airport->Ident : m_currentWaypoint->Ident;
}

Ref<RW_ILS> RW_NavigationManager::CurrentILS() {
    const std::string airport = TargetAirport();
    if (airport.empty()) return m_currentIls = nullptr;
    if (m_currentIls && m_currentIls->ILS_ID.find(airport) != std::string::npos) return m_currentIls;
    const auto ends = RW_ILS::OfAirport(airport);
    if (ends.empty()) return {};
    // The wish is cleared on a match, which also ends the loop. Until the runways are in the scene
    // it stays pending, and where none matches, the index below decides.
    for (int i = 0; !m_ilsRunwayIdent.empty() && i < int(ends.size()); ++i)            // "RW27L" asks for 27L
        if (m_ilsRunwayIdent.find(ends[size_t(i)]->runwayIdent) != std::string::npos) {
            m_ilsRunwayIdent.clear();
            m_ilsIndex = i;
            m_currentIls = ends[size_t(i)];
        }
    // The index may come from an airport with more ends: 5 is too much for one with two, so it
    // starts again at 0.
    if (m_ilsIndex >= int(ends.size())) m_ilsIndex = 0;
    return ends[size_t(m_ilsIndex)];
}
bool RW_NavigationManager::NextILS() {
    const std::string airport = TargetAirport();
    const int count = airport.empty() ? 0 : int(RW_ILS::OfAirport(airport).size());
    if (!count) return false;
    // A pending wish would otherwise set the index back in CurrentILS. With four ends the index
    // goes 1, 2, 3, 0, and the last step returns false.
    m_ilsRunwayIdent.clear();
    m_ilsIndex = m_ilsIndex < count - 1 ? m_ilsIndex + 1 : 0;
    return m_ilsIndex > 0;
}

void RW_NavigationManager::UpdateEvery() {
    auto& world = RW_WorldManager::instance;
    if (!m_currentWaypoint && !m_currentIdent.empty()) {
        std::shared_ptr<RW_Waypoint> known;
        if (world) for (auto& waypoint : world->Waypoints) if (!known && waypoint->Ident == m_currentIdent) known = waypoint;
        // SetWaypoint runs a whole update itself, so nothing may follow here. Where the ident is
        // unknown or there is no world, it is forgotten and the search isn't repeated.
        if (known) return SetWaypoint(known);
        m_currentIdent.clear();
    }
    RW_NavigationState& state = NavigationState;
    state.VAngle = state.HAngle = state.Distance = state.Heading = 0;
    state.Orientation = state.Position = Vec3(0);
    state.IsAirport = m_currentWaypoint && m_currentWaypoint->isAirport();
    state.Ident = m_currentWaypoint ? m_currentWaypoint->Ident : "";
    state.Description = !m_currentWaypoint || state.IsAirport ? state.Ident : m_currentWaypoint->Description() + ("\n" + state.Ident);
    if (!m_currentWaypoint) state.isInRange = false;
    else if (world && world->CurrentCoord) {
        state.Position = world->WorldPositionFromCoords(*m_currentWaypoint);
        state.Distance = *world->CurrentCoord - *m_currentWaypoint;
        state.Heading = RW_Coordinate::TargetHeading(*world->CurrentCoord, *m_currentWaypoint);
    }
    OnUpdate();
}

// Without a runway's signal one keeps to the height of the way; off the way to that of the next point, where it has one.
void RW_NavigationManager::FollowPath() {
    NavigationState.isInRange = NavigationState.isAlignedForLanding = false;
    auto& flight = WorldFlight::Active;
    if (!m_currentWaypoint || customAltitudeTarget || !flight || !flight->Aircraft()) return;
    const float here = flight->Aircraft()->Position().y;
    const auto* point = dynamic_cast<const RW_FlightPoint*>(m_currentWaypoint.get());
    // Altitude() less here is the offset between altitude and scene height. At altitude 1500 and
    // scene height 1200, a path at 1000 gives 1300; with neither path nor point height, the
    // present altitude is kept.
    NavigationState.targetAltitude = flight->Altitude() +
        flight->PathHeight().value_or(point && point->Altitude > 0 ? point->Altitude : here) - here;
}

void RW_NavigationManager::OnUpdate() {
    RW_NavigationState& state = NavigationState;
    const Ref<RW_ILS> ils = CurrentILS();
    state.isILSAvailable = bool(ils);
    if (!ils) return FollowPath();
    const Vec3 angles = ToEuler(ils->node->Rotation());
    if (AccurateILSCalculator) {
        state.Description = "Runway " + ils->runwayIdent + "\n" + m_currentIdent;
        // The node has to stand in place before Calculate reads its view: 10 m above the
        // threshold, turned half round to face arrivals and tilted by 3.5 degrees.
        AccurateILSCalculator->node->SetPosition(ils->node->Position() + Vec3(0, 10, 0));
        AccurateILSCalculator->node->SetRotation(FromEuler(angles + Vec3(-3.5f, 180, 0)));
        state.Orientation = angles;
        return AccurateILSCalculator->Calculate(state);
    }
    auto& flight = WorldFlight::Active;
    // Without a calculator the angles come in degrees, from the way to the threshold. Where there
    // is no airplane, it is measured from the scene's origin.
    const Vec3 way = ils->node->Position() - (flight && flight->Aircraft() ? flight->Aircraft()->Position() : Vec3(0));
    const float flat = std::hypot(way.x, way.z);
    // Right above or on the threshold there is no flat way to measure against, and the angle is 0.
    state.VAngle = flat * glm::length(way) < 1e-15f ? 0 : Degrees(std::atan2(std::abs(way.y), flat));
    state.HAngle = WrapAngle(angles.y - Degrees(std::atan2(way.x, way.z)));
}

}  // namespace game
