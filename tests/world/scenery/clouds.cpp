#include "../../engine/draw/picture.h"
#include "../../engine/world_test.h"
#include "world/weather/rw_weather_set.h"

using namespace game;

struct SkyOfHeaps : WorldTest { Unseen window{160, 90}; };

// A hundred clouds have to cost a phone little, and none may look like another.
TEST_F(SkyOfHeaps, IsDrawnAtOnceAndEachCloudIsItsOwn) {
    Node::Make("Sky").Add<Sky>();
    Node::Make("Sun").Add<Sun>();
    Camera& eye = Node::Make("Eye").Add<Camera>();
    eye.farClip = 100000;
    auto drawn = [] { return Renderer::Get()->counts; };
    Frames(1);
    const int before = drawn().drawCalls;
    std::set<int> looks;
    for (int i = 0; i < 8; ++i) {
        Node& cloud = Instantiate("rworld/scene/cloud_hd");
        cloud.SetLocalPosition({float(i) * 3000 - 10000, 1500, 9000 + 500 * float(i % 3)});
        const int all = drawn().vertices;
        Frames(1);
        looks.insert(drawn().vertices - all);
        EXPECT_EQ(drawn().drawCalls, before + 1);
    }
    EXPECT_GT(looks.size(), 4u);
    eye.node->SetLocalEuler({0, 180, 0});
    Frames(1);
    EXPECT_EQ(drawn().vertices, 0);                    // behind him
}

TEST_F(SkyOfHeaps, IsEmptyWhenItIsClear) {
    Node& scene = Instantiate("World/Scene");
    Node::Make("Eye").Add<Camera>().farClip = 100000;
    auto heaps = [&](RW_CloudType cover) {             // how much more is drawn with one
        scene.GetBelow<RW_WeatherSet>()->LoadWeather(
            std::make_shared<RW_Weather>(12.0f, RW_WeatherType::Clear, cover, 1500.0f, 0.0f, 0.0f), 0);
        auto drawn = [&] { return Frames(1), Renderer::Get()->counts.vertices; };
        const int without = drawn();
        Node& cloud = Instantiate("rworld/scene/cloud_hd");
        cloud.SetPosition({0, 1500, 9000});
        const int with = drawn();
        cloud.DestroyNow();
        return with - without;
    };
    EXPECT_EQ(heaps(RW_CloudType::None), 0);
    EXPECT_GT(heaps(RW_CloudType::Few), 0);
}

// Between the underside of a closed sky and its top one sees the wings and little else; above, the sun shines at once.
TEST_F(SkyOfHeaps, IsGreyWithinACloud) {
    Node& scene = Instantiate("World/Scene");
    auto weather = std::make_shared<RW_Weather>(12.0f, RW_WeatherType::Clear, RW_CloudType::Overcast, 1000.0f, 0.0f, 0.0f);
    scene.GetBelow<RW_WeatherSet>()->LoadWeather(weather, 0);
    Camera& eye = Node::Make("Eye").Add<Camera>();
    auto thick = [&](float height) {
        eye.node->SetPosition({0, height, 0});
        Frames(1);
        return Sky::Current()->InCloud();
    };
    EXPECT_EQ(thick(900), 0);
    EXPECT_EQ(thick(1200), 1);
    EXPECT_GT(thick(1400), 0.5f);
    EXPECT_EQ(thick(1530), 0);
}
