#include "../landing_pilot.h"

#include "flight/scoring/score_manager.h"

namespace game {

// From the best to the worst, as a captain would put them.
static const std::vector<Manner> manners{
    {.name = "perfect"},
    {.name = "lands a bit late", .sink = 1.3f},
    {.name = "a little aside", .aside = 120, .sink = 1.7f},
    {.name = "high and aside", .aside = 150, .above = 40, .sink = 2},
    {.name = "firm", .aside = 150, .above = 40, .sink = 2.8f},
    {.name = "rocks", .aside = 150, .above = 50, .rocks = 30, .sink = 3},
    {.name = "rocks and jerks", .aside = 150, .above = 60, .rocks = 40, .jerks = 5, .sink = 3.4f},
    {.name = "wild", .aside = 200, .above = 80, .rocks = 44, .jerks = 6, .sink = 4},
    {.name = "mad", .aside = 300, .above = 100, .rocks = 55, .jerks = 12, .sink = 5},
    {.name = "rude", .aside = 400, .above = 150, .rocks = 150, .jerks = 15, .sink = 14},
};

struct Pilots : LiveFlight {
    std::string report;
    struct Marks { float score, debrief; };             // 0 to 1. A lost flight gets nothing
    Marks Judge(const Manner& manner) {
        Start("EGLL LFPG A320 landing clear");
        {
            LandingPilot pilot(manner);
            while (pilot.Fly()) Frames(1);
        }
        using Line = ActivityScoreType;
        auto& judge = ScoreManager::Instance();
        const bool won = Master::GameState == eGameState::WIN;
        const float total = judge.ScoreFactors().CalculateScoreDetails(*judge.PlayerScore, *level(), {Line::FlightPath, Line::PassengerComfort, Line::TouchdownSoftness}).TotalScore;
        report += Format("{0} {1:0.000} touchdown {2:0.0} m/s, comfort {3:0.0}, landing {4:0.0}, {5} {6}\n", manner.name, total, judge.LandingVerticalSpeed(),
                         level()->StatsComfort(), level()->StatsLanding(), ToJson(*judge.PlayerScore), level()->EndMessage);
        return won ? Marks{total, (level()->StatsFlightPath() + level()->StatsComfort() + level()->StatsLanding()) / 3} : Marks{};
    }
    void ExpectInOrder(const std::vector<Manner>& pilots) {
        Marks before{2, 1};
        for (auto& manner : pilots) {
            const Marks now = Judge(manner);
            EXPECT_LT(now.score, before.score) << manner.name;
            EXPECT_LE(now.debrief, before.debrief) << manner.name;       // it only knows a few grades
            before = now;
        }
    }
};

TEST_F(Pilots, GentleOnesAreJudgedBetterThanRudeOnes) { ExpectInOrder({manners[0], manners[6]}); }

// Takes a minute: build/dev/tests --gtest_also_run_disabled_tests --gtest_filter=Pilots*
TEST_F(Pilots, DISABLED_TenInTheRightOrder) {
    ExpectInOrder(manners);
    puts(report.c_str());
}

}  // namespace game
