#include "../live_flight.h"
#include "app/texts/localization.h"
#include "backend/titledata/license_data.h"
#include "flight/missions/level_mission.h"
#include "services/analytics.h"
#include "world/flights/mission_helper.h"
#include "world/rw_main.h"

namespace game {

// A mission whose rules the test decides on.
class TrialMission : public Level_Mission {
public:
    Told talk{7}, other{8};
    int watched = 0;
    std::function<void()> rule = [] {};

    void createLevelSteps() override {
        talk.Play<LevelStep_NeverEnd>();
        other.Play<LevelStep_NeverEnd>();
        Plan({talk});
    }
    void LoadWeatherSet() override { SetWeather(RW_WeatherType::Clear, RW_CloudType::Few, 1500); }
    void Watch() override { ++watched, rule(); }
    using Level_Mission::Fail, Level_Mission::PhaseNow, Level_Mission::PlayFirst, Level_Mission::PlayInstead, Level_Mission::PlayNext,
        Level_Mission::timer;
};
COMPONENT(TrialMission, Level_Mission)

// What we are told about players.
struct Heard : Analytics {
    std::string events;
    void Initialize() override {}
    void DesignEvent(const std::string& id) override { events += id + ' '; }
    void ResourceEvent(Flow, std::optional<std::string>, float, std::optional<std::string>, const std::string&) override {}
    void SetDimension(int, std::optional<std::string>) override {}
};

struct Missions : LiveFlight {
    TrialMission& Begin() {
        RW_Main::Init();
        auto licence = std::make_shared<LicenseData>();
        licence->LicenseID = "A1_L3";
        licence->TutorialID = 6;
        licence->AirplaneID = "A320";
        auto activity = MissionHelper::CreateLicenseActivity(licence);
        activity->LevelClass = "TrialMission";
        Start(activity);
        return dynamic_cast<TrialMission&>(*Level::ActiveLevel);
    }
};

TEST_F(Missions, DoOneOfThreeThingsWhenSomethingHappens) {
    TrialMission& mission = Begin();
    EXPECT_TRUE(Until([&] { return mission.watched > 0; }));
    EXPECT_EQ(mission.PhaseNow(), 7);

    Told hint(3);
    hint.Wait(0.5f);
    mission.PlayFirst(hint);
    EXPECT_EQ(mission.PhaseNow(), 3);
    Frames(60);
    EXPECT_EQ(mission.PhaseNow(), 7) << "then the task goes on";

    mission.PlayInstead({mission.other, mission.talk});
    EXPECT_EQ(mission.PhaseNow(), 8);
    EXPECT_EQ(mission.script.Steps.size(), 2u);

    // Whoever fails hears it once, and we hear where.
    auto analytics = std::make_unique<Heard>();
    Heard& heard = *analytics;
    Analytics::Set(std::move(analytics));
    mission.Fail("mission_fail_time");
    mission.Fail("mission_fail_exam");
    EXPECT_EQ(Master::GameState, eGameState::GAMEOVER);
    EXPECT_EQ(mission.EndMessage, Localization::Get("mission_fail_time"));
    EXPECT_EQ(heard.events, "HANGARDETAIL:LicenseStep:A1_L3:LS_NeverEnd_:0 ");
    const int before = mission.watched;
    Frames(10);
    EXPECT_EQ(mission.watched, before) << "the flight is over";
}

// Whoever waits for too long reads what for.
TEST_F(Missions, TakeTenMinutesAtMost) {
    TrialMission& mission = Begin();
    Told asks(9);
    asks.Say("m005_msg_05", {.duration = 0.1f})
        .Play<LevelStep_NeverEnd>();
    mission.PlayInstead({asks});
    mission.timer = Level_Mission::MissionLimitTime - 0.5f;
    Frames(15);
    EXPECT_EQ(Master::GameState, eGameState::PLAYING);
    Frames(30);
    EXPECT_EQ(mission.EndMessage, "Time is up. This was still to do:\n" + Localization::Get("m005_msg_05"));

    // Nothing is left to do for who is being praised.
    Told praises(10);
    praises.Then<LevelStep_Success>("m005_msg_11");
    Master::GameState = eGameState::PLAYING;
    mission.PlayInstead({praises});
    mission.MissionTimeOut();
    EXPECT_EQ(mission.EndMessage, Localization::Get("mission_fail_time"));
}

}  // namespace game
