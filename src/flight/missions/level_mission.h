#pragma once
#include "flight/guidance/flight_path_ribbon.h"
#include "flight/guidance/taxiway_path_ribbon.h"
#include "flight/levels/level_live_base.h"
#include "flight/steps/told.h"
#include "world/weather/rw_weather.h"

namespace game {

// A training mission: a flight that teaches something, flown as the exam of a licence. Each is a class named after its number, Level_M004.
//
// It tells its phases in createLevelSteps and plans them. Each frame it may look at what the pilot does, and then does one of three things:
// it plays other phases instead, it plays one first, or it fails.
//
//     void Level_M006::createLevelSteps() {
//         landing.Say("m006_msg_01").Then<LevelStep_GearDown>("m006_msg_03");
//         finish.Play<LevelStep_Success>(...);
//         Plan({landing, finish});
//     }
//     void Level_M006::Watch() {
//         if (PhaseNow() == LANDING && ActiveAircraft->Stands()) PlayInstead({finish});
//     }
class Level_Mission : public Level_LiveBase {
public:
    static constexpr float MissionLimitTime = 600;                       // seconds
    static constexpr int Grades = 3;                                     // how hard an exam can be

    void StartMission() override;
    void SetResumed() override;
    using Level_LiveBase::GameOver;
    void GameOver(const std::string& Message) override;
    void MissionTimeOut() override;
    void ShowWinSummary() override;
    void ShowGameOverSummary() override;

protected:
    using Phases = std::initializer_list<std::reference_wrapper<const LevelPhase>>;

    void OnUpdate() override;
    void OnLateUpdate() override;

    void Plan(Phases phases);                                            // they are flown in this order
    int PhaseNow() const { return script.CurrentStep ? script.CurrentStep->levelPhaseID : -1; }

    // ---- What the pilot has at hand. All else of the first panel stays as it is.
    void HideReadouts();                                                 // each comes back when somebody speaks of it
    void ShowBrakes(bool show);                                          // the lever beside the gear's
    void ShowChoosers(bool left, bool right);                            // of the panels
    bool helpsInStall = true;                                            // a stall is ended before all else

    // ---- When something happens
    virtual void Watch() {}                                              // each frame in which nobody speaks and no stall has to be ended
    bool watchesWhileTalking = false;                                    // somebody may speak meanwhile
    void PlayInstead(Phases phases);                                     // in place of all that was planned
    void PlayFirst(const LevelPhase& phase);                             // at once; then the present step begins anew
    void PlayNext(const LevelPhase& phase);                              // when the present step is done
    void Fail(const char* key);                                          // the text tells why

    // ---- How it begins
    // Nothing changes it any more. Clouds in metres above the airport, wind in m/s and where it comes from.
    void SetWeather(RW_WeatherType type, RW_CloudType clouds, float cloudBase, float wind = 0, float direction = 0);
    void SetFuel(float left, float right);                               // 0 to 1 of each tank
    void StayBelow(float metres);                                        // where it is placed
    void LetRescuersWait();                                              // beside the runways. Call it before the base's OnCreate

    static std::string InKnots(float speed);                             // m/s, as one reads them
    static const std::string& Here();                                    // the airport at which it is flown: its ident
    static float OverSea(float metres);                                  // as a height above that airport

    // ---- What the words need
    // -1: as long as it needs
    static MessageOptions FromTower(std::vector<Arg> values = {}, float seconds = -1, bool hideAtEnd = true);
    static std::string PilotsName();                                     // as one speaks to him; "captain" to a guest

    static int Grade(int otherwise = 0);                                 // how hard this exam is, from 0; `otherwise` when it is none

    float timer = 0;                                                     // seconds since the start

private:
    void ReportFailedStep();
    void EndBesideRunway();
    void LeadOnBehindFallingAir();
    float m_besideRunway = 0;                                            // seconds that it has stood there
    float m_calm = 1e9f;                                                 // seconds since the air fell
    bool m_timeOutTriggered = false;                                     // the clock has said all it had to
};

// Something happens on the way down, and then one lands. Who stands on the runway has won, also when it was still being explained.
class Level_LandingMission : public Level_Mission {
protected:
    void Watch() override { if (PhaseNow() == mainevent.levelPhaseID && stopStep->isAccomplished()) PlayInstead({finish}); }
    Told mainevent{0}, stopping{1}, finish{2};
    std::shared_ptr<LevelStep> stopStep;                                 // he stands
};

}  // namespace game
