#include "../../engine/world_test.h"
#include "devtools/scripts/developer_overlay.h"
#include "features/skins/skins_manager.h"

namespace game {

struct DeveloperScreen : WorldTest {};

TEST_F(DeveloperScreen, ShowsTheLastLinesOfTheLog) {
    ScreenCheats::SetShowLog(true);
    EXPECT_TRUE(ScreenCheats::ShowLog());
    auto log = Node::FindFirst<ConsoleLog>();
    std::string lines = "1";
    for (int i = 2; i <= 80; ++i) lines += "\n" + std::to_string(i);
    LogInfo(lines);
    LogError("broken\nhere");
    EXPECT_TRUE(Logged("broken"));                                       // others hear of it, too
    const auto shown = log->Lines();
    ASSERT_EQ(shown.size(), ConsoleLog::Most);
    EXPECT_EQ(shown[0], "8");
    EXPECT_EQ(shown[73], "[!!Error] broken");
    EXPECT_EQ(shown[74], "here");

    ScreenCheats::SetShowLog(false);
    LogInfo("nobody looks");
    EXPECT_EQ(log->Lines().back(), "here");
}

TEST_F(DeveloperScreen, CountsFrames) {
    EXPECT_FALSE(ScreenCheats::FrameRate());
    ScreenCheats::SetFrameRate(true);
    auto counter = Node::FindFirst<FPSCounter>();
    auto after = [&](int frames) {
        static double now = Time::real;
        for (int i = 1; i <= frames; ++i) counter->CountFrame(now + 0.5 * i / frames);
        now += 0.5;
        return counter->node->GetBelow<Label>()->Text();
    };
    EXPECT_EQ(after(30), "60 FPS");
    EXPECT_EQ(after(500), "500+ FPS");
}


TEST_F(DeveloperScreen, AnAirplaneLosesItsPaintAndGetsItBack) {
    Node& airplane = Node::Make("Airplane");
    airplane.Add<SkinSwitcher>();
    auto& part = Node::Make("Wing", &airplane).Add<MeshRenderer>();
    const auto paint = std::make_shared<Material>();
    part.materials = {paint};

    ScreenCheats::SetBareMetal(true);
    EXPECT_TRUE(part.materials[0]);
    EXPECT_NE(part.materials[0], paint);
    ScreenCheats::SetBareMetal(false);
    EXPECT_EQ(part.materials[0], paint);
    EXPECT_FALSE(ScreenCheats::BareMetal());
}

}  // namespace game
