#include "../../engine/world_test.h"
#include "world/map/map_manager.h"

using namespace game;

struct WorldMap : WorldTest {
    Node& root = Node::Make("Map");
    Camera& camera = Node::Make("Camera").Add<Camera>();
    MapMove& move = root.Add<MapMove>();
    MapManager& map = root.Add<MapManager>();

    WorldMap() {
        camera.orthographic = true;
        move.refCamera = &camera;
        map.mapMove = &move;
    }
    void LookAt(float latitude, float longitude, float half) {
        camera.node->SetPosition({move.GetMapXFromLongitude(longitude), move.GetMapYFromLatitude(latitude), -10});
        camera.orthographicSize = half;
        move.UpdateBounds();
    }
};

TEST_F(WorldMap, AnglesAndLongitudesTakeTheShortWay) {
    for (auto [angle, same] : {std::pair(180.f, 180.f), {-180.f, 180.f}, {190.f, -170.f}, {540.f, 180.f}, {0.f, 0.f}})
        EXPECT_EQ(MapUtils::ReformAngle(angle), same);
    EXPECT_EQ(MapUtils::LerpLongitude(170, -170, 0.5f), 180);
    EXPECT_EQ(MapUtils::LerpLongitude(170, -170, 2), 190);
    EXPECT_EQ(MapUtils::LerpLongitude(-90, 90, 0.5f), 0);
    EXPECT_EQ(MapManager::ClampLongitude(190), -170);
    EXPECT_EQ(MapManager::ClampLongitude(-190), 170);
    EXPECT_STREQ(MapUtils::GetWorldArea("3"), "Atlantic Oceano ");
    EXPECT_STREQ(MapUtils::GetWorldArea("10"), "");
}

TEST_F(WorldMap, TheSurfaceHoldsTheWorldOnce) {
    EXPECT_EQ(move.GetMapXFromLongitude(0), 0);
    EXPECT_EQ(move.GetMapYFromLatitude(0), 0);
    EXPECT_NEAR(move.GetMapXFromLongitude(180), 761.9f, 0.1f);
    EXPECT_NEAR(move.GetMapYFromLatitude(75.497f), 500, 0.1f);
    move.IsWorld = false;
    move.QuadroX = 32;
    move.QuadroY = 21;
    EXPECT_NEAR(move.GetMapXFromLongitude(0), -500, 0.01f);
    EXPECT_NEAR(move.GetMapYFromLatitude(0), -500, 0.01f);
    EXPECT_NEAR(move.GetMapXFromLongitude(11.25f), 500, 0.01f);
}

TEST_F(WorldMap, WhatIsTouchedIsWhereItsPinStands) {
    for (bool world : {true, false}) {
        move.IsWorld = world;
        move.QuadroX = 33;
        move.QuadroY = 29;
        LookAt(47, 11, 200);
        Vec3 pin = map.CalculatePinPosition(46, 12);
        EXPECT_GT(pin.x, 0);
        EXPECT_LT(pin.y, 0);
        Vec2 pixel = Vec2(pin) * (1080 / 768.f) + Vec2(960, 540);
        Vec2 place = map.CalculateCoordinates(pixel);
        EXPECT_NEAR(place.x, 12, 1e-3f);
        EXPECT_NEAR(place.y, 46, 1e-3f);
        EXPECT_TRUE(map.IsInMap(46, 12));
        EXPECT_FALSE(map.IsInMap(-46, 12));
    }
    map.mapMove = nullptr;
    EXPECT_EQ(map.CalculatePinPosition(46, 12), Vec3(0));
}

TEST_F(WorldMap, LooksAcrossTheDateLine) {
    LookAt(0, 178, 12);                                                  // about 5 degrees to each side
    EXPECT_GT(map.CurrentBoundP1.x, map.CurrentBoundP2.x);
    EXPECT_TRUE(map.IsInMap(0, 175));
    EXPECT_TRUE(map.IsInMap(0, -179));
    EXPECT_FALSE(map.IsInMap(0, 0));
    EXPECT_FALSE(map.IsInMap(0, map.CurrentBoundP2.x));
    EXPECT_EQ(map.CalculatePinPosition360(0, 175), map.CalculatePinPosition(0, 175));
    EXPECT_NEAR(map.CalculatePinPosition360(0, -175).x - map.CalculatePinPosition(0, -175).x, 768 / 24.f * move.scaleFactor * 32 / 21, 2);
    EXPECT_EQ(move.QuadroX, 63);
    EXPECT_EQ(move.QuadroY, 20);
}
