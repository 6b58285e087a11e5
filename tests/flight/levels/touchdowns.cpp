#include "../live_flight.h"

#include "aircraft/systems/wheel.h"
#include "app/texts/localization.h"
#include "engine/ui_kit.h"
#include "flight/controls/input_manager.h"
#include "flight/flown.h"
#include "flight/levels/level_live_base.h"
#include "ui/application_context.h"
#include "ui/popups/ui_popup_content.h"
#include "ui/ui_manager.h"
#include "world/navigation/rw_ils.h"

namespace game {

// How a landing is marked, and what the page says that ends it.
struct Touchdowns : LiveFlight {
    static InputManager& Hands() { return *InputManager::ActiveInputManager; }
    // So many metres right of the runway's middle, and softly, unless he sinks faster, m/s; then he brakes until it stands.
    void Land(float aside, float sink = 1) {
        Aircraft& plane = Start("SBGL SBSP S340 landing clear");
        Hands().AnimLandingGearDown();
        Frames(14 * 30, 1 / 30.f);
        Hands().setAutoPilot_SPD_On(false);
        Hands().SetPotenza(0);

        const Node& runway = *Live()->LandingRunway()->node;
        plane.SetPosition(runway.ToWorld() * Vec4(aside, plane.HeightFromTerrainAtStart + 1, 400, 1));
        plane.node->SetRotation(runway.Rotation());
        plane.RigidBody->velocity = plane.Velocity = runway.Forward() * plane.VRef - Vec3(0, sink, 0);
        for (int i = 0; i < 60 * 30 && Master::GameState == eGameState::PLAYING; ++i) {
            if (!plane.Flies()) Hands().SetAirbrake(1);
            Frames(1, 1 / 30.f);
        }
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
