// Approaches in weather that is as hard as the exam.
#include "aircraft/aircraft.h"
#include "flight/missions/level_mission.h"
#include "flight/steps/gear_steps.h"
#include "flight/steps/navigation_steps.h"
#include "flight/steps/system_steps.h"
#include "flight/steps/weather_steps.h"
#include "world/weather/rw_weather_set.h"

namespace game {

// ---- Wind from the side -----------------------------------------------------------------------------------------------------------------
class Level_M028 : public Level_LandingMission {
protected:
    void LoadWeatherSet() override {
        SetWeather(RW_WeatherType::Clear, RW_CloudType::None, OverSea(1800), 2, 150);
        RW_WeatherSet::DynamicWeather = true;
    }
    void OnCreate() override {
        Level_Mission::OnCreate();
        StartSpeed = 120;
        StartPotenza = 0.3f;
        SetFuel(0.25f, 0.25f);
    }

    void createLevelSteps() override {
        mainevent.Say("m028_msg_01")
                 .Say("m028_msg_02")
                 .Say("m028_msg_03", Stays).At("0_Wind", "WindForce");
        mainevent.Add(weatherWindsLevels[size_t(Grade())]);
        mainevent.Wait(2)
                 .Do([this] { panels.SetCurrentPanelIndex(5); })
                 .Say("m028_msg_04").At("5_02_ND_MaskAndInfo", "EvidenceWind")
                 .Say("m028_msg_05")
                 .Say("m028_msg_06")
                 .Do([this] { panels.SetCurrentPanelIndex(2); })
                 .Say("m028_msg_07").At("2_Rudder", "slider")
                 .Say("m028_msg_08");
        stopping.Then<LevelStep_QrLandingStopTutorial>("m028_msg_09", Here()).Keep(stopStep);
        finish.Then<LevelStep_Success>("m028_msg_10");
        Plan({mainevent, stopping, finish});
    }

private:
    // m/s, how much it changes, and by how many degrees it turns
    static std::shared_ptr<LevelStep> Wind(float speed, float variation, float turns) {
        return std::make_shared<LevelStep_WeatherWind>(nullptr, speed, variation, turns);
    }
    const std::array<std::shared_ptr<LevelStep>, Grades> weatherWindsLevels{Wind(3, 1, 5), Wind(11, 2, 10), Wind(19, 4, 20)};
};
COMPONENT(Level_M028, Level_Mission)

// ---- Gusts ------------------------------------------------------------------------------------------------------------------------------
class Level_M029 : public Level_LandingMission {
protected:
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::None, OverSea(1800), 3, 150); }
    void OnCreate() override {
        Level_Mission::OnCreate();
        StartSpeed = 200;
        StartPotenza = 0.75f;
        SetFuel(0.25f, 0.25f);
    }

    void createLevelSteps() override {
        mainevent.Say("m029_msg_01")
                 .Say("m029_msg_02")
                 .Wait(2);
        mainevent.Add(weatherTurbulanceLevels[size_t(Grade(1))]);
        mainevent.Wait(3)
                 .Say("m029_msg_03").At("0_Wind", "WindForce")
                 .Then<LevelStep_QrChangePanel>("m029_msg_04", 2)
                 .Then<LevelStep_FlapsDown>("m029_msg_05", 35.f, false).At("2_Flaps", "down")
                 .Say("m029_msg_06")
                 .Say("m029_msg_07").At("2_Rudder", "slider");
        stopping.Wait(5)
                .Then<LevelStep_QrLandingStopTutorial>("m029_msg_08", Here()).Keep(stopStep);
        finish.Then<LevelStep_Success>("m029_msg_09");
        Plan({mainevent, stopping, finish});
    }

private:
    // m/s, and by how many degrees it turns; how long each gust lasts, and how strong it is
    static std::shared_ptr<LevelStep> Gusts(float speed, float turns, float seconds, float strength) {
        return LevelStep_WeatherWind::WithGusts(nullptr, speed, 10, turns, seconds, strength);
    }
    const std::array<std::shared_ptr<LevelStep>, Grades> weatherTurbulanceLevels{
        Gusts(10, 20, 0.6f, 0.2f), Gusts(15, 30, 0.7f, 0.3f), Gusts(20, 40, 0.8f, 0.4f)};
};
COMPONENT(Level_M029, Level_Mission)

// ---- Fog --------------------------------------------------------------------------------------------------------------------------------
class Level_M034 : public Level_LandingMission {
protected:
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Fog, weatherFogLevel[size_t(Grade(1))], OverSea(500)); }
    void OnCreate() override {
        Level_Mission::OnCreate();
        StartPotenza = 0.5f;
        SetFuel(0.25f, 0.25f);
    }

    void createLevelSteps() override {
        const std::string landingSpeed = std::to_string(int(ActiveAircraft->VRef / Knot));
        mainevent.Wait(2)
                 .Say("m034_msg_01")
                 .Say("m034_msg_02")
                 .Then<LevelStep_QrChangePanel>({"m034_msg_03", Stays}, 5)
                 .Say("m034_msg_04")
                 .Say("m034_msg_05")
                 .Say("m034_msg_06")
                 .Say("m034_msg_07", {.localizationParams = {landingSpeed}})
                 .Say("m034_msg_08");
        stopping.Then<LevelStep_QrLandingStopTutorial>("m034_msg_09", Here()).Keep(stopStep);
        finish.Then<LevelStep_Success>("m034_msg_10");
        Plan({mainevent, stopping, finish});
    }

private:
    static constexpr std::array<RW_CloudType, Grades> weatherFogLevel{
        RW_CloudType::Scattered, RW_CloudType::Broken, RW_CloudType::Overcast};
};
COMPONENT(Level_M034, Level_Mission)

}  // namespace game
