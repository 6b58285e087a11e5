#include "../levels/whole_flight.h"
#include "aircraft/state_manager.h"
#include "flight/controls/single_control_manager.h"
#include "flight/guidance/targets.h"
#include "flight/missions/level_mission.h"
#include "flight/steps/gear_steps.h"
#include "flight/steps/navigation_steps.h"
#include "flight/steps/system_steps.h"
#include "flight/overlay/text_message_entity.h"
#include "flight/traffic/cross_steps.h"
#include "world/flights/tutorial_configs.h"
#include "world/navigation/rw_ils.h"

namespace game {

// Flown by a pilot who does what the words and the pointing hand tell him. tools/fly-everywhere sends him to all exams.
//     MISSION="M004 AT42" build/dev/tests --gtest_also_run_disabled_tests --gtest_filter='MissionFlights*AsTold'
struct MissionFlights : WholeFlight {
    std::string last;
    void Follow(float seconds) {
        const Level& flight = *Level::ActiveLevel;
        const auto& words = Manager::instance->GUIMessage->CurrentMessage();
        const LevelStep* step = flight.script.CurrentStep.get();
        const std::string now = Format("{0} {1}", step ? NameOf(typeid(*step)) : "", words ? words->text : "");
        if (now == std::exchange(last, now)) return;
        const Aircraft& plane = *flight.ActiveAircraft;
        std::printf("%5.1f s %5.0f m %4.0f kn  %s\n", seconds, plane.Altitude, plane.Velocita / Knot, now.c_str());
        std::fflush(stdout);
    }
};
TEST_F(MissionFlights, DISABLED_AsTold) {
    const char* mission = std::getenv("MISSION");
    ASSERT_TRUE(mission) << "MISSION says which: M004 AT42";
    TakeManner();
    meanwhile = [this](float seconds) { Follow(seconds); };
    Fly(mission);
    std::printf("%s\n", Level::ActiveLevel->EndMessage.c_str());
}

TEST_F(MissionFlights, EachLessonHasItsFlight) {
    for (int mission = 0; mission < 50; ++mission) {
        if (mission == 40) continue;                   // there is none
        EXPECT_TRUE(ComponentClass::Find(TutorialConfigs::GetTutorialConfig(mission).missionType)) << mission;
    }
}

TEST_F(MissionFlights, AsksForTheGearOnceItsLeverMoves) {
    float asked = 0;                                   // m/s
    meanwhile = [&](float) {
        const bool asks = dynamic_cast<LevelStep_GearDown*>(Level::ActiveLevel->script.CurrentStep.get());
        if (asks && !asked) asked = StateManager::ActiveStateManager->Speed();
    };
    Fly("M004 AT42");
    EXPECT_GT(asked, 0);
    EXPECT_LT(asked, Level::ActiveLevel->AircraftModel->VLO) << "\"Too fast for the gear\", it answers";
}

// The first airplane of his life waits for him: it doesn't roll over while he looks for the keys.
TEST_F(MissionFlights, TheFirstOneStaysUprightWhileHeLooks) {
    Start("M000 S340");
    StayAlone();
    Level& lesson = *Level::ActiveLevel;
    constexpr int systems = 4, engines = 1, steering = 5, landing = 6;   // panels, and phases of the lesson
    float bank = 0, his = 0;                           // degrees; seconds
    for (int i = 0; i < 30 * 60 && his < 5; ++i) {
        Frames(1, 1 / 30.f);
        const auto& step = lesson.script.CurrentStep;
        if (dynamic_cast<LevelStep_QrChangePanel*>(step.get()))
            lesson.panels.SetCurrentPanelIndex(step->levelPhaseID == 2 ? systems : engines);
        if (step && step->levelPhaseID >= steering) bank = std::max(bank, std::abs(WrapAngle(lesson.ActiveAircraft->node->LocalEuler().z)));
        if (step && step->levelPhaseID == landing) his += 1 / 30.f;
    }
    EXPECT_GE(his, 5) << "he was never left to himself";
    EXPECT_LT(bank, 25);
}

// "Turn until it's straight ahead of us": the pin that he sees stands where his teacher means.
TEST_F(MissionFlights, ThePinOfTheFirstTurnStandsWhereItLeads) {
    Start("M001 S340");
    const RW_FlightPoint& next = RW_Main::Flight->FlightPath.at(1);
    bool hasPin = false;
    for (auto& pin : Node::FindAll<RW_FlightPointTarget>()) {
        if (pin->PointIndex != Level_LiveBase::NextFlightPointIndex) continue;
        hasPin = true;
        EXPECT_LT(glm::distance(pin->node->Position(), RW_WorldManager::instance->WorldPositionFromCoords(next, next.Altitude)), 1) << "metres";
    }
    EXPECT_TRUE(hasPin);
}

// "Turn until it's straight ahead of us": he holds the arrow key until it is.
TEST_F(MissionFlights, TheFirstTurnIsFlownByWhoHoldsTheArrow) {
    Aircraft& plane = Start("M001 S340");
    const auto& step = Level::ActiveLevel->script.CurrentStep;
    auto turns = [&] { return dynamic_cast<LevelStep_AlignNextFlightPoint*>(step.get()); };
    const float away = plane.node->LocalEuler().y;     // degrees: along the runway
    Player player(*Level::ActiveLevel);
    for (int i = 0; i < 30 * 120 && !turns(); ++i) {
        player.Fly();
        Frames(1, 1 / 30.f);
        if (plane.Altitude > 100) plane.node->SetRotation(FromEuler({-5, away, 0}));     // he hasn't turned yet
    }
    ASSERT_TRUE(turns());

    float bank = 0;                                    // degrees
    Input::Events::Key("LeftArrow", true);
    for (int i = 0; i < 30 * 30 && turns(); ++i) {
        Frames(1, 1 / 30.f);
        bank = std::max(bank, std::abs(WrapAngle(plane.node->LocalEuler().z)));
    }
    Input::Events::Key("LeftArrow", false);
    EXPECT_FALSE(turns()) << "it lies on its side, and doesn't turn";
    EXPECT_LT(bank, 45);
}

TEST_F(MissionFlights, AReadoutIsSeenOnceItIsSpokenOf) {
    Start("M001 S340");
    for (const char* name : {"0_Speed", "0_Altitude", "0_Radar"}) {
        auto readout = Manager::instance->getControl(name);
        ASSERT_TRUE(readout) << name;
        EXPECT_FALSE(readout->node->Active()) << name;
        readout->node->SetActive(true);                // as the step does that speaks of it
        EXPECT_TRUE(readout->node->Active()) << name;
    }
}

// Who stands before one that crosses hears that it is his turn once it is.
TEST_F(MissionFlights, TheWayIsClearWhereNobodyCrossesIt) {
    bool isTold = false;
    meanwhile = [&](float seconds) {
        const auto& words = Manager::instance->GUIMessage->CurrentMessage();
        if (!words || words->key != "msg_crosspath_resume") return;
        isTold = true;
        EXPECT_FALSE(SomebodyCrosses()) << seconds << " s";
    };
    Fly("M003 S340");
    EXPECT_TRUE(isTold);
}

// Others take off there, and nobody has told them that he turns back.
TEST_F(MissionFlights, WhoComesBackHasTheRunwayForHimself) {
    Start("M036 B767");
    Player player(*Level::ActiveLevel);
    const auto home = RW_Main::Flight->departureAirport();
    const auto way = [] { return RW_Main::Flight->FlightPath.back(); };
    for (int i = 0; i < 30 * 120 && way().Airport != home; ++i) {
        player.Fly();
        Frames(1, 1 / 30.f);
    }
    const auto runway = RW_ILS::OfRunway(home->Ident, way().Ident.substr(2));             // "RW27"
    ASSERT_TRUE(runway) << "he never turned back";
    EXPECT_TRUE(runway->IsRunwayBusy);
}

// Whoever does nothing learns nothing: he hears why.
TEST_F(MissionFlights, DoingNothingLosesThem) {
    for (const char* mission : {"M002 S340", "M019 E190"}) {
        Start(mission);
        StayAlone();
        for (int i = 0; i < 30 * 660 && Master::GameState != eGameState::GAMEOVER; ++i) Frames(1, 1 / 30.f);
        EXPECT_EQ(Master::GameState, eGameState::GAMEOVER) << mission;
        EXPECT_NE(Level::ActiveLevel->EndMessage, "") << mission;
    }
}

}  // namespace game
