// Exams that are told in a file of content/Exams. The classes add how they begin, and a rule.
#include "aircraft/state_manager.h"
#include "flight/flown.h"
#include "flight/missions/level_mission.h"
#include "flight/missions/license_config.h"

namespace game {

class Level_ToldMission : public Level_Mission {
protected:
    // Its file tells all that is said, also about a stall.
    explicit Level_ToldMission(const char* config) : MISSION_CONFIG_NAME(config) { helpsInStall = false; }

    // Null, and logged, when it is missing.
    const std::shared_ptr<LicenseConfig>& Config() {
        if (!m_licenseConfig) m_licenseConfig = Resources::Load<LicenseConfig>(std::string("Exams/") + MISSION_CONFIG_NAME);
        if (!m_licenseConfig) LogError(std::string("content/Exams/") + MISSION_CONFIG_NAME + ".json is missing");
        return m_licenseConfig;
    }

    void LoadWeatherSet() override { if (Config()) Config()->LoadWeather(); else Level_Mission::LoadWeatherSet(); }
    void createLevelSteps() override {
        if (!Config()) {                               // without a task nobody shall pass
            Told lost(0);
            lost.Do([this] { Fail("mission_fail_exam"); }).Play<LevelStep_NeverEnd>();
            return Plan({lost});
        }
        m_phases = Config()->GeneratePhases();
        for (auto& phase : m_phases) Plan({phase});
    }

    const char* const MISSION_CONFIG_NAME;
    std::shared_ptr<LicenseConfig> m_licenseConfig;
    std::vector<LevelPhase> m_phases;
};

// From the runway, standing.
class Level_ToldTakeoff : public Level_ToldMission {
protected:
    using Level_ToldMission::Level_ToldMission;
    void OnCreate() override {
        hasTargetOnTakeoff = false;
        Level_ToldMission::OnCreate();
        StartSpeed = StartPotenza = 0;
    }
};

// ---- An engine fails before V1: stop ----------------------------------------------------------------------------------------------------
class Level_M046 : public Level_ToldTakeoff {
public:
    Level_M046() : Level_ToldTakeoff("RejectedTakeoffConfig") { watchesWhileTalking = true; }

protected:
    void createLevelSteps() override {
        Level_ToldTakeoff::createLevelSteps();
        // A wreck beside the runway hasn't stopped in time.
        ActiveAircraft->wheelBroke.Add(this, [this](Wheel&) { Fail("mission_fail_exam"); });
        if (Config()) m_gameOverPhase = Config()->GenerateGameOverPhase();
    }
    void Watch() override {
        constexpr int introduction = 1;                // up to there nobody has told him to stop
        if (m_isVrReached || PhaseNow() <= introduction || ActiveAircraft->Velocita <= ActiveAircraft->VR1) return;
        m_isVrReached = true;
        PlayInstead({m_gameOverPhase});
    }

private:
    LevelPhase m_gameOverPhase{0};
    bool m_isVrReached = false;
};
COMPONENT(Level_M046, Level_Mission)

// ---- One fails behind V1: fly -----------------------------------------------------------------------------------------------------------
class Level_M047 : public Level_ToldTakeoff {
public:
    Level_M047() : Level_ToldTakeoff("SafetyTakeoffConfig") {}

protected:
    // The next speed to look for is the one at which it climbs safely.
    void UpdateSpeedReference() override {
        if (ActiveAircraft->Flies() || ActiveAircraft->Velocita < AircraftModel->takeoffSpeed) Level_ToldTakeoff::UpdateSpeedReference();
        else ShowSpeedReference(StateManager::V2, AircraftModel->safetyTakeoffSpeed);
    }
};
COMPONENT(Level_M047, Level_Mission)

// ---- The ailerons are crossed -----------------------------------------------------------------------------------------------------------
class Level_M048 : public Level_ToldMission {
public:
    Level_M048() : Level_ToldMission("ReverseAileronsConfig") {}
};
COMPONENT(Level_M048, Level_Mission)

class Level_M049 : public Level_ToldMission {
public:
    Level_M049() : Level_ToldMission("ReverseAileronsAdvancedConfig") {}
};
COMPONENT(Level_M049, Level_Mission)

}  // namespace game
