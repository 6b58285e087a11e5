#include "../../aircraft/test_airfield.h"
#include "../../engine/world_test.h"
#include "aircraft/collisione.h"
#include "flight/cameras/looking.h"
#include "world/airfields/airfield.h"
#include "world/ground.h"
#include "world/weather/rw_weather_set.h"

using namespace game;

// An airplane flies to the north, and 600 m ahead the terminal of a hub stands across its way.
struct SolidAirports : WorldTest, TestAirfield {
    SolidAirports() {
        auto known = Airfields::Find("EGLL");
        const Vec2 scale(111320 * std::cos(Radians(float(known->latitude))), 111132);
        const Airfield field(*known,
            [&](double north, double east) { return Vec2(float(east - known->longitude), float(north - known->latitude)) * scale; });
        Node& place = Node::Make("Place");
        const Quat turn = FromEuler({0, -game::Heading(-field.plan.out), 0});
        place.SetPosition(Vec3(0, -field.elevation, 600) - turn * game::At(field.plan.front));
        place.SetRotation(turn);
        stands = &field.Stand(place);
        stands->SetActive(true);
        half = field.plan.half;
    }
    Ref<Node> stands;
    float half = 0;                                    // of its length, metres
};

TEST_F(SolidAirports, WhoFliesIntoTheTerminalHasHitIt) {
    PlaceInTheAir("A320", {0, 4, 0}, 80);
    std::string hit;
    float where = 0;
    Collisione::CollisionEvent.Add(a, [&](Collider& other) { if (hit.empty()) hit = other.node->name, where = At().z; });
    Hold(0, 80);
    ASSERT_TRUE(Until([&] { return !hit.empty(); }, 12));
    EXPECT_EQ(hit, "walls");
    EXPECT_GT(where, 560) << "with its nose, not before";
}
// Wheels break beside the pavement: it has to be as wide as it looks.
TEST_F(SolidAirports, TheWholeApronBearsAirplanes) {
    for (float side : {-1.f, 1.f})
        for (float away : {5.f, 125.f, 158.f}) EXPECT_TRUE(Ground::IsPaved({side * (half + 70), 0, 600 - away})) << side << " " << away;
}
TEST_F(SolidAirports, NoCameraStandsInIt) {
    EXPECT_GT(AboveGround({0, 3, 620}, 2).y, 15);
    EXPECT_LT(AboveGround({0, 3, 560}, 2).y, 4) << "the apron is free";
    EXPECT_NEAR(BeforeWalls({0, 8, 650}, {0, 8, 540}).z, 597, 1) << "who looks back at an airplane from there";
    EXPECT_EQ(BeforeWalls({0, 8, 500}, {0, 8, 540}).z, 500);
}
TEST_F(SolidAirports, WindsocksPointAwayFromWhereTheWindComesFrom) {
    auto& set = Node::Make("Weather").Add<RW_WeatherSet>();
    set.LoadWeather(std::make_shared<RW_Weather>(12.0f, RW_WeatherType::Clear, RW_CloudType::None, 3000.0f, 8.0f, 270.0f), 0);
    world.Step(Time::step);
    const Vec4 wind = Resources::Load<Material>("Materials/Airport/Windsock")->vectors["_Wind"];
    EXPECT_NEAR(wind.x, 1, 0.01f) << "a wind from the west blows to the east";
    EXPECT_NEAR(wind.w, 8, 0.1f);
}
