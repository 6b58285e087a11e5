#include "script_test.h"

#include "flight/traffic/cross_path.h"
#include "flight/ground/road_signs.h"
#include "flight/ground/taxiway_manager.h"
#include "flight/steps/altitude_steps.h"
#include "flight/missions/license_config.h"

namespace game {

struct Exams : ScriptTest {
    Exams() { Sit("A320"); }
};

TEST_F(Exams, EachIsToldInItsFile) {
    struct {
        const char* name;
        size_t phases;
    } exams[] = {
        {"RejectedTakeoffConfig", 3}, {"SafetyTakeoffConfig", 2}, {"ReverseAileronsConfig", 2}, {"ReverseAileronsAdvancedConfig", 3}};
    for (auto& exam : exams) {
        auto config = Resources::Load<LicenseConfig>(std::string("Exams/") + exam.name);
        ASSERT_TRUE(config) << exam.name;
        auto phases = config->GeneratePhases();
        EXPECT_EQ(phases.size(), exam.phases) << exam.name;
        for (auto& phase : phases) for (auto& step : phase) EXPECT_EQ(step->levelPhaseID, phase.levelPhaseID);
        EXPECT_EQ(config->GenerateGameOverPhase().levelPhaseID, int(exam.phases));
    }
}

TEST_F(Exams, ARowIsAStepAndPerhapsAWait) {
    auto kinds = [](const LevelStepWrapper& row) {
        Told phase(0);
        row.TellTo(phase);
        std::string all;
        for (auto& told : phase) {
            const LevelStep& step = *told;
            all += NameOf(typeid(step)) + ' ';
        }
        return all;
    };
    using Kind = LevelStepConfig::Kind;
    EXPECT_EQ(kinds({.levelStep = {.kind = Kind::Message}}), "");
    EXPECT_EQ(kinds({.levelStep = {.kind = Kind::Message}, .delay = 3}), "LevelStep_Wait ");
    EXPECT_EQ(kinds({.levelStep = {.kind = Kind::TakeOff, .altitude = 500, .distance = 1200}, .messageKey = "up", .delay = 1}),
        "LevelStep_TakeOff LevelStep_Wait ");
    EXPECT_NEAR((LevelStepConfig{.speedToReach = 150}.GetSpeed()), 77.1666f, 1e-3);
    EXPECT_NEAR((LevelStepConfig{.speedType = SpeedType::Vr1, .speedToReach = 10}.GetSpeed()), flight->ActiveAircraft->VR1 + 10, 1e-3);
}

TEST_F(Exams, TheWrongAnswerEndsIt) {
    flight->script.Steps = Resources::Load<LicenseConfig>("Exams/RejectedTakeoffConfig")->GenerateGameOverPhase();
    flight->script.SetStep(0);
    Frames(600);
    EXPECT_NE(flight->lostBy, "");
}

TEST_F(Exams, StopSignsStandAheadOfTheAirplane) {
    auto& signs = Node::Make("Signs").Add<RoadSigns>();
    Play<LevelStep_ShowCrossSigns>(nullptr);
    Frames(30);
    const Vec3 at = flight->ActiveAircraft->node->Position(), left = signs.leftStopSignal->Position(),
               right = signs.rightStopSignal->Position();
    EXPECT_NEAR(right.x - left.x, 40, 0.1f);
    EXPECT_NEAR(left.z - at.z, 100, 0.1f);
    EXPECT_TRUE(signs.leftStopSignal->ActiveSelf());
    Play<LevelStep_HideCrossSigns>(nullptr);
    Frames(60);
    EXPECT_FALSE(signs.leftStopSignal->ActiveSelf());
}

TEST_F(Exams, ACrossingAirplaneMayHaveStartedBefore) {
    auto& airport = Node::Make("Airport");
    TaxiwayManager::instance = &airport.Add<TaxiwayManager>();
    auto& crossings = airport.GetOrAdd<CrossPathManager>();
    auto step = std::make_shared<LevelStep_TriggerCrossPath>(nullptr);
    auto& other = Node::Make("Other").Add<CrossPathAINav>();
    crossings.OnAircraftStart(other);
    Play(step);
    EXPECT_TRUE(Done());
}

}  // namespace game
