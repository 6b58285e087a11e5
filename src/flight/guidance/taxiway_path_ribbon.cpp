#include "flight/guidance/taxiway_path_ribbon.h"

#include "aircraft/state_manager.h"
#include "app/texts/localization.h"
#include "backend/titledata/datasets.h"
#include "flight/base_level.h"
#include "flight/flown.h"
#include "flight/scoring/level_marks.h"
#include "flight/traffic/cross_path.h"
#include "flight/traffic/taxi_drive.h"
#include "flight/ground/taxiway_manager.h"
#include "flight/overlay/text_message_entity.h"
#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(TaxiwayPathRibbon, GuidanceRibbon)

static void Say(const char* key) {
    TextMessageEntity::CreateLocalized(key, {.character = TextMessageEntity::Character::CoPilot, .hideAtEnd = false})->Show();
}

void TaxiwayPathRibbon::Take(float points, const char* why) {
    const bool whole = RW_Main::Activity->Type == RW_FlightActivityType::FLIGHT_COMPLETE && RW_Main::Activity->isOnTwoHub();
    FlownLevel()->marks.TaxiwayPath.Lose(whole ? points / 2 : points, why);
}

void TaxiwayPathRibbon::Show(std::vector<Vec3> points, int firstIndex) {
    Hidden();
    if (const auto titles = Datasets::current()) {
        m_firstIdleAlertTime = float(titles->configData.FirstIdleAlertTime);
        m_secondIdleAlertTime = float(titles->configData.SecondIdleAlertTime);
    }
    WatchCrossings();
    Start(std::move(points), firstIndex);
}

void TaxiwayPathRibbon::Hidden() {
    m_idleTime = 0;
    m_firstIdleAlertEnabled = m_secondIdleAlertEnabled = false;
    CancelCall(&TaxiwayPathRibbon::HideBehindHim);
}

// ---- Onto the runway --------------------------------------------------------------------------------------------------------------------
void TaxiwayPathRibbon::ShowEnd(std::vector<Vec3> points) {
    Hide();
    Build(std::move(points));
    Rebuild();
    GuidanceRibbon::Show(true, true);
    Every(1, 1, &TaxiwayPathRibbon::HideBehindHim);
}
void TaxiwayPathRibbon::HideBehindHim() {
    constexpr float rolls = 50 * Knot, away = 100;     // metres
    const Aircraft& plane = *FlownLevel()->ActiveAircraft;
    if (plane.Flies() || plane.Velocita > rolls || way.Nearest(plane.node->Position()).distance > away) Hide();
}

// Straight on to the middle of the runway, and a little way along it.
void TaxiwayPathRibbon::LeadOntoRunway() {
    constexpr float along = 250;                       // metres
    const auto runway = RunwayToTakeOff(Flight());
    if (way.points.size() < 2 || !runway) return;

    const Vec3 from = way.points[way.points.size() - 2], hold = way.points.back(), ahead = runway->node->Forward();
    const Vec3 aside = glm::normalize(Vec3(ahead.z, 0, -ahead.x)), in = glm::normalize(hold - from);
    const float distance = glm::dot(runway->node->Position() - hold, aside), across = glm::dot(in, aside);
    const bool leadsThere = distance * across > 0 && std::abs(across) > 0.3f;            // else the shortest way
    Vec3 middle = hold + (leadsThere ? in * (distance / across) : aside * distance);
    middle.y = hold.y;
    ShowEnd({from, hold, middle, middle + Vec3(ahead.x, 0, ahead.z) * along});
}

void TaxiwayPathRibbon::Check() {
    const Vec3 at = StateManager::ActiveStateManager->AircraftPosition;
    const auto place = way.Nearest(at, m_limit);
    const bool exam = RW_Main::Activity->isExam(), onWay = place.segment >= 0;
    if (onWay) {
        distanceFromPath = place.distance;
        currentRun = place.run;
        nextPoint = indexOffset + way.LastBefore(currentRun + m_advance) + 1;
        if (way.InLastSegment(place) && glm::distance(at, way.curvedPoints.back()) < 80) accomplished = true;
        CameBack();
    } else {
        distanceFromPath = m_limit;
        if (StayedAway({4, 12, 20, 60})) {
            constexpr float points[] = {0, 0.1f, 0.2f, 0.5f, 0};
            Take(points[alertLevel], "cost_off_line");
            if (alertLevel == 4) return FlownLevel()->GameOver(Localization::Get("mission_fail_lefttaxiway"));
        }
        if (!exam) ShowAlert("gen_taxiwaypath_alert");
    }
    GuidanceRibbon::Show(true, onWay);
    if (!exam) CheckIdle();
    CheckCrossing();
}

