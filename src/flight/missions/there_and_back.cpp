// Take-offs. Two of them end where they began.
#include "app/texts/localization.h"
#include "backend/titledata/datasets.h"
#include "flight/controls/input_manager.h"
#include "flight/flown.h"
#include "flight/guidance/way_down.h"
#include "flight/missions/level_mission.h"
#include "flight/steps/altitude_steps.h"
#include "flight/steps/engine_steps.h"
#include "flight/steps/gear_steps.h"
#include "flight/steps/navigation_steps.h"
#include "flight/steps/system_steps.h"
#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"

namespace game {

// ---- From a sleeping airplane up into the sun -------------------------------------------------------------------------------------------
class Level_M030 : public Level_Mission {
protected:
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::None, 1800, 3, 150); }
    void OnCreate() override {
        hasTargetOnTakeoff = false;
        Level_Mission::OnCreate();
        SetFuel(0.25f, 0.25f);

        EnginesManager& engines = *ActiveAircraft->goEngineManager;
        engines.SetEfficencyForAllEngines(0.99f);
        for (int i = 0; i < int(engines.engines.size()); ++i) InputManager::ActiveInputManager->setEngineSwitch(i, false);
    }

    void createLevelSteps() override {
        mainevent.Say("m030_msg_01")
                 .Say("m030_msg_02")
                 .Then<LevelStep_QrChangePanel>({"m030_msg_03", Stays}, 1)
                 .Then<LevelStep_EngineStartAll>({"m030_msg_03", Stays})
                 .Say("m030_msg_04")
                 .Then<LevelStep_QrChangePanel>({"m030_msg_05", Stays}, 0)
                 .Then<LevelStep_QrThrottleUp>("m030_msg_05", 0.9f, "0_Throttle", "up")
                     .Remind(8, {"msg_mss_01_maxpower_sol_a", "msg_mss_01_maxpower_sol_b"});
        takeoff.Then<LevelStep_ReachSpeed>(nullptr, ActiveAircraft->VR, Reach::Rising)
               .Then<LevelStep_TakeOff>(nullptr, 500.f, 200.f)    // who sits beside him says when to pull
               .Then<LevelStep_GearUp>(nullptr)
               .Then<LevelStep_ReachAltitude>("m030_msg_07", 1000.f)
               .Wait(2)
               .Then<LevelStep_QrThrottleDown>({"m030_msg_08", Stays}, 0.6f);
        finish.Then<LevelStep_Success>("m030_msg_09");
        Plan({mainevent, takeoff, finish});
    }

private:
    Told mainevent{0}, takeoff{1}, finish{2};
};
COMPONENT(Level_M030, Level_Mission)

// ---- Back to the runway where it took off -----------------------------------------------------------------------------------------------
class Level_MissionBack : public Level_Mission {
protected:
    // In an emergency any runway will do, from either end: the nearest one that no hill stands before.
    void LeadBack() {
        m_hurries = true;
        const auto& home = Flight().departureAirport();
        const Node& plane = *ActiveAircraft->node;
        constexpr float detour = 100;                  // metres that he flies rather than one higher over a hill
        auto far = [&](const Ref<RW_ILS>& end) {
            return WayDown(*end->node, plane.Position(), plane.Forward(), ActiveAircraft->VRef, {}, m_hurries).length + detour * end->Obstacle();
        };

        const auto ends = RW_ILS::OfAirport(home->Ident);
        const auto nearest = std::ranges::min_element(ends, {}, far);
        if (nearest == ends.end()) return void(LeadDown(home, ""));

        (*nearest)->KeepFree();                        // who lines up there wouldn't know that he comes
        LeadDown(home, (*nearest)->runwayIdent);
    }
};

