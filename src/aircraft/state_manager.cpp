#include "aircraft/state_manager.h"
#include "aircraft/aircraft.h"
#include "app/master.h"
#include "world/navigation/rw_navigation_manager.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(StateManager)

void StateManager::OnFixedUpdate() {
    if (Master::Paused() || (Master::GameState != eGameState::PLAYING && Master::GameState != eGameState::ANIMATION)) return;
    if (Aircraft::Active) SetAircraft();
}
// It stands still over hills, and means the same as the heights of the way.
static float HeightOf(const Aircraft& plane) {
    const auto& flight = RW_Main::Flight;
    const auto& world = RW_WorldManager::instance;
    const bool counts = plane.Flies() && flight && world && world->CurrentCoord;
    return counts ? plane.node->Position().y - flight->GroundLevel(*world->CurrentCoord) : plane.Altitude;
}
void StateManager::SetAircraft() {
    const Aircraft& a = *Aircraft::Active;
    const Vec3 at = a.node->Position();
    const Quat turned = a.node->Rotation();
    const float dt = Time::dt;
    if (!std::exchange(m_lastAircraftPositionReadAlmostOneTime, true)) LastVelocity = a.Velocity;
    else distanceFlied += glm::distance(lastAircraftPosition, at);
    AircraftPosition = lastAircraftPosition = at;
    AircraftEulerAngles = ToEuler(turned);
    SetSpeed(a.Velocita);
    Altitude = HeightOf(a);
    AccelerationSelf = glm::inverse(turned) * ((a.Velocity - LastVelocity) / dt);
    LastVelocity = a.Velocity;

    if (m_timeComfort > 1) {
        Comfort = Clamp01(m_comfort);
        m_timeComfort = m_comfort = 0;
    } else {
        auto within = [up = AccelerationSelf.y](float low, float high) { return up >= low && up <= high; };
        const float bank = std::abs(WrapAngle(AircraftEulerAngles.z));
        m_comfort += ((within(-20, 30) ? 1 : within(-30, 40) ? 0.5f : 0) - (bank > 75 ? 1 : bank > 60 ? 0.4f : 0)) * dt;
        m_timeComfort += dt;
    }
    VerticalSpeed = a.VerticalSpeed;
    DeltaSpeed = a.DeltaSpeed;

    auto strain = [&](float from, float most) { return Clamp01((Speed() - from) / most); };
    StructureTension = a.Flies() ? strain(a.warningSpeed, a.limitSpeed) : 0;
    GroundStructureTension = a.Stato == eAereoState::ATERRA ? strain(a.groundWarningSpeed, a.groundLimitSpeed) : 0;
    FuelLeft = a.FuelLeft;
}
Vec3 StateManager::getAircraftWorldPosition() const {
    const auto& world = RW_WorldManager::instance;
    return world && world->CurrentCoord ? world->WorldPositionFromCoords(*world->CurrentCoord, AircraftPosition.y) : AircraftPosition;
}
static void LeadTo(const std::shared_ptr<RW_FlightPoint>& target) {
    if (auto navigation = RW_NavigationManager::instance) navigation->SetTarget(target);
}
void StateManager::SetMissionTarget(std::shared_ptr<RW_FlightPoint> target) {
    MissionTarget = std::move(target);
    if (missionTargetSelected) LeadTo(MissionTarget);
}
bool StateManager::SwitchMissionCustom() {
    missionTargetSelected = !missionTargetSelected;
    LeadTo(missionTargetSelected ? MissionTarget : CustomTarget);
    return missionTargetSelected;
}
float StateManager::DistanceForMissionPoint() const {
    return MissionReferencePoint ? glm::distance(AircraftPosition, MissionReferencePoint->Position()) : 0;
}

}  // namespace game
