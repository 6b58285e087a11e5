// From cold engines to the runway, and off it by the book.
#include "aircraft/sounds/audio_radio.h"
#include "app/texts/localization.h"
#include "flight/controls/input_manager.h"
#include "flight/flown.h"
#include "flight/ground/taxiway_manager.h"
#include "flight/overlay/manager.h"
#include "flight/missions/level_mission.h"
#include "flight/levels/taxi_steps.h"
#include "flight/steps/altitude_steps.h"
#include "flight/traffic/cross_steps.h"
#include "flight/steps/engine_steps.h"
#include "flight/steps/gear_steps.h"
#include "flight/steps/navigation_steps.h"
#include "flight/steps/system_steps.h"
#include "world/rw_main.h"

namespace game {

// ---- 3: engines, one by one; then a walk among giants -----------------------------------------------------------------------------------
class Level_M003 : public Level_Mission {
public:
    void ShowUI() override {
        Level_Mission::ShowUI();
        ShowChoosers(false, true);
        if (throttle) throttle->SetActive(m_mayRoll);
        if (auto wind = panels.ControlPanels[0]->Find("Readouts/Wind")) wind->SetActive(false);
        AutoGearBreak = false;
    }
    // The last of the large gates: from there the way crosses another one's.
    std::shared_ptr<TaxiwayPoint> LockFreeGate() override {
        auto& manager = *TaxiwayManager::instance;
        std::shared_ptr<TaxiwayPoint> last;
        for (auto& gate : manager.TaxiGates) if (gate->PointType == TaxiwayPoint::TaxiwayPointType::GATEHD) last = gate;
        return last ? manager.LockFreeGate(last->ID) : nullptr;
    }

protected:
    enum { INTRO, MOTORE1, ALTRIMOTORI, TAXI1, CROSSPATH, TAXI2, FINISH };

    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Few, 1500); }
    void InstantiateControls() override {
        Level_Mission::InstantiateControls();
        throttle = panels.ControlPanels[0] ? panels.ControlPanels[0]->Find("Throttle") : Ref<Node>();
        if (throttle) throttle->SetActive(false);
        panels.InstantiateTutorial("Tutorial_Engine_One_Start");
        panels.InstantiateTutorial("Tutorial_Engine_Two_Start");
        AutoGearBreak = false;
    }

    void createLevelSteps() override {
        intro.Until([this] { return AircraftStatus() != Status::TAXI_START_GATE; })             // while he is pushed back, he only looks
             .Say("m003_msg_01");

        motore1.Then<LevelStep_QrChangePanel>({"m003_msg_02", Stays}, 1)
               .Then<LevelStep_EngineOneSwitch>({"m003_msg_03", Stays}, 0, true, "1_EngineSwitch1", "click0")
               .Then<LevelStep_EngineOneStart>({"m003_msg_04", Stays}, 0, "Tutorial_Engine_One_Start")
               .Say("m003_msg_05")
               .Then<LevelStep_EngineOneSwitch>({"m003_msg_06", Stays}, 1, true, "1_EngineSwitch2", "click0")
               .Then<LevelStep_EngineOneStart>({"m003_msg_06", Stays}, 1, "Tutorial_Engine_Two_Start");

        altriMotori.Then<LevelStep_EngineStartAll>(nullptr);

        taxi1.Say("m003_msg_07", {.duration = 0.5f, .hideAtEnd = false})
             .Then<LevelStep_QrChangePanel>({"m003_msg_07", Stays}, 0)
             .Do([this] {
                 m_mayRoll = true;
                 if (throttle) throttle->SetActive(true);
             })
             .Then<LevelStep_QrThrottleUp>({"m003_msg_08", Stays}, 0.2f, "0_Throttle", "up")
             .Wait(6)
             .Say("m003_msg_09").At("0_Throttle", "up")
             .Wait(3)
             .Do([this] { ShowBrakes(true); })
             .Say("m003_msg_10").At("0_Gear_And_AirBrakeBR", "brake");

        crossPath.Then<LevelStep_TriggerCrossPath>(nullptr).Keep(crossPathTrigger)
                 .Wait(1)
                 .Then<LevelStep>(Tower("msg_crosspath_stop", 2.5f)).At("0_Gear_And_AirBrakeBR", "brake")
                 .Say("m003_msg_11", Stays).At("0_Gear_And_AirBrakeBR", "brake")
                 .Wait(1.5f)
                 .Until([] { return !SomebodyCrosses(); })
                 .Then<LevelStep>(Tower("msg_crosspath_resume", -1))
                 .Then<LevelStep_ReachSpeed>("m003_msg_12", 15 * Knot, Reach::Rising);

        taxi2.Then<LevelStep_ReachTaxiPoint>(nullptr, -3, 70.f).Remind(15, {"msg_reach_point_sol_01", "msg_reach_point_sol_02"})
             .Then<LevelStep_ReachLastTaxiPoint>("m003_msg_13", 32.f);

        finish.Say("m003_msg_14", {.duration = 4});
        Plan({intro, motore1, altriMotori, taxi1, crossPath, taxi2, finish});
        watchesWhileTalking = true;                    // who crosses doesn't wait for a word
    }

    void Watch() override {
        const bool someoneCrosses = crossPathTrigger->isAccomplished(), atRunway = AircraftStatus() > Status::TAXI_START;

        // The other one has started before he was told all about taxiing: then that comes first.
        if (PhaseNow() <= TAXI1 && someoneCrosses) return PlayInstead({crossPath, taxi2, finish});

        // On a quiet day nobody comes at all.
        if (PhaseNow() <= CROSSPATH && !someoneCrosses && atRunway) PlayInstead({finish});
    }

