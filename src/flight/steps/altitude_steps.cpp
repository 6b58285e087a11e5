#include "flight/steps/altitude_steps.h"

#include "aircraft/state_manager.h"
#include "app/texts/localization.h"
#include "flight/base_level.h"
#include "flight/controls/input_manager.h"
#include "flight/ground/tower.h"
#include "foundation/grouped.h"
#include "world/navigation/rw_navigation_manager.h"
#include "world/rw_main.h"

namespace game {

void AimAtAltitude(std::optional<float> altitude) {
    auto navigation = RW_NavigationManager::instance;
    if (!navigation) return;
    navigation->customAltitudeTarget = altitude.has_value();
    navigation->NavigationState.targetAltitude = altitude.value_or(0);
}
float TowerAltitude(float altitude) {
    const float feet = Round(glm::clamp(altitude, StateManager::MinAutopilotAltitude, StateManager::MaxAutopilotAltitude) / Foot / 100) *
        100;
    return feet * Foot;
}

std::string OrderedPart(float value, const char* unit, bool done) {
    const std::string text = Grouped(int(Round(value))) + unit;
    return done ? "<color=#5FDFA0>" + text + "</color>" : text;
}
std::string OrderedAltitude(float altitude, float tolerance) {
    const auto& state = StateManager::ActiveStateManager;
    return OrderedPart(altitude / Foot, "\u00a0ft", state && std::abs(state->Altitude - altitude) < tolerance);
}

void LevelStep_ReachAltitude::Init() {
    LevelStep::Init();
    initialized = true;
    increaseToReach = State().Altitude < targetAltitude;
}
bool LevelStep_ReachAltitude::isAccomplished() {
    return initialized && (increaseToReach ? State().Altitude >= targetAltitude : State().Altitude <= targetAltitude);
}

void LevelStep_ReachAltitudeInTime::Init() {
    if (!std::exchange(initialized, true)) {
        targetAltitude = TowerAltitude(Wanted());
        if (message && message->key == "com_changealtitude" && targetAltitude < State().Altitude)
            message->text = Localization::Get("com_changealtitude_down");
        if (message)
            message->text = Format(message->text, CallSign(), Round(targetAltitude / Foot));
        Flight().ShowFlightPath(false);
    }
    AimAtAltitude(targetAltitude);
    LevelStep::Init();
}
bool LevelStep_ReachAltitudeInTime::isAccomplished() {
    if ((timeLeft -= Time::dt) < 0) {
        Flight().GameOver(Localization::Get("mission_fail_altitudefail"));
        return false;
    }
    CallInTime();
    if (std::abs(State().Altitude - targetAltitude) >= tollerance) return false;
    AimAtAltitude({});
    return true;
}
void LevelStep_ReachAltitudeInTime::CallInTime() {
    constexpr float ahead = 8, steep = 6;              // seconds; m/s that need it
    const float left = targetAltitude - State().Altitude, climb = State().VerticalSpeed;
    if (called || climb < steep || left < 0 || left > ahead * climb) return;
    called = true;
    const MessageOptions options{.character = TextMessageEntity::Teacher(),
        .urgency = TextMessageEntity::MessageUrgency::Priority,
        .duration = 5,
        .localizationParams = {Round(targetAltitude / Foot)}};
    TextMessageEntity::CreateLocalized("com_order_level", options)->Show();
}
float LevelStep_ReachAltitudeDelta::Wanted() const { return State().Altitude + altitudeDelta; }

void LevelStep_MaintainAltitude::Init() {
    targetAltitude = ordered ? ordered->TargetAltitude() : State().Altitude;
    AimAtAltitude(targetAltitude);
    LevelStep::Init();
}
bool LevelStep_MaintainAltitude::isAccomplished() {
    if ((timeLeft -= Time::dt) < 0) {
        AimAtAltitude({});
        return true;
    }
    delta = std::abs(State().Altitude - targetAltitude);
    if (delta > maxAltitudeDelta && (timeKO -= Time::dt) < 0) Flight().GameOver(Localization::Get("mission_fail_altitudeleft"));
    return false;
}

bool LevelStep_ReachIdealAltitude::isAccomplished() {
    return std::abs(State().Altitude - Navigation().NavigationState.targetAltitude) < tolerance;
}
bool LevelStep_ReachIdealSpeed::isAccomplished() {
    return std::abs(State().Speed() - Navigation().NavigationState.targetSpeed) < tolerance;
}
bool LevelStep_Speed::isAccomplished() { return State().Speed() < 150; }

std::shared_ptr<LevelStep_ReachSpeed> LevelStep_ReachSpeed::Braking(Message message, float speed) {
    auto step = std::make_shared<LevelStep_ReachSpeed>(std::move(message), speed, Reach::Falling);
    step->speedAndBrakeEvidence = true;
    return step;
}
void LevelStep_ReachSpeed::Init() {
    LevelStep::Init();
    if (wanted == Reach::Either) way = State().Speed() < targetSpeed ? Reach::Rising : Reach::Falling;
    if (speedAndBrakeEvidence) hints.Show();
}
void LevelStep_ReachSpeed::StopTutorial() {
    LevelStep::StopTutorial();
    hints.Hide();
}
bool LevelStep_ReachSpeed::isAccomplished() {
    if (initTime == Never) return false;
    return way == Reach::Rising ? State().Speed() > targetSpeed - tollerance : State().Speed() < targetSpeed + tollerance;
}

void LevelStep_TakeOff::Init() {
    State().distanceFlied = 0;
    LevelStep::Init();
}
bool LevelStep_TakeOff::isAccomplished() {
    const StateManager& now = State();
    if (!Plane().Flies() || now.Speed() <= 10 || now.Altitude <= minAltitude || now.distanceFlied <= Distance) return false;
    Navigation().NavigationState.CSpeedLabel.clear();
    return true;
}

}  // namespace game
