#include "flight/steps/flow_steps.h"

#include "aircraft/collisione.h"
#include "aircraft/state_manager.h"
#include "app/background_music_manager.h"
#include "flight/base_level.h"
#include "flight/cameras/camera_touch.h"
#include "flight/cameras/level_views.h"
#include "flight/controls/gui_alarm_manager.h"
#include "flight/controls/input_manager.h"
#include "flight/steps/cargo_bay.h"
#include "world/navigation/rw_navigation_manager.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

void LevelStep_Success::Init() {
    if (auto alarms = GUI_Alarm_Manager::instance) alarms->alarmMusicEnabled = false;
    BackgroundMusicManager::FadeToMusic(1);
    Flight().DisableTimer();
    LevelStep::Init();
}

void LevelStep_Gate::Init() {
    LevelStep::Init();
    Gate::Passed.Add(this, &LevelStep_Gate::OnPassed);
}
void LevelStep_Gate::Stop() {
    Gate::Passed.Remove(this, &LevelStep_Gate::OnPassed);
    LevelStep::Stop();
}
void LevelStep_Gate::OnPassed(Node& gate) { if (TargetGO == &gate) Pass(); }

LevelStep_LookAt::LevelStep_LookAt(Lookable lookAt) : m_reset(lookAt == Lookable::Reset) {
    if (lookAt == Lookable::Motor) {
        m_x = -0.95f;
        m_y = 1.65f;
        m_z = -0.5f;
    }
    if (lookAt == Lookable::Up) {
        m_x = -0.1f;
        m_y = -1.65f;
        m_z = -0.5f;
    }
}
void LevelStep_LookAt::Init() {
    auto look = Flight().views.touchCamera;
    if (!m_reset) Hands().SetViewBase();
    if (!look) return;
    look->ForcePanAndZoom = !m_reset;                  // else it would glide back at once
    look->ForcedPanAngle = {m_x, m_y};
    look->ForcedZoom = m_z;
    if (m_reset) look->Reset();
}

void LevelStep_DropCargo::Init() {
    auto bay = Plane().node->GetBelow<CargoBay>();
    if (!bay) return;
    BaseLevel& level = Flight();
    const int view = level.views.CameraView;
    Master::GameState = eGameState::ANIMATION;
    level.views.SetView(0);
    level.views.ActiveCockpit(false);
    bay->DropCargo(*Plane().node, level.views.currentMainCamera, {&level, [&level, view] {
        if (Master::GameState != eGameState::ANIMATION) return;          // the flight was lost meanwhile
        Master::GameState = eGameState::PLAYING;
        level.views.SetView(view);
        level.views.ActiveCockpit(true);
    }});
}

void LevelStep_ChangeSpeedLabel::Init() {
    LevelStep::Init();
    auto& shown = Navigation().NavigationState;
    const std::string label = GetLabel();
    shown.CSpeedValue = GetValue();
    shown.CSpeedLabel = label;
}
std::string LevelStep_ChangeSpeedLabel::GetLabel() const {
    switch (m_type) {
        case SpeedType::Vr: return StateManager::VR;
        case SpeedType::Vr2: return StateManager::V2;
        case SpeedType::Vr1: return StateManager::V1;
        default: return Navigation().NavigationState.CSpeedLabel;
    }
}
float LevelStep_ChangeSpeedLabel::GetValue() const {
    const RW_Aircraft& type = *Flight().AircraftModel;
    switch (m_type) {
        case SpeedType::Custom: return m_customValue;
        case SpeedType::Vr: return type.takeoffSpeed;
        case SpeedType::Vr2: return type.safetyTakeoffSpeed;
        case SpeedType::Vr1: return type.decisionSpeed;
    }
    return Navigation().NavigationState.CSpeedValue;
}

void LevelStep_WaitNextFlightPointSafeDistance::Init() {
    LevelStep::Init();
    const RW_Flight& flight = *RW_Main::Flight;
    const int last = int(flight.FlightPath.size()) - 1;
    if (last < 0) return;
    const int next = glm::clamp(flight.NextFlightPointIndex, 0, last), before = std::max(next - 1, 0);
    const RW_WorldManager& world = *RW_WorldManager::instance;
    auto place = [&](int i) { return world.WorldPositionFromCoords(flight.FlightPath[size_t(i)]); };
    Vec3 from = place(before), at = Plane().node->Position();
    if (before == 0 && RW_Main::Activity && RW_FlightActivityEnum::IsTakeoff(RW_Main::Activity->Type))
        for (auto& runway : RW_ILS::AllILSs)
            if (runway && runway->runwayIdent == flight.AssignedTakeoffRunway()) {
                from = runway->node->Position();
                break;
            }
    at.y = from.y = 0;
    const bool nearer = glm::distance(at, place(next)) < glm::distance(at, from);
    m_flightPointIndexToReach = std::min(nearer ? next + 1 : next, last);
}
bool LevelStep_WaitNextFlightPointSafeDistance::isAccomplished() {
    m_timeLimit -= Time::dt;
    return m_timeLimit <= 0 || RW_Main::Flight->NextFlightPointIndex >= m_flightPointIndexToReach;
}

}  // namespace game
