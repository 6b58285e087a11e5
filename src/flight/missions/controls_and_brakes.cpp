// What steers the airplane, or slows it down, fails on the approach.
#include "aircraft/systems/fuel_manager.h"
#include "flight/controls/gui_alarm_manager.h"
#include "flight/missions/level_mission.h"
#include "flight/steps/engine_steps.h"
#include "flight/steps/gear_steps.h"
#include "flight/steps/navigation_steps.h"
#include "flight/steps/system_steps.h"

namespace game {

// ---- No flaps: a fast landing -----------------------------------------------------------------------------------------------------------
class Level_M027 : public Level_Mission {
public:
    Level_M027() { watchesWhileTalking = true; }

protected:
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Broken, OverSea(1800)); }
    void OnCreate() override {
        Level_Mission::OnCreate();
        StartPotenza = 0.9f;
        StartSpeed = 0.85f * ActiveAircraft->MaxSpeed;
        teachesSpeed = true;
        SetFuel(0.25f, 0.25f);
    }

    void createLevelSteps() override {
        constexpr float faster = 25;                   // knots, without flaps. The instruments advise that speed, too
        const std::string touchdown = Format("{0:N0}", ActiveAircraft->VRef / Knot + faster);

        intro.Play<LevelStep_Damage>("flaps", 1, 1.f)
             .Say("m027_msg_01")
             .Wait(2)
             .Say("m027_msg_02").At("0_Throttle", "down")
             .Wait(7);
        flaps.Say("m027_msg_03")
             .Wait(4)
             .Then<LevelStep_QrChangePanel>({"m027_msg_04", Stays}, 2)
             .Then<LevelStep_FlapsSlider>({"m027_msg_04", Stays}, 40.f, "2_Flaps", "down")
             .Then<LevelStep_WaitFail>(nullptr, GUI_Alarm_Manager::ALR_FLAPS).Keep(flapsBrk);
        stopping.Say("m027_msg_05")
                .Say("m027_msg_06")
                .Wait(1)
                .Then<LevelStep_QrLandingAirbaseTutorial>({"m027_msg_06b", {.hideAtEnd = false, .localizationParams = {touchdown}}}, Here())
                .Then<LevelStep_QrLandingStopTutorial>(nullptr, Here()).Keep(stopStep);
        finish.Then<LevelStep_Success>("m027_msg_07");
        Plan({intro, flaps, stopping, finish});
    }

    void Watch() override {
        if (PhaseNow() <= flaps.levelPhaseID && stopStep->isAccomplished()) PlayInstead({finish});
        if (PhaseNow() == flaps.levelPhaseID && flapsBrk->isAccomplished()) {
            Told pause(stopping.levelPhaseID);
            pause.Wait(3);
            PlayInstead({pause, stopping, finish});
        }
    }

private:
    Told intro{0}, flaps{1}, stopping{2}, finish{3};
    std::shared_ptr<LevelStep> stopStep, flapsBrk;
};
COMPONENT(Level_M027, Level_Mission)

// ---- No air brake -----------------------------------------------------------------------------------------------------------------------
class Level_M031 : public Level_LandingMission {
protected:
    // Above the airport, and not the sea: Bogota lies at 2,548 m.
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Broken, 1800); }
    void OnCreate() override {
        Level_Mission::OnCreate();
        StartPotenza = 1;
        StartSpeed = ActiveAircraft->MaxSpeed;
        teachesSpeed = true;
        SetFuel(0.25f, 0.25f);
    }

    void createLevelSteps() override {
        mainevent.Say("m031_msg_01")
                 .Play<LevelStep_Damage>("airbrake", 1, 1.f)
                 .Wait(2)
                 .Then<LevelStep_WaitFail>("m031_msg_02", GUI_Alarm_Manager::ALR_AIRBRAKE).At("0_Gear_And_AirBrakeBR", "brake")
                     .Remind(8, {"m031_msg_02"})
                 .Say("m031_msg_03", {.duration = 3.5f})
                 .Then<LevelStep_QrThrottleDown>("m031_msg_04", 0.1f)
                 .Then<LevelStep_QrChangePanel>("m031_msg_04", 2)
                 .Then<LevelStep_FlapsDown>("m031_msg_04", 35.f, false).At("2_Flaps", "down");
        stopping.Then<LevelStep_QrLandingAirbaseTutorial>("m031_msg_05", Here(), false)
                .Wait(1)
                .Then<LevelStep_QrLandingStopTutorial>("m031_msg_06", Here()).Keep(stopStep);
        finish.Then<LevelStep_Success>("m031_msg_07");
        Plan({mainevent, stopping, finish});
    }
};
COMPONENT(Level_M031, Level_Mission)

