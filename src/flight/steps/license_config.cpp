#include "flight/steps/license_config.h"

#include "aircraft/state_manager.h"
#include "app/texts/localization.h"
#include "flight/steps/altitude_steps.h"
#include "flight/steps/navigation_steps.h"
#include "flight/steps/system_steps.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather_set.h"

namespace game {

DATA_ASSET(LicenseConfig)

float LevelStepConfig::GetSpeed() const {
    const Aircraft& plane = *Level::ActiveLevel->ActiveAircraft;
    switch (speedType) {
        case SpeedType::Custom: return speedToReach * Knot;
        case SpeedType::Vr: return plane.VR + speedToReach;
        case SpeedType::Vr2: return plane.VR2 + speedToReach;
        case SpeedType::Vr1: return plane.VR1 + speedToReach;
    }
    return speedToReach;
}

std::shared_ptr<LevelStep> LevelStepWrapper::Generate() const {
    using Kind = LevelStepConfig::Kind;
    const LevelStepConfig& c = levelStep;
    auto message = [&] { return TextMessageEntity::CreateLocalized(messageKey); };
    auto airport = [] { return RW_Main::Airport ? RW_Main::Airport->Ident : ""; };
    const float metres = c.altitude * Foot;
    switch (c.kind) {
        case Kind::None: return nullptr;
        case Kind::Message:
            if (messageKey.empty()) return nullptr;
            if (tutorialControlName.empty() || tutorialVerb.empty()) return std::make_shared<LevelStep>(message());
            return std::make_shared<LevelStep>(message(), tutorialControlName, tutorialVerb);
        case Kind::ChangeSpeedLabel: return std::make_shared<LevelStep_ChangeSpeedLabel>(c.speedType, c.customValue);
        case Kind::DamageMotor: return std::make_shared<LevelStep_DamageMotor>(c.engineIndex, c.damageType, c.damage);
        case Kind::GameOver: return std::make_shared<LevelStep_Do>([] { Level::ActiveLevel->GameOver(Localization::Get("mission_fail_exam")); });
        case Kind::ShowCrossSigns: return std::make_shared<LevelStep_ShowCrossSigns>(messageKey.empty() ? nullptr : message());
        case Kind::HideCrossSigns: return std::make_shared<LevelStep_HideCrossSigns>(messageKey.empty() ? nullptr : message());
        case Kind::LandingAirbase: return std::make_shared<LevelStep_QrLandingAirbaseTutorial>(message(), airport());
        case Kind::LandingStop: return std::make_shared<LevelStep_QrLandingStopTutorial>(message(), airport());
        case Kind::ReachAltitude: return std::make_shared<LevelStep_ReachAltitude>(message(), metres);
        case Kind::ReachSpeed: return std::make_shared<LevelStep_ReachSpeed>(message(), c.GetSpeed());
        case Kind::ReversedControls: return std::make_shared<LevelStep_ReverseAilerons>(message(), c.allowedAirplaneStates);
        case Kind::TakeOff: return std::make_shared<LevelStep_TakeOff>(message(), c.distance, metres);
    }
    return nullptr;
}
std::vector<std::shared_ptr<LevelStep>> LevelStepWrapper::GeneratePhaseSteps() const {
    std::vector<std::shared_ptr<LevelStep>> steps;
    if (auto step = Generate()) steps.push_back(step);
    if (delay > 0) steps.push_back(std::make_shared<LevelStep_Wait>(delay));
    return steps;
}

LevelPhase LicenseConfig::GenerateSinglePhase(const LevelPhaseConfig& config, int index) {
    LevelPhase phase(index);
    for (auto& wrapper : config.steps) for (auto& step : wrapper.GeneratePhaseSteps()) phase.Add(step);
    return phase;
}
std::vector<LevelPhase> LicenseConfig::GeneratePhases() const {
    std::vector<LevelPhase> phases;
    for (auto& config : phaseConfigs) phases.push_back(GenerateSinglePhase(config, int(phases.size())));
    return phases;
}
LevelPhase LicenseConfig::GenerateGameOverPhase() const { return GenerateSinglePhase(gameOverPhase, int(phaseConfigs.size())); }
void LicenseConfig::LoadWeather() const {
    const WeatherConfig& w = weatherConfig;
    RW_WeatherSet::DynamicWeather = false;
    const float ground = RW_Main::Airport ? RW_Main::Airport->Elevation : 0;
    RW_WeatherSet::instance->LoadWeather(std::make_shared<RW_Weather>(RW_Main::TimeUtc, w.weatherType, w.cloudType, ground + w.cloudBaseAltitude, w.windStrength, w.windDirection), 0);
}

}  // namespace game
