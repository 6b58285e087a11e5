#include "flight/challenges/challenge_levels.h"

#include "aircraft/state_manager.h"
#include "app/master.h"
#include "app/texts/localization.h"
#include "backend/titledata/challenge_data.h"
#include "flight/challenges/challenge_scene.h"
#include "flight/controls/input_manager.h"
#include "flight/guidance/flight_support.h"
#include "flight/steps/flow_steps.h"
#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(Level_ChallengeLanding, Level_ChallengeBase)
COMPONENT(Level_ChallengeHitPoint, Level_ChallengeLanding)
COMPONENT(Level_ChallengeShortLanding, Level_ChallengeLanding)
COMPONENT(Level_ChallengeFastLanding, Level_ChallengeLanding)
COMPONENT(Level_ChallengeSoftLanding, Level_ChallengeLanding)
COMPONENT(Level_ChallengeStopHere, Level_ChallengeFastLanding)
COMPONENT(Level_ChallengeFastTakeoff, Level_ChallengeBase)
COMPONENT(Level_ChallengeHighPoint, Level_ChallengeBase)
COMPONENT(Level_ChallengeHighSpeed, Level_ChallengeBase)
COMPONENT(Level_ChallengePlaning, Level_ChallengeBase)

// ---- Results as the player reads them ---------------------------------------------------------------------------------------------------
static std::string InUnit(const std::string& unit, const char* pattern, float value) {
    if (value < 0) return Localization::Get("challenge_invalid_result_in_" + unit);
    std::string text = Localization::Get("challenge_result_in_" + unit);
    if (auto at = text.find("{result}"); at != text.npos) text.replace(at, 8, pattern);
    return Format(Master::AppCulture, text, value);
}
static std::string Short(const char* pattern, const char* none, float value, float unit) {
    return value == LevelStep_Challenge::INVALID_RESULT ? none : Format(Master::AppCulture, pattern, value / unit);
}
std::string Level_ChallengeHitPoint::FormatValue(float v) const { return InUnit("meters", "{0:N4}", v); }
std::string Level_ChallengeShortLanding::FormatValue(float v) const { return InUnit("meters", "{0:N3}", v); }
std::string Level_ChallengeSoftLanding::FormatValue(float v) const { return InUnit("meters_per_second", "{0:N3}", v); }
std::string Level_ChallengeFastLanding::FormatValue(float v) const { return ChallengeConfigData::ConvertSecondToTime(v); }
std::string Level_ChallengeFastTakeoff::FormatValue(float v) const {
    if (v == LevelStep_Challenge::INVALID_RESULT) return "--:--.---";
    const int whole = int(v);
    return Format("{0:00}:{1:00}.{2:000}", whole / 60, whole % 60, int((v - float(whole)) * 1000));
}
std::string Level_ChallengeHighPoint::FormatValue(float v) const { return Short("{0:N2} ft", "--.-- ft", v, Foot); }
std::string Level_ChallengeHighSpeed::FormatValue(float v) const { return Short("{0:N2} kn", "--.-- kn", v, Knot); }
std::string Level_ChallengePlaning::FormatValue(float v) const { return Short("{0:N2} nm", "--.-- nm", v, NauticalMile); }

