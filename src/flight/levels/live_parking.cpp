// The last metres: into the box at the gate, and engines off.
#include "app/texts/localization.h"
#include "flight/cameras/camera_smooth.h"
#include "flight/controls/single_control_manager.h"
#include "flight/ground/taxiway_manager.h"
#include "flight/overlay/gui_message.h"
#include "flight/levels/level_live_base.h"
#include "flight/overlay/manager.h"
#include "flight/levels/park_target_script.h"
#include "flight/levels/parking_camera_script.h"
#include "flight/overlay/text_message_entity.h"
#include "world/flights/tutorial_configs.h"
#include "world/rw_main.h"

namespace game {

using Tutorial = TutorialConfigs::Tutorial;
static float Ahead(const Node& of, const Node& point) { return (glm::inverse(of.Rotation()) * (point.Position() - of.Position())).z; }

float Level_LiveBase::NoseOffset() const {
    auto nose = ActiveAircraft->parkingCameraScript;
    return nose ? Ahead(*ActiveAircraft->node, *nose->node) : 0;
}
// With the nose in the box, the door stands at the gate.
void Level_LiveBase::AddParkingTarget() {
    m_parkingCameraOffset = NoseOffset();
    const auto& doors = ActiveAircraft->doorTargets;
    const float door = doors.empty() || !doors.front() ? m_parkingCameraOffset : Ahead(*ActiveAircraft->node, *doors.front());
    m_parkingTargetDirection = LockedGate->Rotation * Vec3(0, 0, 1);
    m_parkingTargetPosition = LockedGate->Position + m_parkingTargetDirection * (m_parkingCameraOffset - door);
    m_parkingTime = 0;
    if (!FindTemplate("Scene/ParkTarget")) return;
    m_parkTargetScript = &Instantiate<ParkTargetScript>("Scene/ParkTarget");
    m_parkTargetScript->Init(m_parkingTargetPosition, PARKING_TARGET_POSITION_TOLERANCE, m_parkingTargetDirection);
}

void Level_LiveBase::start_PARKING() {
    marks.Gate = 0;
    marks.Engines = 0;
    ShowParking("msg_parking_place_aircraft");
    views.CameraSmooth->AngleYOffset = 0.3f;
    Manager::instance->HideSkipButton();
}
void Level_LiveBase::ShowParking(const char* key) {
    auto overlay = ActiveAircraft->parkingCameraScript;
    if (!overlay) return;
    if (!overlay->IsShown()) {
        overlay->Show(true);
        TextMessageEntity::Hide();
    }
    TellParking(key);
}
void Level_LiveBase::TellParking(const char* key) {
    if (auto overlay = ActiveAircraft->parkingCameraScript) overlay->DisplayMessage(Localization::Get(key));
}

void Level_LiveBase::CheckParking() {
    Aircraft& plane = *ActiveAircraft;
    if (plane.Stato == eAereoState::PARCHEGGIATO) return;                // the time was up
    const Vec3 nose = plane.node->Position() + plane.node->Forward() * m_parkingCameraOffset, off = nose - m_parkingTargetPosition;
    const float distance = glm::length(Vec2(off.x, off.z)), speed = plane.Velocita / Knot;
    const bool inBox = distance <= PARKING_TARGET_POSITION_TOLERANCE;
    const bool past = !inBox && off.x * m_parkingTargetDirection.x + off.z * m_parkingTargetDirection.z > 0;
    const bool aligned = glm::dot(m_parkingTargetDirection, plane.node->Forward()) >= PARKING_TARGET_DIRECTION_TOLERANCE;
    const bool stands = speed <= PARKING_STATIONARY_SPEED;
    const bool enginesOff = std::ranges::none_of(
        plane.goEngineManager->engines, [](auto& e) { return e->CurrentEngineState() == Engine::EngineState::Started; });
    const float left = m_parkingTimeLimit - m_parkingTime;
    if (auto overlay = plane.parkingCameraScript)
        overlay->DisplayData(distance, inBox, PARKING_SUGGESTED_SPEED, speed, left, PARKING_TIME_FIRST_ALERT, PARKING_TIME_SECOND_ALERT);
    if (m_parkTargetScript) m_parkTargetScript->SetReached(inBox);

    if (left < 0) {
        const bool nearly = inBox && aligned && speed <= PARKING_SUGGESTED_SPEED;
        marks.Gate.Grade(nearly ? 0.5f : 0, "cost_gate_late");
        marks.Engines.Grade(0, "cost_gate_late");
        TellParking(nearly ? "msg_parking_timout_parking_partially_completed" : "msg_parking_timout_parking_not_completed");
        if (nearly && m_parkTargetScript) m_parkTargetScript->DisableBox();
        Manager::instance->AirplaneControls->SetActive(false);
        plane.Stato = eAereoState::PARCHEGGIATO;
        return;
    }
    if ((inBox && aligned && stands) || (past && stands)) {
        if (enginesOff) return Parked(inBox);
        if (!plane.RigidBody->frozen) {
            if (inBox) TellParking("msg_parking_position_reached");
            After(2, &Level_LiveBase::HideParkingCamera);
            plane.RigidBody->frozen = true;
        }
        // Who switches off one after the other isn't late: the last one still turns for some seconds.
        const bool isAtIt = std::ranges::any_of(plane.goEngineManager->engines, [](auto& engine) {
            return engine->CurrentEngineState() == Engine::EngineState::Off && engine->currentRotation > engine->minRPM / 20;
        });
        if (!isAtIt) m_engineAlertTime += Time::dt;
        if (Teaches(Tutorial::LANDING_COMPLETE) || (inBox && !Knows(Tutorial::LANDING_COMPLETE))) return;
        return RemindOfEngines("msg_parking_turnoff_motors_alert1", "msg_parking_turnoff_motors_alert2");
    }
    // Who is just learning it may take as long as the lesson does: without time left nobody could switch the engines off.
    if (!Teaches(Tutorial::LANDING_COMPLETE)) m_parkingTime += Time::dt;
    if (inBox) TellParking(aligned ? "msg_parking_stop_aircraft" : "msg_parking_align_aircraft");
    else if (past) TellParking("msg_parking_position_exceeded");
    else if (left <= PARKING_TIME_FIRST_ALERT) ShowParking("msg_parking_timeout_alert");
    else if (speed > PARKING_SUGGESTED_SPEED) TellParking("msg_parking_reduce_speed");
    else ShowParking("msg_parking_place_aircraft");
}

void Level_LiveBase::Parked(bool inBox) {
    marks.Gate.Grade(inBox, "cost_gate_missed");
    marks.Engines.Grade(EngineScore(), "cost_engines_late");
    StopPointingAtEngines();
    m_status = Status::PARKED;
    if (m_parkTargetScript) m_parkTargetScript->DisableBox();
    TextMessageEntity::Hide();
    if (auto box = Manager::instance->GUIMessage) box->node->SetActive(false);
    m_engineAlertTime = 0;
    m_engineAlert1Enabled = m_engineAlert2Enabled = false;
    if (inBox) {
        ActiveAircraft->ControlsDisabled = true;
        After(RW_Main::Activity->isExam() ? 5 : 1, &Level_LiveBase::ShowEndParkingAnimation);
    } else {
        Manager::instance->AirplaneControls->SetActive(false);
        ActiveAircraft->Stato = eAereoState::PARCHEGGIATO;
    }
}

void Level_LiveBase::HideParkingCamera() {
    auto overlay = ActiveAircraft->parkingCameraScript;
    const bool stands = ActiveAircraft->RigidBody->frozen;               // not once time has run back
    if (m_status != Status::PARKING || !stands || (overlay && !overlay->IsShown())) return;
    m_parkingTime = m_engineAlertTime = 0;
    m_engineAlert1Enabled = m_engineAlert2Enabled = false;
    if (overlay) overlay->Show(false);
    if (m_parkTargetScript) m_parkTargetScript->DisableBox();
    if (!Teaches(Tutorial::LANDING_COMPLETE)) Say("msg_parking_turnoff_motors");
}

// The jet bridge comes to the door; a tap ends the flight at once.
void Level_LiveBase::ShowEndParkingAnimation() {
    endParkingAnimation = true;
    if (auto overlay = ActiveAircraft->parkingCameraScript) overlay->Show(false);
    Manager::instance->showPanelSelector(false, false);
    panels.SetCurrentPanelIndex(0);
    panels.HideAll();
    Manager::instance->SetActiveInGameUI(false);
    views.ActiveCockpit(false);
    ShowBackgroundButton([this] {
        endtimeLeft = 0.3f;
        ActiveAircraft->Stato = eAereoState::PARCHEGGIATO;
    });
    auto door = TaxiwayManager::instance
                    ? TaxiwayManager::instance->ExtendArm(ActiveAircraft->doorTargets, LockedGate, {this, &Level_LiveBase::OnBridgeArrived})
                    : Ref<Node>();
    ShowParkingCamera(door ? door : ActiveAircraft->node);
    After(door ? kLongestBridge : 4, &Level_LiveBase::OnBridgeArrived);  // also without a bridge, or one that never comes
}
void Level_LiveBase::OnBridgeArrived() { ActiveAircraft->Stato = eAereoState::PARCHEGGIATO; }

}  // namespace game
