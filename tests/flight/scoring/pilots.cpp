#include "../landing_pilot.h"
#include "../levels/player.h"

#include "flight/scoring/score_manager.h"
#include "flight/traffic/rw_flight_manager_in_game.h"

#include <numeric>

namespace game {

// From the best to the worst, as a captain would put them.
static const std::vector<Manner> manners{
    {.name = "perfect"},
    {.name = "lands a bit late", .aside = 40, .sink = 1.4f},
    {.name = "a little aside", .aside = 120, .sink = 1.7f},
    {.name = "high and aside", .aside = 150, .above = 40, .sink = 2.1f},
    {.name = "firm", .aside = 150, .above = 40, .sink = 2.8f},
    {.name = "rocks", .aside = 150, .above = 50, .rocks = 30, .sink = 3},
    {.name = "rocks and jerks", .aside = 150, .above = 60, .rocks = 40, .jerks = 5, .sink = 3.4f},
    {.name = "wild", .aside = 200, .above = 80, .rocks = 44, .jerks = 6, .sink = 4},
    {.name = "mad", .aside = 300, .above = 100, .rocks = 55, .jerks = 12, .sink = 5},
    {.name = "rude", .aside = 400, .above = 150, .rocks = 150, .jerks = 15, .sink = 14},
};

// Those who only take off.
static const std::vector<Manner> climbers{
    {.name = "perfect"},
    {.name = "a little aside", .aside = 90},
    {.name = "aside and high", .aside = 170, .above = 60},
    {.name = "not where he should be", .aside = 250, .above = 140},
    {.name = "rocks", .aside = 250, .above = 140, .rocks = 32},
    {.name = "rocks and jerks", .aside = 250, .above = 140, .rocks = 38, .jerks = 5},
    {.name = "careless", .aside = 300, .above = 160, .rocks = 45, .jerks = 8},
    {.name = "wild", .aside = 420, .above = 200, .rocks = 52, .jerks = 11},
    {.name = "mad", .aside = 500, .above = 320, .rocks = 60, .jerks = 14},
    {.name = "rude", .aside = 900, .above = 400, .rocks = 75, .jerks = 18},
};

struct Pilots : LiveFlight {
    std::string report;
    struct Marks { float score, debrief; };             // 0 to 1. A lost flight gets nothing
    Marks Judge(const Manner& manner, const std::string& flight) {
        Start("EGLL LFPG A320 clear " + flight);
        if (flight == "landing") {
            LandingPilot pilot(manner);
            while (pilot.Fly()) Frames(1);
        } else {
            if (auto traffic = RW_FlightManagerInGame::instance) {         // each day's is another one
                traffic->RemoveOtherAirplaneInArea(Vec3(0), 1e7f);
                traffic->node->Remove(*traffic);
            }
            Player pilot(*level());
            pilot.manner = manner;
            for (int i = 0; i < 60 * 60 * 30 && !pilot.Done(); ++i) pilot.Fly(), Frames(1, 1 / 30.f);
        }
        using Line = ActivityScoreType;
        std::vector<Line> lines{Line::FlightPath, Line::PassengerComfort};
        std::vector<float> marks{level()->marks.FlightPath, level()->marks.Comfort};
        if (flight != "takeoff") lines.push_back(Line::TouchdownSoftness), marks.push_back(level()->marks.Landing);
        if (flight == "flight") {
            lines.insert(lines.end(), {Line::DockAtFinger, Line::Engines, Line::TaxiwayAccuracy});
            marks.insert(marks.end(), {level()->marks.Gate, level()->marks.Engines, level()->marks.TaxiwayPath});
        }
        auto& judge = ScoreManager::Instance();
        const float total = judge.ScoreFactors().CalculateScoreDetails(*judge.PlayerScore, *level(), lines).TotalScore;
        report += Format("{0} {1:0.000} touchdown {2:0.0} m/s, {3}, marks", manner.name, total, judge.LandingVerticalSpeed(),
            ToJson(*judge.PlayerScore));
        for (float mark : marks) report += Format(" {0:0.00}", mark);
        report += ' ' + level()->EndMessage + '\n';
        return Master::GameState == eGameState::WIN ? Marks{total, std::accumulate(marks.begin(), marks.end(), 0.f) / float(marks.size())}
                                                    : Marks{};
    }
    void ExpectInOrder(const std::vector<Manner>& pilots, const std::string& flight) {
        Marks before{2, 1};
        for (auto& manner : pilots) {
            const Marks now = Judge(manner, flight);
            if (now.score > 0 || before.score > 0) EXPECT_LT(now.score, before.score) << manner.name;         // else both have lost
            EXPECT_LE(now.debrief, before.debrief) << manner.name;       // it only knows a few grades
            before = now;
        }
        if (pilots.size() > 2) puts(report.c_str());
    }
};

TEST_F(Pilots, GentleOnesAreJudgedBetterThanRudeOnes) { ExpectInOrder({manners[0], manners[6]}, "landing"); }

// Take minutes: build/dev/tests --gtest_also_run_disabled_tests --gtest_filter=Pilots*
TEST_F(Pilots, DISABLED_TenLandInTheRightOrder) { ExpectInOrder(manners, "landing"); }
TEST_F(Pilots, DISABLED_TenTakeOffInTheRightOrder) { ExpectInOrder(climbers, "takeoff"); }
TEST_F(Pilots, DISABLED_WholeFlightsAreInTheRightOrder) { ExpectInOrder(manners, "flight"); }

}  // namespace game
