#include "flight/steps/navigation_steps.h"

#include "aircraft/state_manager.h"
#include "flight/controls/gui_compass_target.h"
#include "world/navigation/rw_navigation_manager.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

bool LevelStep_AlignNextFlightPoint::isAccomplished() {
    return std::abs(WrapAngle(Plane().node->LocalEuler().y - Navigation().NavigationState.Heading)) <= m_tollerance;
}

// ---- To and from a place ----------------------------------------------------------------------------------------------------------------
static float DistanceTo(const RW_Coordinate& place) { return *RW_WorldManager::instance->CurrentCoord - place; }

LevelStep_FlyTo::LevelStep_FlyTo(Message message, const RW_Coordinate& target, float distance, bool messagesEnabled)
    : LevelStep(std::move(message)), m_target(target), m_distance(distance), m_messagesEnabled(messagesEnabled),
      m_headingControl(TextMessagePool::Of(20, {"msg_flyto_sol_a", "msg_flyto_sol_b", "msg_flyto_sol_c"})) {}
void LevelStep_FlyTo::checkForOtherSolicitMessage() {
    if (m_messagesEnabled && !GUI_Compass_Target::hasCorrectHeading()) m_headingControl->ShowIfCan();
}
bool LevelStep_FlyTo::isAccomplished() { return DistanceTo(m_target) < m_distance; }

LevelStep_FlyFrom::LevelStep_FlyFrom(Message message, const RW_Coordinate& target, float distance, bool sollecit)
    : LevelStep(std::move(message)), m_target(target), m_distance(distance), m_sollecit(sollecit),
      m_headingControl(TextMessagePool::Of(20, {"msg_flyfrom_sol_a", "msg_flyfrom_sol_b", "msg_flyfrom_sol_c"})) {}
void LevelStep_FlyFrom::checkForOtherSolicitMessage() {
    if (m_sollecit && !GUI_Compass_Target::hasCorrectHeadingToEscape()) m_headingControl->ShowIfCan();
}
bool LevelStep_FlyFrom::isAccomplished() { return DistanceTo(m_target) > m_distance; }

void LevelStep_ReachNextFlightPointDistance::Init() {
    LevelStep::Init();
    if (m_wanted == Reach::Either) m_way = Navigation().NavigationState.Distance < m_meterDistanceToReach ? Reach::Rising : Reach::Falling;
}
bool LevelStep_ReachNextFlightPointDistance::isAccomplished() {
    const float distance = Navigation().NavigationState.Distance;
    return m_way == Reach::Rising ? distance >= m_meterDistanceToReach : distance <= m_meterDistanceToReach;
}
bool LevelStep_ReachAirportRunwayDistance::isAccomplished() {
    return Navigation().NavigationState.IsAirport && LevelStep_ReachNextFlightPointDistance::isAccomplished();
}

// ---- Landing ----------------------------------------------------------------------------------------------------------------------------
bool LevelStep_QrAlignForLanding::isAccomplished() {
    return State().missionTargetSelected && Navigation().NavigationState.isAlignedForLanding;
}

LevelStep_QrLandingAirbaseTutorial::LevelStep_QrLandingAirbaseTutorial(Message message, std::string target)
    : LevelStep_QrLandingAirbaseTutorial(std::move(message), std::move(target), !(RW_Main::Activity && RW_Main::Activity->isExam())) {}
LevelStep_QrLandingAirbaseTutorial::LevelStep_QrLandingAirbaseTutorial(Message message, std::string target, bool hints)
    : LevelStep(std::move(message)), m_target(std::move(target)), m_correctionHintsSollecit(hints) {
    auto hint = [](float gap, std::initializer_list<const char*> names) {
        std::vector<std::string> keys;
        for (auto* name : names) keys.push_back(std::string("msg_mss_00_landing_sol_") + name);
        return TextMessagePool::Of(gap, keys);
    };
    m_lowSpeed = hint(15, {"lowspeed"});
    m_tooSpeed = hint(15, {"toospeed"});
    m_lowAlt = hint(15, {"lowalt"});
    m_tooAlt = hint(15, {"tooalt"});
    m_inLine = hint(35, {"ok"});
    m_noILS = hint(35, {"noILS"});
    m_tooVSpeed = hint(25, {"toovspeed", "toovspeed_a"});
}
void LevelStep_QrLandingAirbaseTutorial::checkForOtherSolicitMessage() {
    if (!m_correctionHintsSollecit) return;
    const RW_NavigationState& to = Navigation().NavigationState;
    const StateManager& now = State();
    if (to.isAlignedForLanding && to.isInRange && now.missionTargetSelected) {
        const float speed = to.targetSpeed - now.Speed(), altitude = to.targetAltitude - now.Altitude;
        (speed > 20 ? m_lowSpeed : speed < -20 ? m_tooSpeed : altitude > 150 ? m_lowAlt : altitude < -150 ? m_tooAlt
            : m_inLine)->ShowIfCan();
    } else if (!to.isAlignedForLanding) m_noILS->ShowIfCan();
    if (now.VerticalSpeed < -30.48f) m_tooVSpeed->ShowIfCan();
}
bool LevelStep_QrLandingAirbaseTutorial::isAccomplished() {
    const eAereoState state = Plane().Stato;
    if ((state == eAereoState::ATERRA || state == eAereoState::ATTERRATO) && Plane().AtterratoIn == m_target) m_isStepAccomplished = true;
    return m_isStepAccomplished;
}
bool LevelStep_QrLandingStopTutorial::isAccomplished() {
    if (Plane().Stands() && Plane().AtterratoIn == m_target) m_isStepAccomplished = true;
    return m_isStepAccomplished;
}

}  // namespace game
