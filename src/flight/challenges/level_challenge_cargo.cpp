#include "flight/challenges/level_challenge_cargo.h"

#include "aircraft/state_manager.h"
#include "aircraft/systems/damages_manager.h"
#include "app/texts/localization.h"
#include "flight/guidance/hud_pins.h"
#include "flight/levels/live_steps.h"
#include "flight/overlay/manager.h"
#include "flight/scoring/score_manager.h"
#include "flight/steps/cargo_bay.h"
#include "flight/steps/flow_steps.h"
#include "flight/steps/navigation_steps.h"
#include "world/flights/event_task_model.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(CargoComfort, LevelComfort)
COMPONENT(Level_ChallengeCargo, Level_ChallengeBase)

static RW_Coordinate Place(Vec3 dropPoint) { return {dropPoint.y, dropPoint.x}; }

const TaskCargoData* Level_ChallengeCargo::Task() const {
    const auto& task = RW_Main::Activity->EventTaskModel;
    return task && task->Cargo && task->Cargo->DropPoints.size() > 1 ? task->Cargo.get() : nullptr;
}

void Level_ChallengeCargo::OnCreate() {
    if (auto* task = Task()) {                         // there the world is loaded
        RW_Flight& flight = *RW_Main::Flight;
        flight.Latitude = task->DropPoints[0].x;
        flight.Longitude = task->DropPoints[0].y;
        flight.altitude = task->DropPoints[0].z * Foot;
    }
    Level_ChallengeBase::OnCreate();
    if (guiChallenger) guiChallenger->node->SetActive(false);
    const auto& task = RW_Main::Activity->EventTaskModel;
    m_isInsurance = task && isInsured && isInsured(std::to_string(task->Id));
}
void Level_ChallengeCargo::OnStart() {
    Level_ChallengeBase::OnStart();
    node->Add<CargoComfort>();
    if (!ActiveAircraft->node->Get<CargoBay>()) ActiveAircraft->node->Add<CargoBay>();
    if (auto* task = Task()) {
        ChallengeTimeLimit = float(task->Time);
        m_cargoViewModel->MaxCargo = int(task->DropPoints.size()) - 1;
        m_cargoViewModel->TimeLeft = TimeLeft();
    }
    RW_Main::Activity->IsLiveOpsEventFlightActivity = RW_Main::Activity->IsCargoActivity = true;
}

void Level_ChallengeCargo::setInitialPosition() {
    Level_ChallengeBase::setInitialPosition();
    auto* task = Task();
    if (!task) return;
    const Vec3 start = task->DropPoints[0];
    const RW_WorldManager& world = *RW_WorldManager::instance;
    // the scene is flat
    const Vec3 way = world.WorldPositionFromCoords(Place(task->DropPoints[1])) - world.WorldPositionFromCoords(Place(start));
    ActiveAircraft->SetPositionAndHeading(start.x, start.y, start.z * Foot, Degrees(std::atan2(way.x, way.z)));
    ActiveAircraft->RigidBody->velocity = ActiveAircraft->node->Forward() * StartSpeed;
}

void Level_ChallengeCargo::createFlightPointTargets() {
    RW_Flight& flight = *RW_Main::Flight;
    if (auto* task = Task()) {
        const auto& drops = task->DropPoints;
        if (flight.FlightPath.size() < drops.size()) flight.FlightPath.resize(drops.size());
        flight.NextFlightPointIndex = 1;
        for (size_t i = 1; i < drops.size(); ++i) {
            RW_FlightPoint& point = flight.FlightPath[i];
            point.Latitude = drops[i].x;
            point.Longitude = drops[i].y;
            point.Altitude = drops[i].z * Foot;
            point.IsProcedure = true;
        }
    }
    selectTarget(flight.NextFlightPointIndex);
    flight.RecalculareDistanceProgression();
    Level_ChallengeBase::createFlightPointTargets();
    flightPathRibbonVisible = false;
    RefreshFlightPath();
    if (!m_dropTarget && Manager::instance->CargoNavTemplate) {
        m_dropTarget = &Instantiate(*Manager::instance->CargoNavTemplate);
        if (auto pins = Manager::instance->ContainerHUDFlightPoint)
            Instantiate<HudPinDropPoint>("rworld/hudpins/DropPointHUDPin", pins.Get()).Initialize(m_dropTarget);
    }
    MoveMarker();
}
Vec3 Level_ChallengeCargo::GetDropPoint(const RW_FlightPoint& point) const {
    return RW_WorldManager::instance->WorldPositionFromCoords(point, 100);
}
void Level_ChallengeCargo::MoveMarker() { if (m_dropTarget && nextTarget) m_dropTarget->SetPosition(GetDropPoint(*nextTarget)); }
void Level_ChallengeCargo::WorldMoved(Vec3 delta) {
    Level_ChallengeBase::WorldMoved(delta);
    MoveMarker();
}
void Level_ChallengeCargo::CheckDistanceAndUpdate(float distance) {
    if (distance / NauticalMile < m_dropDistanceInMiles && selectTarget(nextTargetIndex + 1)) ShowNextFlightPointMessage();
}

void Level_ChallengeCargo::createLevelSteps() {
    auto add = [&](auto step) { script.Steps.push_back(std::move(step)); };
    if (auto* task = Task()) for (int i = 1; i < int(task->DropPoints.size()); ++i) {
        add(std::make_shared<LevelStep_SetWaypoint>(nullptr, i));
        add(std::make_shared<LevelStep_Do>([this] { MoveMarker(); }));
        add(std::make_shared<LevelStep_FlyTo>(nullptr, Place(task->DropPoints[size_t(i)]), m_dropDistanceInMiles * NauticalMile, false));
        add(std::make_shared<LevelStep_DropCargo>());
        add(std::make_shared<LevelStep_Do>([this] { ++m_cargoViewModel->DroppedCargo; }));
    }
    Wait(2);
    Measure<LevelStep_CargoSuccess>(0, m_cargoViewModel);
    Level_ChallengeBase::createLevelSteps();
}

bool Level_ChallengeCargo::HasMeasured() const {
    const CargoViewModel& cargo = *m_cargoViewModel;
    const bool isEmpty = cargo.MaxCargo > 0 && cargo.DroppedCargo == cargo.MaxCargo;
    return isEmpty || Level_ChallengeBase::HasMeasured();
}
void Level_ChallengeCargo::SetCurrentValue() {
    Level_ChallengeBase::SetCurrentValue();
    Manager::instance->UpdateCargoHud(*m_cargoViewModel);
}
void Level_ChallengeCargo::OnUpdate() {
    Level_ChallengeBase::OnUpdate();
    if (Master::Replay || !Started) return;
    const PlayerScore& score = *ScoreManager::Instance().PlayerScore;
    if (!m_isInsurance) m_cargoViewModel->Damage = 1 - (score.NormalizedRoll() + score.NormalizedAcceleration()) / 2;
    m_cargoViewModel->TimeLeft = std::max(TimeLeft(), 0);
    if (m_cargoViewModel->Damage >= 1 && Master::GameState == eGameState::PLAYING)
        GameOver(Localization::Get("cargo_event_activity_destroy_loads"));
}

}  // namespace game
