// Engines stop, break and burn. Each can be started again, spared, put out or done without.
#include "flight/controls/input_manager.h"
#include "flight/flown.h"
#include "flight/overlay/manager.h"
#include "flight/missions/level_mission.h"
#include "flight/steps/engine_steps.h"
#include "flight/steps/navigation_steps.h"
#include "flight/steps/system_steps.h"

namespace game {

using Hit = LevelStep_DamageMotor::DamageType;

// ---- 7: an engine that needs a gentle hand ----------------------------------------------------------------------------------------------
class Level_M007 : public Level_Mission {
protected:
    enum { MOTORE, FINISH, GAMEOVER };

    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Few, 1500); }
    void InstantiateControls() override {
        Level_Mission::InstantiateControls();
        ShowChoosers(false, true);
    }

    void createLevelSteps() override {
        motore.Say("m007_msg_01")
              .Play<LevelStep_DamageMotor>(1, Hit::Stop)
              .Say("m007_msg_02")
              .Then<LevelStep_QrChangePanel>("m007_msg_03", 1)
              .Say("m007_msg_04")
              .Then<LevelStep_EngineOneStart>("m007_msg_05", 1).At("1_EngineSwitch2", "click0")
              .Say("m007_msg_06")
              .Play<LevelStep_DamageMotor>(1, Hit::Stop, 0.01f)
              .Say("m007_msg_07")
              .Then<LevelStep_QrChangePanel>("m007_msg_03", 1)
              .Then<LevelStep_EngineOneStart>("m007_msg_08", 1).At("1_EngineSwitch2", "click0")
              .Then<LevelStep_QrChangePanel>("m007_msg_03", 1)
              .Then<LevelStep_EngineDown>("m007_msg_09", 1, 0.3f, "1_Engine2", "down").Remind(15, {"m007_msg_10", "m007_msg_11"})
              .Say("m007_msg_12");
        finish.Then<LevelStep_Success>("m007_msg_13");
        Plan({motore, finish});
        watchesWhileTalking = true;
    }

    void Watch() override {
        if (PhaseNow() != MOTORE) return;
        if (!stepFire.isAccomplished()) Lose("m007_msg_fire0");
        else if (!stepMotoreRotto.isAccomplished()) Lose("m007_msg_broken");
    }

private:
    void Lose(const char* why) {
        Told gameover(GAMEOVER);
        gameover.Say(why)
                .Wait(4)
                .Do([this] { Fail("mission_fail_exam"); });
        PlayInstead({gameover});
    }
    Told motore{MOTORE}, finish{FINISH};
    LevelStep_EngineFire stepFire{nullptr, 1};
    LevelStep_EngineBroked stepMotoreRotto{1};
};
COMPONENT(Level_M007, Level_Mission)

// ---- 12: silence, and auxiliary power ---------------------------------------------------------------------------------------------------
class Level_M012 : public Level_Mission {
protected:
    enum { STARTING, APU, ENGINE, STOPPING, FINISH };

    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Scattered, 800, 1, 90); }

    void createLevelSteps() override {
        starting.Say("m012_msg_01");
        apu.Wait(8)
           .Play<LevelStep_DamageMotor>(1, Hit::Stop)
           .Play<LevelStep_DamageMotor>(0, Hit::Stop)
           .Say("m012_msg_02", {.duration = 4})
           .Then<LevelStep_QrChangePanel>("m012_msg_03", 4)
           .Then<LevelStep_ApuOn>({"m012_msg_04", Stays});
        engine.Say("m012_msg_05")
              .Then<LevelStep_EngineStartAll>("m012_msg_06", false)
              .Wait(3);
        stopping.Then<LevelStep_QrLandingStopTutorial>("m012_msg_07", Here());
        finish.Then<LevelStep_Success>("m012_msg_08");

        stepAtterraggio = std::make_shared<LevelStep_QrLandingAirbaseTutorial>(nullptr, Here());
        withoutEngines.Say("m012_msg_no_engine");
        Plan({starting, apu, engine, stopping, finish});
        watchesWhileTalking = true;
    }

    void Watch() override { if (PhaseNow() < STOPPING && stepAtterraggio->isAccomplished()) PlayInstead({withoutEngines}); }

private:
    Told starting{STARTING}, apu{APU}, engine{ENGINE}, stopping{STOPPING}, finish{FINISH}, withoutEngines{FINISH};
    std::shared_ptr<LevelStep> stepAtterraggio;
};
COMPONENT(Level_M012, Level_Mission)