private:
    static Words Tower(const char* key, float seconds) {
        return {key, FromTower({AirlineName(), Flight().flightNumber}, seconds)};
    }
    Told intro{INTRO}, motore1{MOTORE1}, altriMotori{ALTRIMOTORI}, taxi1{TAXI1}, crossPath{CROSSPATH}, taxi2{TAXI2}, finish{FINISH};
    std::shared_ptr<LevelStep> crossPathTrigger;
    Ref<Node> throttle;
    bool m_mayRoll = false;
};
COMPONENT(Level_M003, Level_Mission)

// ---- 5: flaps, thrust, nose, gear: in that order ----------------------------------------------------------------------------------------
class Level_M005 : public Level_Mission {
protected:
    enum { INTRO, PREPARAZIONE, DECOLLO, FINISH };

    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Few, 1500); }
    void InstantiateControls() override {
        Level_Mission::InstantiateControls();
        ShowChoosers(false, true);
        AutoFlapsTakeOff = false;
        InputManager::ActiveInputManager->SetFlaps(0);
    }
    // Only the speed that his teacher speaks of, and only from then on.
    void UpdateSpeedReference() override {
        if (!m_speedExplained) ShowSpeedReference("", 0);
        else if (ActiveAircraft->Flies()) Level_Mission::UpdateSpeedReference();
        else ShowSpeedReference("VR", ActiveAircraft->VR);
    }

    void createLevelSteps() override {
        intro.Say("m005_msg_01")
             .Wait(1);

        preparazione.Then<LevelStep_QrChangePanel>("m005_msg_02", 2)
                    .Then<LevelStep_FlapsDown>("m005_msg_03", 12.5f, true, "2_Flaps", "down")
                        .Remind(14, {"msg_mss_01_flap_sol_a", "msg_mss_01_flap_sol_b"})
                    .Then<LevelStep_QrChangePanel>({"m005_msg_04", Stays}, 0);

        decollo.Then<LevelStep_QrThrottleUp>("m005_msg_05", 0.999f, "0_Throttle", "up")
                   .Remind(14, {"msg_mss_01_maxpower_sol_a", "msg_mss_01_maxpower_sol_b"})
               .Do([this] { m_speedExplained = true; })
               .Say("m005_msg_06")
               .Then<LevelStep_TakeOff>({"m005_msg_07", {.localizationParams = {InKnots(ActiveAircraft->VR)}}}, 600.f)
               .Then<LevelStep_GearUp>({"m005_msg_08", Stays}).Keep(stepAfterTakeOff)
               .Then<LevelStep_QrChangePanel>({"m005_msg_09", Stays}, 2)
               .Then<LevelStep_FlapsUp>("m005_msg_10").At("2_Flaps", "up")
                   .Remind(14, {"msg_mss_01_flapoff_sol_a", "msg_mss_01_flapoff_sol_b"});

        finish.Say("m005_msg_11", {.duration = 8});
        Plan({intro, preparazione, decollo, finish});

        auto& steps = script.Steps;
        stepAfterTakeOffIndex = int(std::ranges::find(steps, stepAfterTakeOff) - steps.begin());
    }

    // He was quicker than his teacher: on with what comes after the take-off.
    void Watch() override {
        const bool tooEarly = script.CurrentStepIndex > 0 && script.CurrentStepIndex < stepAfterTakeOffIndex - 1;
        if (!tooEarly || !ActiveAircraft->Flies()) return;

        m_speedExplained = true;
        Told early(DECOLLO);
        early.Say("msg_mss_01_selftakeoff")
             .Then<LevelStep_QrChangePanel>("msg_mss_01_selftakeoff_panel2", 2);
        script.CurrentStep->Stop();
        script.Steps.insert(script.Steps.begin() + stepAfterTakeOffIndex, early.begin(), early.end());
        script.SetStep(stepAfterTakeOffIndex);
    }

private:
    Told intro{INTRO}, preparazione{PREPARAZIONE}, decollo{DECOLLO}, finish{FINISH};
    std::shared_ptr<LevelStep> stepAfterTakeOff;
    int stepAfterTakeOffIndex = 0;
    bool m_speedExplained = false;
};
COMPONENT(Level_M005, Level_Mission)

}  // namespace game
