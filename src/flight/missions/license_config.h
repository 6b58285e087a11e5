#pragma once
#include "flight/traffic/cross_steps.h"
#include "flight/steps/engine_steps.h"
#include "flight/steps/told.h"
#include "world/weather/rw_weather.h"

namespace game {

// Exams that are told in a file of content/Exams: phases of steps, the weather, and what comes when the pilot does the wrong thing.

// What a step is, and the values that this kind needs; those of the others are not read.
struct LevelStepConfig {
    INNER_ENUM(Kind, None, Message, ChangeSpeedLabel, DamageMotor, GameOver, ShowCrossSigns, HideCrossSigns, LandingAirbase, LandingStop,
        ReachAltitude, ReachSpeed, ReversedControls, TakeOff)
    Kind kind = Kind::None;
    SpeedType speedType = SpeedType::Custom;
    float customValue = 0;                                               // m/s that the instruments show
    float speedToReach = 0;                                              // knots; m/s on top of one of the type's own speeds
    bool brakes = false;                                                 // to get that slow: it points at the levers
    float altitude = 0, distance = 0;                                    // feet, metres
    int engineIndex = 0;                                                 // from 0
    LevelStep_DamageMotor::DamageType damageType = LevelStep_DamageMotor::DamageType::Stop;
    float damage = 0;                                                    // 0 to 1
    std::vector<eAereoState> allowedAirplaneStates;                      // in which the ailerons are crossed
    FIELDS(kind, speedType, customValue, speedToReach, brakes, altitude, distance, engineIndex, damageType, damage, allowedAirplaneStates)
    float GetSpeed() const;                                              // m/s
};

struct LevelStepWrapper {
    LevelStepConfig levelStep;
    std::string messageKey, tutorialControlName, tutorialVerb;           // the last two are for plain messages
    std::string reminderKey;                                             // said again and again while it waits
    float delay = 0;                                                     // seconds of waiting behind it
    FIELDS(levelStep, messageKey, tutorialControlName, tutorialVerb, reminderKey, delay)
    void TellTo(Told& phase) const;                                      // adds nothing, a step, or a step and its wait
};
struct LevelPhaseConfig {
    std::vector<LevelStepWrapper> steps;
    FIELDS(steps)
};

class LicenseConfig : public DataAsset {
public:
    struct WeatherConfig {
        RW_WeatherType weatherType = RW_WeatherType::Clear;
        RW_CloudType cloudType = RW_CloudType::None;
        float cloudBaseAltitude = 2000, windStrength = 0, windDirection = 0;         // metres above the airport, m/s, degrees
        FIELDS(weatherType, cloudType, cloudBaseAltitude, windStrength, windDirection)
    };
    // New steps each time.
    std::vector<LevelPhase> GeneratePhases() const;
    LevelPhase GenerateGameOverPhase() const;                            // its id follows the last phase's
    void LoadWeather() const;                                            // at once, and nothing changes it any more
private:
    static LevelPhase GenerateSinglePhase(const LevelPhaseConfig& config, int index);
    std::vector<LevelPhaseConfig> m_phaseConfigs;
    LevelPhaseConfig m_gameOverPhase;
    WeatherConfig m_weatherConfig;
    FIELDS(m_phaseConfigs, m_gameOverPhase, m_weatherConfig)
};

}  // namespace game