// ---- 14: no engine is left --------------------------------------------------------------------------------------------------------------
class Level_M014 : public Level_Mission {
protected:
    enum { STARTING, STOPPING, FINISH };

    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Few, 1500); }
    void OnCreate() override {
        Level_Mission::OnCreate();
        StartSpeed = ActiveAircraft->MaxSpeed * 0.75f;
        StartPotenza = 0.95f;
    }
    // High enough to glide home, on a straight and steep way.
    void setInitialPosition() override {
        Level_Mission::setInitialPosition();
        ActiveAircraft->SetPosition(ActiveAircraft->node->Position() + Vec3(0, 600, 0));
    }
    void createFlightPointTargets() override {
        Level_Mission::createFlightPointTargets();
        if (!std::exchange(m_ledDown, true) && RecalculatePathForLanding(Flight().arrivalAirport(), {})) ShowNewPath();
    }

    void createLevelSteps() override {
        starting.Say("m014_msg_01")
                .Wait(5)
                .Play<LevelStep_DamageMotor>(1, Hit::Damage, 1.f)
                .Say("m014_msg_02")
                .Say("m014_msg_03");

        if (ActiveAircraft->goEngineManager->engines.size() == 4)
            starting.Wait(2)
                    .Play<LevelStep_DamageMotor>(2, Hit::Damage, 1.f)
                    .Do([this] { OfferPower("m014_msg_04_4engines"); })
                    .Wait(3)
                    .Play<LevelStep_DamageMotor>(0, Hit::Damage, 1.f)
                    .Wait(2)
                    .Play<LevelStep_DamageMotor>(3, Hit::Damage, 1.f);
        else
            starting.Wait(5)
                    .Play<LevelStep_DamageMotor>(0, Hit::Damage, 1.f)
                    .Do([this] { OfferPower("m014_msg_04_2engines"); })
                    .Wait(6);

        starting.Do([this] { AskForPower(); })
                .Say("m014_msg_06");
        stopping.Then<LevelStep_QrLandingStopTutorial>("m014_msg_07", Here());
        finish.Then<LevelStep_Success>("m014_msg_08");
        Plan({starting, stopping, finish});
        helpsInStall = false;
    }

private:
    static bool HasPower() { return InputManager::ActiveInputManager->isApuOn(); }
    void OfferPower(const char* key) {
        if (HasPower()) return;
        Told offer(STARTING);
        offer.Then<LevelStep_QrChangePanel>({key, Stays}, 4);
        PlayNext(offer);
    }
    void AskForPower() {
        if (HasPower()) return;
        Told ask(STARTING);
        if (panels.CurrentPanelIndex() != 4) ask.Then<LevelStep_QrChangePanel>(nullptr, 4);
        ask.Then<LevelStep_ApuOn>("m014_msg_05");
        PlayNext(ask);
    }
    Told starting{STARTING}, stopping{STOPPING}, finish{FINISH};
    bool m_ledDown = false;
};
COMPONENT(Level_M014, Level_Mission)

// ---- 18: fire ---------------------------------------------------------------------------------------------------------------------------
class Level_M018 : public Level_Mission {
protected:
    enum { STARTING, ENGINE1_DAMAGE, ENGINE2_DAMAGE, END_ANTIFIRE, STOPPING, FINISH };

    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Few, 1500); }
    void OnCreate() override {
        Level_Mission::OnCreate();
        StartSpeed = 100;
        StartPotenza = 0.5f;
    }

    void createLevelSteps() override {
        const bool four = ActiveAircraft->goEngineManager->engines.size() == 4;
        const int burning = four ? 3 : 1;
        const MessageOptions its{.localizationParams = {burning + 1}}, itsStays{.hideAtEnd = false, .localizationParams = {burning + 1}};

        starting.Say("m018_msg_01")
                .Wait(5);

        engine1Damage.Play<LevelStep_DamageMotor>(burning, Hit::Damage, four ? 0.05f : 0.1f)
                     .Say("m018_msg_02", its)
                     .Wait(5)
                     .Play<LevelStep_DamageMotor>(burning, Hit::Explode)
                     .Then<LevelStep_QrChangePanel>({"m018_msg_03", itsStays}, 1);
        if (four) engine1Damage.Then<LevelStep_EngineFire>({"m018_msg_03", its}, burning);
        else engine1Damage.Then<LevelStep_EngineFire>({"m018_msg_03", its}, burning, "1_FireSwitch2", "click0");
        engine1Broked = std::make_shared<LevelStep_EngineBroked>(burning);

        if (four) {
            engine2Damage.Play<LevelStep_DamageMotor>(2, Hit::Damage, 0.05f)
                         .Say("m018_msg_04", {.localizationParams = {3}})
                         .Say("m018_msg_05", {.localizationParams = {3}})
                         .Wait(5)
                         .Play<LevelStep_DamageMotor>(2, Hit::Explode)
                         .Then<LevelStep_EngineFire>("m018_msg_06", 2);
            engine2Broked = std::make_shared<LevelStep_EngineBroked>(2);
        }

        endAntifire.Wait(3)
                   .Say("m018_msg_07");
        stopping.Then<LevelStep_QrLandingStopTutorial>("m018_msg_08", Here());
        finish.Then<LevelStep_Success>("m018_msg_09");
        burntOut.Say("m018_msg_antifire")
                .Wait(3);
        Plan({starting, engine1Damage, engine2Damage, endAntifire, stopping, finish});
        watchesWhileTalking = true;
    }

    // An engine that has burnt out needs no handle any more.
    void Watch() override {
        if (PhaseNow() == ENGINE1_DAMAGE && !engine1Broked->isAccomplished()) {
            if (engine2Damage.empty()) PlayInstead({burntOut, stopping, finish});
            else PlayInstead({engine2Damage, endAntifire, stopping, finish});
        } else if (PhaseNow() == ENGINE2_DAMAGE && engine2Broked && !engine2Broked->isAccomplished()) {
            PlayInstead({burntOut, stopping, finish});
        }
    }

private:
    Told starting{STARTING}, engine1Damage{ENGINE1_DAMAGE}, engine2Damage{ENGINE2_DAMAGE}, endAntifire{END_ANTIFIRE}, stopping{STOPPING};
    Told finish{FINISH}, burntOut{END_ANTIFIRE};
    std::shared_ptr<LevelStep> engine1Broked, engine2Broked;
};
COMPONENT(Level_M018, Level_Mission)

}  // namespace game
