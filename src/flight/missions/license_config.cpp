#include "flight/missions/license_config.h"

#include "aircraft/state_manager.h"
#include "app/texts/localization.h"
#include "flight/base_level.h"
#include "flight/steps/altitude_steps.h"
#include "flight/steps/navigation_steps.h"
#include "flight/steps/system_steps.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather_set.h"

namespace game {

DATA_ASSET(LicenseConfig)

float LevelStepConfig::GetSpeed() const {
    const Aircraft& plane = *FlownLevel()->ActiveAircraft;
    switch (speedType) {
        case SpeedType::Custom: return speedToReach * Knot;
        case SpeedType::Vr: return plane.VR + speedToReach;
        case SpeedType::Vr2: return plane.VR2 + speedToReach;
        case SpeedType::Vr1: return plane.VR1 + speedToReach;
    }
    return speedToReach;
}

static std::string AirportHere() { return RW_Main::Airport ? RW_Main::Airport->Ident : ""; }

void LevelStepWrapper::TellTo(Told& phase) const {
    using Kind = LevelStepConfig::Kind;
    const LevelStepConfig& c = levelStep;
    const char* key = messageKey.c_str();
    const Words words = messageKey.empty() ? Words(nullptr) : Words(key);
    const float metres = c.altitude * Foot;

    switch (c.kind) {
        case Kind::None: break;
        case Kind::Message:
            if (messageKey.empty()) break;
            phase.Say(key);
            if (!tutorialControlName.empty() && !tutorialVerb.empty()) phase.At(tutorialControlName, tutorialVerb);
            break;
        case Kind::ChangeSpeedLabel: phase.Play<LevelStep_ChangeSpeedLabel>(c.speedType, c.customValue); break;
        case Kind::DamageMotor: phase.Play<LevelStep_DamageMotor>(c.engineIndex, c.damageType, c.damage); break;
        case Kind::GameOver: phase.Do([] { FlownLevel()->GameOver(Localization::Get("mission_fail_exam")); }); break;
        case Kind::ShowCrossSigns: phase.Then<LevelStep_ShowCrossSigns>(words); break;
        case Kind::HideCrossSigns: phase.Then<LevelStep_HideCrossSigns>(words); break;
        case Kind::LandingAirbase: phase.Then<LevelStep_QrLandingAirbaseTutorial>(words, AirportHere()); break;
        case Kind::LandingStop: phase.Then<LevelStep_QrLandingStopTutorial>(words, AirportHere()); break;
        case Kind::ReachAltitude: phase.Then<LevelStep_ReachAltitude>(words, metres); break;
        case Kind::ReachSpeed:
            phase.Add(c.brakes ? LevelStep_ReachSpeed::Braking(words.message, c.GetSpeed())
                               : std::make_shared<LevelStep_ReachSpeed>(words.message, c.GetSpeed()));
            break;
        case Kind::ReversedControls: phase.Then<LevelStep_ReverseAilerons>(words, c.allowedAirplaneStates); break;
        case Kind::TakeOff: phase.Then<LevelStep_TakeOff>(words, c.distance, metres); break;
    }
    constexpr float patience = 4;                      // seconds
    if (!reminderKey.empty()) phase.Remind(patience, {reminderKey});
    if (delay > 0) phase.Wait(delay);
}

LevelPhase LicenseConfig::GenerateSinglePhase(const LevelPhaseConfig& config, int index) {
    Told phase(index);
    for (auto& wrapper : config.steps) wrapper.TellTo(phase);
    return phase;
}
std::vector<LevelPhase> LicenseConfig::GeneratePhases() const {
    std::vector<LevelPhase> phases;
    for (auto& config : m_phaseConfigs) phases.push_back(GenerateSinglePhase(config, int(phases.size())));
    return phases;
}
LevelPhase LicenseConfig::GenerateGameOverPhase() const { return GenerateSinglePhase(m_gameOverPhase, int(m_phaseConfigs.size())); }
void LicenseConfig::LoadWeather() const {
    const WeatherConfig& w = m_weatherConfig;
    RW_WeatherSet::DynamicWeather = false;
    const float ground = RW_Main::Airport ? RW_Main::Airport->Elevation : 0;
    RW_WeatherSet::instance->LoadWeather(std::make_shared<RW_Weather>(RW_Main::TimeUtc, w.weatherType, w.cloudType,
                                             ground + w.cloudBaseAltitude, w.windStrength, w.windDirection),
        0);
}

}  // namespace game
