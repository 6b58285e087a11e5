#include "../steps/script_test.h"

#include "flight/scoring/level_stats.h"
#include "flight/scoring/score_manager.h"
#include "world/flights/rw_flight_activity.h"

namespace game {

struct Scoring : ScriptTest {
    ScoreManager& judge = ScoreManager::Instance();
};

TEST_F(Scoring, OnlyTheHighestThresholdBelowTheSampleCosts) {
    const std::vector<Threshold> list{{10, 1}, {20, 5}, {30, 10}};
    auto cost = [&](float sample) { auto* t = ScoreManager::GetThreshold(sample, list); return t ? t->PenaltyAmount : 0; };
    EXPECT_EQ(cost(10), 0);
    EXPECT_EQ(cost(10.1f), 1);
    EXPECT_EQ(cost(25), 5);
    EXPECT_EQ(cost(30), 5);
    EXPECT_EQ(cost(300), 10);
    EXPECT_EQ(ScoreManager::GetThreshold(5, {}), nullptr);
}

TEST_F(Scoring, PointsAreLostForEachSecondAndComeBackWithTheNextFlight) {
    for (int i = 0; i < 1000; ++i) judge.SetRoll(90);
    judge.SetLandingVerticalSpeed(0.5f);
    auto flown = judge.PlayerScore;
    EXPECT_EQ(flown->RollScore, 0);
    EXPECT_EQ(flown->AccelerationScore, 100);
    EXPECT_GT(flown->LandingScore, 95);
    judge.SetLandingVerticalSpeed(8);
    EXPECT_EQ(flown->LandingScore, 0);
    judge.ClearScore();
    EXPECT_EQ(judge.PlayerScore->RollScore, 100);
    EXPECT_EQ(flown->RollScore, 0);                    // the debrief still has it
}

TEST_F(Scoring, EachLineOfTheDebriefIsMadeOfItsMeasures) {
    using Line = ActivityScoreType;
    using What = PlayerScoreType;
    const ScoreFactorContainer factors{{{Line::PassengerComfort, 2, {{What::Roll, 1}, {What::Acceleration, 1}}},
        {Line::DockAtFinger, 1, {{What::Gate, 3}}}, {Line::Engines, 0, {}}}};
    const PlayerScore score{.AccelerationScore = 60, .RollScore = 80};
    flight->marks.Gate = 1;
    EXPECT_NEAR(factors.GetFactors(Line::PassengerComfort)->CalculateScore(score, *flight), 0.7f, 1e-5);
    EXPECT_NEAR(factors.CalculateScore(score, *flight, {Line::PassengerComfort}), 0.35f, 1e-5);
    auto total = factors.CalculateScoreDetails(score, *flight, {Line::PassengerComfort, Line::TaxiwayAccuracy, Line::DockAtFinger});
    EXPECT_NEAR(total.TotalScore, 0.8f, 1e-5);
    EXPECT_EQ(total.FactorSize, 3);
    EXPECT_EQ(total.Scores.size(), 2u);                // nothing counts for the way over the airport
    EXPECT_EQ(factors.CalculateScore(score, *flight, {Line::Engines}), 0);
}

TEST_F(Scoring, TheBackendHearsWhatCounts) {
    auto activity = RW_FlightActivity::Create(std::make_shared<RW_Flight>(), RW_FlightActivityState::PLAYABLE);
    activity->Type = RW_FlightActivityType::LANDING;
    flight->marks.Comfort = 0.87f;
    flight->marks.Landing = 0.701f;
    LevelStats stats;
    stats.Init(*flight, *activity, true);
    EXPECT_EQ(stats.FlightPathD, 0);
    stats.Init(*flight, *activity, false);
    EXPECT_EQ(stats.Serialize(),
        R"({"FlightPath":100,"FlightPathD":100,"GForce":87,"GForceD":100,"Landing":71,"LandingD":100,"TaxiPath":0,"TaxiPathD":0,"Gate":0,"GateD":0,"Engine":0,"EngineD":0})");
}

}  // namespace game