// ---- An aileron is jammed ---------------------------------------------------------------------------------------------------------------
class Level_M033 : public Level_LandingMission {
protected:
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::None, 3000, 10, 140); }
    void OnCreate() override {
        Level_Mission::OnCreate();
        SetFuel(0.25f, 0.25f);
    }

    void createLevelSteps() override {
        mainevent.Say("m033_msg_01")
                 .Play<LevelStep_Damage>("turn", 1, 1.f)
                 .Wait(1)
                 .Say("m033_msg_02")
                 .Say("m033_msg_03")
                 .Say("m033_msg_04")
                 .Wait(5);
        stopping.Then<LevelStep_QrLandingAirbaseTutorial>("m033_msg_05", Here())
                .Then<LevelStep_QrLandingStopTutorial>(nullptr, Here()).Keep(stopStep);
        finish.Then<LevelStep_Success>("m033_msg_06");
        Plan({mainevent, stopping, finish});
    }
};
COMPONENT(Level_M033, Level_Mission)

// ---- The rudder is jammed to one side ---------------------------------------------------------------------------------------------------
class Level_M035 : public Level_Mission {
protected:
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Scattered, 2000); }
    void OnCreate() override {
        Level_Mission::OnCreate();
        StartPotenza = 0.5f;
        SetFuel(0.25f, 0.25f);
    }

    void createLevelSteps() override {
        constexpr float toTheLeft = -0.7f;
        intro.Wait(10)
             .Say("m035_msg_01")
             .Wait(5)
             .Say("m035_msg_02")
             .Wait(5);
        mainevent.Play<LevelStep_Damage>("rudder", toTheLeft, 1.f, 1, 1, 1.f, false)
                 .Say("m035_msg_03")
                 .Say("m035_msg_04")
                 .Say("m035_msg_05")
                 .Say("m035_msg_06")
                 .Wait(2)
                 .Say("m035_msg_07");
        land.Then<LevelStep_QrLandingStopTutorial>("m035_msg_08", Here());
        finish.Then<LevelStep_Success>({"m035_msg_09", {.localizationParams = {PilotsName()}}});
        Plan({intro, mainevent, land, finish});
        helpsInStall = false;
    }

private:
    Told intro{0}, mainevent{1}, land{2}, finish{3};
};
COMPONENT(Level_M035, Level_Mission)

// ---- A heavy airplane, and no reversers -------------------------------------------------------------------------------------------------
class Level_M044 : public Level_LandingMission {
public:
    void StartMission() override {
        Level_Mission::StartMission();
        // A third more, where the wheel brakes alone can still stop it on this runway.
        constexpr float braking = 1.5f;                // m/s2
        const float mass = ActiveAircraft->RigidBody->mass, most = ActiveAircraft->FattorePotenzaFreni / braking;
        ActiveAircraft->fuelManager->extraMass = std::clamp(most - mass, 0.f, mass / 3);
    }

protected:
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Broken, 1800); }
    void OnCreate() override {
        Level_Mission::OnCreate();
        StartPotenza = 1;
        StartSpeed = 0.9f * ActiveAircraft->MaxSpeed;
        teachesSpeed = true;
        SetFuel(0.95f, 0.95f);
    }

    void createLevelSteps() override {
        mainevent.Wait(0.2f)
                 .Say("m044_msg_01")
                 .Play<LevelStep_Damage>("inversor", 1, 1.f)
                 .Wait(2)
                 .Say("m044_msg_02", {.duration = 4, .hideAtEnd = false}).At("0_Throttle", "down")
                 .Then<LevelStep_Inversor>("m044_msg_02", 0.8f)
                 .Then<LevelStep_WaitFail>(nullptr, GUI_Alarm_Manager::ALR_INVERSOR)
                 .Say("m044_msg_03")
                 // The runway is dry: on ice these brakes wouldn't stop a full airplane.
                 .Say("m044_msg_04")
                 .Say("m044_msg_05").At("0_Gear_And_AirBrakeBR", "brake");
        stopping.Then<LevelStep_QrLandingStopTutorial>("m044_msg_06", Here()).Keep(stopStep);
        finish.Then<LevelStep_Success>("m044_msg_07");
        Plan({mainevent, stopping, finish});
    }
};
COMPONENT(Level_M044, Level_Mission)

}  // namespace game
