// A wheel stays in its bay: shaken free, or done without.
#include "aircraft/systems/damages_manager.h"
#include "flight/missions/level_mission.h"
#include "flight/steps/gear_steps.h"
#include "flight/steps/navigation_steps.h"
#include "flight/steps/system_steps.h"

namespace game {

// ---- 17: the right one, and wind from the side ------------------------------------------------------------------------------------------
class Level_M017 : public Level_Mission {
protected:
    enum { NONE, GEAR, ATTERRAGGIO, STOPPING, FINISH };

    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Few, 1500, 3.5f, 190); }
    void OnCreate() override {
        LetRescuersWait();
        Level_Mission::OnCreate();
    }
    void InstantiateControls() override {
        Level_Mission::InstantiateControls();
        panels.SetCurrentPanelIndex(5);
    }

    void createLevelSteps() override {
        DamagesManager& damages = ActiveAircraft->damageManager;
        damages.gear.isCurrentyDamaged = true;
        damages.gear.probability = damages.gear.recoverableProbability = 1;
        damages.gear.numberOfAttemForRecovery = 3;
        damages.gearInvolved = DamagesManager::GearInvolved::Right;

        gear.Say("m017_msg_01")
            .Say("m017_msg_02", {.duration = 10}).At("5_02_ND_MaskAndInfo", "EvidenceWind")
            .Then<LevelStep_QrChangePanel>("m017_msg_03", 2)
            .Then<LevelStep_FlapsDown>("m017_msg_04", 35.f, false, "2_Flaps", "down")
            .Then<LevelStep_GearDown>("m017_msg_05", "2_GearSwitch", "gear")
            .Then<LevelStep_GearRepair>("m017_msg_06", true, "2_GearSwitch", "clickr")
            .Then<LevelStep_GearRepair>("m017_msg_07", false, "2_GearSwitch", "clickr").After(5);
        atterragio.Say("m017_msg_08").At("2_Rudder", "slider")
                  .Then<LevelStep_QrLandingAirbaseTutorial>(nullptr, Here()).Keep(stepAtterraggio);
        stopping.Then<LevelStep_QrLandingStopTutorial>("m017_msg_09", Here());
        finish.Then<LevelStep_Success>("m017_msg_10");

        onTwoLegs.Say("m017_msg_landnogear");
        Plan({gear, atterragio, stopping, finish});
    }

    void Watch() override { if (PhaseNow() == GEAR && stepAtterraggio->isAccomplished()) PlayInstead({onTwoLegs, stopping, finish}); }

private:
    Told gear{GEAR}, atterragio{ATTERRAGGIO}, stopping{STOPPING}, finish{FINISH}, onTwoLegs{STOPPING};
    std::shared_ptr<LevelStep> stepAtterraggio;
};
COMPONENT(Level_M017, Level_Mission)

// ---- 20: the left one, for good; so that side has to be light ---------------------------------------------------------------------------
class Level_M020 : public Level_Mission {
protected:
    enum { GEAR, STOPPING, FINISH };

    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Few, 1500); }
    void OnCreate() override {
        LetRescuersWait();
        Level_Mission::OnCreate();
        StartSpeed = 150;
        StartPotenza = 0.5f;
        SetFuel(0.4f, 0.4f);
    }

    void createLevelSteps() override {
        DamagesManager& damages = ActiveAircraft->damageManager;
        damages.gear.isCurrentyDamaged = true;
        damages.gear.recoverableProbability = 0;
        damages.gear.numberOfAttemForRecovery = 9999;
        damages.gearInvolved = DamagesManager::GearInvolved::Left;

        gear.Say("m020_msg_01")
            .Then<LevelStep_GearDown>("m020_msg_04")
            .Then<LevelStep_QrChangePanel>({"m020_msg_05", Stays}, 2)
            .Then<LevelStep_GearRepair>({"m020_msg_05", Stays}, true, "2_GearSwitch", "clickl")
                .Remind(10, {"msg_mss_20_gear_sola", "msg_mss_20_gear_solb"})
            .Wait(2)
            .Say("m020_msg_06")
            .Say("m020_msg_07")
            .Then<LevelStep_QrChangePanel>("m020_msg_08", 4)
            .Say("m020_msg_09")
            .Then<LevelStep_Defuel>("m020_msg_10", FuelManager::TankPosition::Left, 0.07f);
        stopping.Then<LevelStep_QrLandingAirbaseTutorial>("m020_msg_11", Here())
                .Then<LevelStep_QrLandingStopTutorial>("m020_msg_12", Here()).Keep(stopStep);
        finish.Then<LevelStep_Success>("m020_msg_13");
        Plan({gear, stopping, finish});
    }

    void Watch() override { if (PhaseNow() == GEAR && stopStep->isAccomplished()) PlayInstead({finish}); }

private:
    Told gear{GEAR}, stopping{STOPPING}, finish{FINISH};
    std::shared_ptr<LevelStep> stopStep;
};
COMPONENT(Level_M020, Level_Mission)

}  // namespace game
