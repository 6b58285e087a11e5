#include "../live_flight.h"

#include "aircraft/systems/wheel.h"
#include "app/texts/localization.h"
#include "engine/ui_kit.h"
#include "flight/controls/input_manager.h"
#include "flight/flown.h"
#include "flight/levels/level_live_base.h"
#include "flight/scoring/score_manager.h"
#include "ui/application_context.h"
#include "ui/popups/ui_popup_content.h"
#include "ui/ui_manager.h"
#include "world/navigation/rw_ils.h"

namespace game {

// How a landing is marked, and what the page says that ends it.
struct Touchdowns : LiveFlight {
    static InputManager& Hands() { return *InputManager::ActiveInputManager; }
    void ComeDown() {
        Start("SBGL SBSP S340 landing clear");
        Hands().AnimLandingGearDown();
        Frames(14 * 30, 1 / 30.f);
        Hands().setAutoPilot_SPD_On(false);
        Hands().SetPotenza(0);
    }
    // So many metres above the runway and right of its middle, at so many m/s up.
    void FlyAt(float height, float aside, float climbs) {
        Aircraft& plane = *level()->ActiveAircraft;
        const Node& runway = *Live()->LandingRunway()->node;
        plane.SetPosition(runway.ToWorld() * Vec4(aside, plane.HeightFromTerrainAtStart + height, 400, 1));
        plane.node->SetRotation(runway.Rotation());
        plane.RigidBody->velocity = plane.Velocity = runway.Forward() * plane.VRef + Vec3(0, climbs, 0);
    }
    bool TouchesDown() {
        const Aircraft& plane = *level()->ActiveAircraft;
        return Until([&] { return plane.Flies(); }) && Until([&] { return !plane.Flies() && !plane.AtterratoIn.empty(); });
    }
    void Stop() {
        for (int i = 0; i < 60 * 30 && Master::GameState == eGameState::PLAYING; ++i) {
            if (!level()->ActiveAircraft->Flies()) Hands().SetAirbrake(1);
            Frames(1, 1 / 30.f);
        }
    }
    // Softly, unless he sinks faster, m/s.
    void Land(float aside, float sink = 1) {
        ComeDown();
        FlyAt(1, aside, -sink);
        Stop();
    }
    // That he reads.
    std::string End() {
        level()->ShowWinSummary();
        auto page = [] { return ApplicationContext::current()->ui()->FindVisibleContent<UIPopupContent>(); };
        if (!Until([&] { return bool(page()); })) return "";
        std::string all;
        for (auto& label : page()->node->GetAllBelow<Label>(Node::ActiveOnly)) all += label->Text() + '\n';
        page()->Hide(), Frames(60);
        return all;
    }
};

// On the edge line, and on the pavement beyond it, he has landed as well.
TEST_F(Touchdowns, BesideTheMiddleCostPointsWhateverWasSaidBefore) {
    for (auto [aside, mark] : {std::pair(0.f, 1.f), {21.f, 0.9f}, {26.f, 0.9f}}) {
        Land(aside);
        EXPECT_EQ(Master::GameState, eGameState::WIN) << aside;
        EXPECT_FLOAT_EQ(level()->marks.FlightPath, mark) << aside;
        EXPECT_EQ(level()->marks.FlightPath.Why(), mark < 1 ? "cost_aside" : "") << aside;
    }
}

TEST_F(Touchdowns, CostLessWithAStrongGear) {
    auto land = [&](float gear) {
        Wheel::Durability = gear;
        Land(0, 3);
        Wheel::Durability = 1;
        return std::pair(-level()->marks.VerticalLandingSpeed, float(level()->marks.Landing));
    };
    const auto [sink, mark] = land(1);
    const auto [sameSink, betterMark] = land(1.4f);
    EXPECT_NEAR(sink, sameSink, 0.1f);
    EXPECT_GT(betterMark, mark) << "at " << sink << " m/s";
}

TEST_F(Touchdowns, CountWhereHeStaysDown) {
    ComeDown();
    const LevelMarks& marks = level()->marks;
    FlyAt(0.5f, 21, -4);
    ASSERT_TRUE(TouchesDown());
    Frames(2);
    const float hard = marks.VerticalLandingSpeed;
    ASSERT_LT(marks.Landing, 0.5f);
    ASSERT_EQ(marks.FlightPath.Why(), "cost_aside");

    FlyAt(8, 0, -1);                                   // it bounces
    ASSERT_TRUE(TouchesDown());
    EXPECT_EQ(marks.VerticalLandingSpeed, hard);

    FlyAt(60, 0, 1);                                   // he goes around, and comes once more
    EXPECT_TRUE(Until([&] { return !marks.HasLanded(); }));
    FlyAt(0.5f, 0, -0.5f);
    Stop();
    EXPECT_EQ(Master::GameState, eGameState::WIN);
    EXPECT_GT(marks.VerticalLandingSpeed, hard / 2);
    EXPECT_GE(marks.Landing, 0.7f);
    EXPECT_EQ(marks.FlightPath, 1);
    EXPECT_GT(ScoreManager::Instance().PlayerScore->LandingScore, 80) << "events pay by that one";
}

TEST_F(Touchdowns, ArePraisedOnlyWithGoodMarks) {
    ApplicationContext::MakeSureOfCurrent();
    for (auto [mark, headline] : {std::pair(0.f, "mission_end_weak_title"), {1.f, "mission_end_ok_title"}}) {
        Start("SBGL SBSP S340 landing clear");
        level()->marks.VerticalLandingSpeed = -1;
        level()->marks.Landing = mark;
        const std::string read = End();
        EXPECT_NE(read.find(Localization::Get(headline)), read.npos) << read;
    }
}

}  // namespace game