// ---- Landings ---------------------------------------------------------------------------------------------------------------------------
void Level_ChallengeLanding::StartMission() {
    constexpr float flaps = 40;                        // degrees
    Level_ChallengeBase::StartMission();
    InputManager::ActiveInputManager->SetFlaps(flaps);
    InputManager::ActiveInputManager->SetPotenza(ActiveAircraft->ThrustToHold(ActiveAircraft->VRef));    // also once the wheels are out
    flightPathRibbon->node->Add<FlightSupport>();
}
void Level_ChallengeHitPoint::createLevelSteps() {
    auto step = Measure<LevelStep_HitPoint>(0);
    const std::string& runway = RW_Main::Flight->AssignedLandingRunway();
    auto stripe = AddSceneObjectOnRunway(runway, ObjectiveDistance, ObjectiveRotation, "Challenge/HitPointPlane")
                      ->GetBelow<HitPointPlaneScript>();
    auto ils = RunwayAt(RW_Main::Flight->arrivalAirport(), runway);
    auto over = ils && ils->node->Parent() ? ils->node->Parent()->Get<BoxCollider>() : Ref<BoxCollider>();
    if (stripe) stripe->Init(16, 0.8f * (over ? over->Size().x : 45), step);
    Level_ChallengeBase::createLevelSteps();
}
void Level_ChallengeShortLanding::createLevelSteps() {
    Measure<LevelStep_ShortLanding>(END_CHALLENGE_DELAY);
    Level_ChallengeBase::createLevelSteps();
}
void Level_ChallengeFastLanding::createLevelSteps() {
    Measure<LevelStep_FastLanding>(END_CHALLENGE_DELAY);
    Level_ChallengeBase::createLevelSteps();
}
void Level_ChallengeSoftLanding::createLevelSteps() {
    Measure<LevelStep_SoftLanding>(0);
    Level_ChallengeBase::createLevelSteps();
}
void Level_ChallengeStopHere::createLevelSteps() {
    Measure<LevelStep_StopHere>(2);
    m_zone = AddSceneObjectOnRunway(RW_Main::Flight->AssignedLandingRunway(), ZoneDistance, 0, "Challenge/StopHere");
    Level_ChallengeBase::createLevelSteps();
}
float Level_ChallengeStopHere::RoomToStop() const {
    return m_zone ? std::max(glm::dot(m_zone->Position() - ActiveAircraft->node->Position(), m_zone->Forward()), 0.f) : 0;
}
// Who has not learnt to brake yet would always stand before the zone.
std::optional<float> Level_ChallengeStopHere::AutomaticBrake() const {
    constexpr float full = 2.4f;                       // m/s2
    const auto brake = Level_ChallengeFastLanding::AutomaticBrake();
    const float room = RoomToStop();
    if (!brake || room == 0) return brake;
    return *brake * Clamp01(Square(ActiveAircraft->Velocita) / (2 * room * full));
}

// ---- In the air -------------------------------------------------------------------------------------------------------------------------
void Level_ChallengeFastTakeoff::createLevelSteps() {
    Measure<LevelStep_FastTakeoff>(END_CHALLENGE_DELAY, TARGET_ALTITUDE);
    Level_ChallengeBase::createLevelSteps();
}
void Level_ChallengeHighPoint::createLevelSteps() {
    Wait(0.1f);
    Measure<LevelStep_HighPoint>(END_CHALLENGE_DELAY, TIME_LIMIT);
    Level_ChallengeBase::createLevelSteps();
}
void Level_ChallengeHighPoint::setInitialPosition() {
    Level_ChallengeBase::setInitialPosition();
    ActiveAircraft->SetPosition(RW_Main::Flight->Latitude, RW_Main::Flight->Longitude, 914.4f);          // 3,000 feet
}
void Level_ChallengeHighSpeed::createLevelSteps() {
    Measure<LevelStep_HighSpeed>(0, TIME_LIMIT);
    Level_ChallengeBase::createLevelSteps();
}
void Level_ChallengePlaning::createLevelSteps() {
    Measure<LevelStep_Planing>(2, TIME_LIMIT);
    Level_ChallengeBase::createLevelSteps();
}
void Level_ChallengePlaning::setInitialPosition() {
    Level_ChallengeBase::setInitialPosition();
    ActiveAircraft->SetPosition(RW_Main::Flight->Latitude, RW_Main::Flight->Longitude, 4572);            // 15,000 feet
}
void Level_ChallengePlaning::StartMission() {
    Level_ChallengeBase::StartMission();
    for (auto& engine : ActiveAircraft->goEngineManager->engines) engine->SetState(Engine::EngineState::Broken);
}

}  // namespace game