void TaxiwayPathRibbon::CheckIdle() {
    constexpr float idle = 2 * Knot;
    const Aircraft& plane = *FlownLevel()->ActiveAircraft;
    // Whoever waits for others, or still starts his engines, isn't idle.
    const bool mayRoll = !HasToWait() && std::ranges::any_of(plane.goEngineManager->engines, [](auto& e) {
        return e->CurrentEngineState() == Engine::EngineState::Started;
    });
    if (!mayRoll || plane.Velocita >= idle) {
        m_idleTime = 0;
        if (m_firstIdleAlertEnabled || m_secondIdleAlertEnabled) TextMessageEntity::Hide();
        m_firstIdleAlertEnabled = m_secondIdleAlertEnabled = false;
        return;
    }
    if (!m_secondIdleAlertEnabled && m_idleTime >= m_secondIdleAlertTime) {
        Take(0.25f, "cost_stood");
        Say("msg_idle_second_alert");
        m_firstIdleAlertEnabled = false;
        m_secondIdleAlertEnabled = true;
    } else if (!m_secondIdleAlertEnabled && !m_firstIdleAlertEnabled && m_idleTime >= m_firstIdleAlertTime) {
        Take(0.5f, "cost_stood");
        Say("msg_idle_first_alert");
        m_firstIdleAlertEnabled = true;
    }
    m_idleTime += 1;
}

float TaxiwayPathRibbon::GetPathLengthToNearestPoint(Vec3 endPoint) const {
    if (way.curvedPoints.empty()) return LogError("curvedPoints is null, hide has been called"), 0;
    const auto place = way.Nearest(endPoint);
    if (place.segment < 0) LogError("min distance not found!");
    return place.segment < 0 ? 0 : place.run;
}
Vec3 TaxiwayPathRibbon::GetPointOnPath(float lengthFromStart, Vec3& dir) const {
    if (way.curvedPoints.size() < 2) LogError("TaxiwayPathRibbon curvedLenghts or curvedPoints  is null");
    return way.At(lengthFromStart, dir);
}

// ---- Others, who go first ---------------------------------------------------------------------------------------------------------------
static float SideOf(const CrossPathAINav& airplane) {
    const Node& other = *airplane.AircraftTransform();
    return glm::dot(FlownLevel()->ActiveAircraft->node->Position() - other.Position(), other.Right()) >= 0 ? 1 : -1;
}
void TaxiwayPathRibbon::WatchCrossings() {
    auto crossings = TaxiwayManager::instance ? TaxiwayManager::instance->crossPathManager() : Ref<CrossPathManager>();
    if (!crossings) return;
    crossings->OnAircraftStart.Add(this, &TaxiwayPathRibbon::HandleAircraftStart);
    crossings->OnAircraftOnCrossPoint.Add(this, &TaxiwayPathRibbon::HandleAircraftCrossPoint);
}
void TaxiwayPathRibbon::HandleAircraftStart(CrossPathAINav& airplane) {
    if (auto crossings = TaxiwayManager::instance->crossPathManager())
        crossings->OnAircraftStart.Remove(this, &TaxiwayPathRibbon::HandleAircraftStart);
    m_airplaneCross = &airplane;
    m_xRelativePosition = SideOf(airplane);
}
void TaxiwayPathRibbon::HandleAircraftCrossPoint(CrossPathAINav&) {
    if (auto crossings = TaxiwayManager::instance->crossPathManager())
        crossings->OnAircraftOnCrossPoint.Remove(this, &TaxiwayPathRibbon::HandleAircraftCrossPoint);
    m_airplaneCross = nullptr;
}
bool TaxiwayPathRibbon::HasToWait() const { return waitsForTower || m_airplaneCross || TaxiDrive::BlocksPlayer(); }
void TaxiwayPathRibbon::CheckCrossing() {
    if (!m_airplaneCross || !m_airplaneCross->AircraftTransform() || SideOf(*m_airplaneCross) == m_xRelativePosition) return;
    TextMessageEntity::CreateLocalized("msg_crosspath_failed", {.character = TextMessageEntity::Character::Tower, .duration = 5})->Show();
    std::exchange(m_airplaneCross, nullptr)->Stop();
    Take(0.1f, "cost_crossed");
}

}  // namespace game