// ---- Smoke in the cabin, and five minutes left ------------------------------------------------------------------------------------------
class Level_M032 : public Level_MissionBack {
public:
    // Nobody can breathe any more. Before there is any smoke, only the time is up.
    void MissionTimeOut() override {
        if (PhaseNow() == takeoff.levelPhaseID) return Level_MissionBack::MissionTimeOut();
        m_isTooLate = true;
        ActiveAircraft->Collisione();
    }
    using Level_MissionBack::GameOver;
    void GameOver(const std::string& message) override {
        const auto why = [] { return Format(Localization::Get("mission_fail_time_step"), Localization::Get("m032_msg_09")); };
        Level_MissionBack::GameOver(m_isTooLate ? why() : message);
    }

protected:
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::None, 3000); }
    void OnCreate() override {
        hasTargetOnTakeoff = false;
        Level_Mission::OnCreate();
        SetFuel(0.25f, 0.25f);
    }

    void createLevelSteps() override {
        takeoff.Say("m032_msg_01")
               .Then<LevelStep_QrThrottleUp>("m032_msg_02", 0.9f, "0_Throttle", "up")
                   .Remind(8, {"msg_mss_01_maxpower_sol_a", "msg_mss_01_maxpower_sol_b"})
               .Then<LevelStep_TakeOff>(nullptr, 2000.f, 800.f)
               .Say("m032_msg_03")
               .Wait(6);
        mainevent.Do([this] { StartCabinSmoke(); })
                 .Wait(2)
                 .Say("m032_msg_04")
                 .Do([this] { ActivateTimer(300); })
                 .Do([this] { LeadBack(); })
                 .Say("m032_msg_05")
                 .Say("m032_msg_06", {.duration = 6})
                 .Wait(8)
                 .Say("m032_msg_07")
                 .Wait(8)
                 .Say("m032_msg_08")
                 .Wait(8);
        stopping.Then<LevelStep_QrLandingStopTutorial>("m032_msg_09", Here()).Keep(stopStep);
        finish.Then<LevelStep_Success>("m032_msg_10");
        Plan({takeoff, mainevent, stopping, finish});
    }

    void Watch() override {
        if (PhaseNow() == mainevent.levelPhaseID && stopStep->isAccomplished()) PlayInstead({finish});
    }

private:
    Told takeoff{0}, mainevent{1}, stopping{2}, finish{3};
    std::shared_ptr<LevelStep> stopStep;
    bool m_isTooLate = false;
};
COMPONENT(Level_M032, Level_Mission)

// ---- A tyre bursts while it rolls -------------------------------------------------------------------------------------------------------
class Level_M036 : public Level_MissionBack {
public:
    Level_M036() { watchesWhileTalking = true; }

protected:
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Scattered, 2000); }
    void OnCreate() override {
        hasTargetOnTakeoff = false;
        Level_Mission::OnCreate();
        startView = 0;
        SetFuel(0.25f, 0.25f);
    }

    void createLevelSteps() override {
        intro.Say("m036_msg_01");
        speed.Then<LevelStep_QrThrottleUp>({"m036_msg_02", {.localizationParams = {AirplaneName()}}}, 0.9f, "0_Throttle", "up")
                 .Remind(8, {"msg_mss_01_maxpower_sol_a", "msg_mss_01_maxpower_sol_b"})
             .Then<LevelStep_ReachSpeed>(nullptr, 0.9f * ActiveAircraft->VR);
        deflate.Play<LevelStep_Damage>("deflate", 1, 1.f)
               .Then<LevelStep_TakeOff>(nullptr, 1.f, 10.f)
               .Say("m036_msg_03")
               .Then<LevelStep_TakeOff>("m036_msg_04", 1200.f, 300.f);
        align.Say("m036_msg_05")
             .Do([this] { LeadBack(); })
             .Then<LevelStep_ReachNextFlightPointDistance>("m036_msg_06", 5000.f, Reach::Falling)
             .Say("m036_msg_07")
             .Say("m036_msg_08")
             .Say("m036_msg_09");
        land.Then<LevelStep_ReachAltitude>("m036_msg_10", RW_Main::Airport->Elevation + 70)
            .Then<LevelStep_QrLandingStopTutorial>(nullptr, Here());
        finish.Then<LevelStep_Success>("m036_msg_11");
        Plan({intro, speed, deflate, align, land, finish});
    }

private:
    std::string AirplaneName() const {
        const std::string& id = AircraftModel->ID;
        const auto record = Datasets::current() ? Datasets::current()->GetAirplane(id) : nullptr;
        return record ? record->AirplaneName : id;
    }
    Told intro{1}, speed{2}, deflate{3}, align{4}, land{5}, finish{6};
};
COMPONENT(Level_M036, Level_Mission)

}  // namespace game
