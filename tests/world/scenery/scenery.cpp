#include "../../engine/world_test.h"
#include "app/quality.h"
#include "world/scenery/halo.h"
#include "world/scenery/lights.h"
#include "world/scenery/mesh_builders.h"
#include "world/weather/rw_weather_set.h"

using namespace game;

namespace {
struct Scenery : WorldTest {
    Camera& eye = Node::Make("Eye").Add<Camera>();
    static Node& Made(const std::string& text) { LoadTemplate("Made", text); return Instantiate("Made"); }
    void Look(Vec3 way) { eye.node->SetRotation(glm::quatLookAtLH(glm::normalize(way), Vec3(0, 1, 0))); }
};

// ---- Lamps by day and night -------------------------------------------------------------------------------------------------------------
TEST_F(Scenery, LampsBurnAtNightAndTheirLightFallsWhereTheDeviceCanDoIt) {
    struct Case { bool inverted, on, night; int quality; bool glows, lights; };
    auto& weather = Node::Make("Weather").Add<RW_WeatherSet>();
    for (const Case& c :
        {Case{false, true, false, 0, false, false}, {false, true, true, 0, true, true}, {false, true, true, 99, true, false},
            {false, false, true, 0, false, false}, {true, false, false, 99, true, true}, {true, true, true, 0, false, false}}) {
        weather.isNight = c.night;
        Node& group = Made(Format(R"({{"components": [{{"type": "LightsGroup", "inverted": {0}, "ison": {1}, "LightQualityLevel": {2}}}],
            "children": [{{"name": "Lamp", "components": [{{"type": "Halo"}}]}}, {{"name": "Light", "components": [{{"type": "Light"}}]}}]}})",
            ToJson(c.inverted), ToJson(c.on), c.quality));
        Frames(1);
        EXPECT_EQ(group.Find("Lamp")->Get<Halo>()->Enabled(), c.glows);
        EXPECT_EQ(group.Find("Light")->Get<Light>()->Enabled(), c.lights);
        EXPECT_EQ(weather.lightsGroups.back(), group.Get<LightsGroup>());
        group.Destroy();
        Frames(1);
    }
}

TEST_F(Scenery, LampsShowWhoComesTheRightSide) {
    Node& lamp = Made(
        R"({"components": [{"type": "DirectionalHalo", "forwardGroup": "@Forward", "backwardGroup": "@Backward"}], "children": [{"name": "Forward"}, {"name": "Backward"}]})");
    Node &forward = *lamp.Find("Forward"), &backward = *lamp.Find("Backward");
    for (auto [way, ahead, back] : {std::tuple(Vec3(0, 0, 1), true, false), {Vec3(0, 0, -1), false, true}, {Vec3(1, 0, 0), false, false},
             {Vec3(1, 0, 0.2f), false, false}}) {
        Look(way);
        Frames(40);
        EXPECT_EQ(forward.ActiveSelf(), ahead);
        EXPECT_EQ(backward.ActiveSelf(), back);
    }
}

TEST_F(Scenery, FlashesRunTowardsTheRunwayForWhoFliesThere) {
    Look({0, 0, -1});
    Node& line = Made(
        R"({"components": [{"type": "FlashingHalo", "to": [0, 0, 8], "numberOfStep": 5, "RenderTarget": "@Flash"}], "children": [{"name": "Flash"}]})");
    Node& flash = *line.Find("Flash");
    std::vector<float> seen;
    for (int i = 0; i < 120; ++i) {
        Frames(1);
        if (seen.empty() || seen.back() != flash.LocalPosition().z) seen.push_back(flash.LocalPosition().z);
    }
    ASSERT_GE(seen.size(), 6u);
    EXPECT_EQ(std::vector(seen.begin(), seen.begin() + 6), (std::vector<float>{2, 4, 6, 8, 0, 2}));
    Look({0, 0, 1});
    Frames(30);
    EXPECT_FALSE(flash.ActiveSelf());
}

TEST_F(Scenery, AStrobeFlashesThreeTimesAndThenWaits) {
    Node& strobe = *Made(R"({"components": [{"type": "AircraftLightFlashing", "target": "@Strobe"}], "children": [{"name": "Strobe"}]})")
                        .Find("Strobe");
    Frames(60);
    int flashes = 0;
    bool was = strobe.ActiveSelf();
    for (int i = 0; i < 450; ++i) {                    // 9 seconds: three rounds
        Frames(1);
        if (strobe.ActiveSelf() && !was) ++flashes;
        was = strobe.ActiveSelf();
    }
    EXPECT_NEAR(flashes, 9, 1);
}

// ---- Meshes that are made while the game runs -------------------------------------------------------------------------------------------
TEST_F(Scenery, LinesJoinAndSquaresShowTheirPicture) {
    auto& lines = Node::Make("Lines").Add<RLineRender>();
    lines.AddLine({0, 0, 0}, {10, 0, 0}, 2);
    EXPECT_EQ(lines.triangles.size(), 6u);
    EXPECT_NEAR(lines.vertices[0].position.y, -1, 0.001f);               // it turns about what it looks at
    lines.AddLine({10, 0, 0}, {10, 5, 0}, 2);
    EXPECT_EQ(lines.triangles.size(), 18u);
    lines.AddLine({10, 5, 0}, {10, 9, 0}, 2, false);
    EXPECT_EQ(lines.triangles.size(), 24u);
    lines.AddLine({1, 1, 1}, {1, 1, 1}, 2);                              // no way at all: nothing to see, but no harm
    EXPECT_EQ(lines.vertices.back().position, Vec3(1));
    auto shown = lines.node->Get<MeshRenderer>();
    EXPECT_FALSE(shown->visible);
    lines.BuildMesh();
    EXPECT_TRUE(shown->visible);
    lines.Clear(), lines.BuildMesh();
    EXPECT_FALSE(shown->visible);

    auto& quads = Node::Make("Quads").Add<RQuadsRender>();
    quads.AddQuad({0, 0, 0}, {1, 0, 0}, {0, 2, 0}, true, {0.25f, 0.5f}, {0.5f, 1});
    EXPECT_EQ(quads.triangles.size(), 12u);
    EXPECT_EQ(quads.vertices[0].position, Vec3(-1, -2, 0));
    EXPECT_EQ(quads.vertices[0].uv, Vec2(0.5f, 0.5f));
    EXPECT_EQ(quads.vertices[3].uv, Vec2(0.25f, 1));
}

TEST_F(Scenery, AllLampsOfARunwayAreOneMeshAsHighAsTheirGlow) {
    KavrinHaloGenerator generator;
    const KavrinHaloGenerator::KavrinHaloDef lamps[] = {{{0, 0, 0}, 1, {}}, {{5, 10, 0}, 3, {}}};
    Node& halos = generator.CreateHaloSceneObject(lamps, nullptr);
    EXPECT_EQ(halos.name, "KavrinHalo");
    EXPECT_EQ(generator.minY, -1);
    EXPECT_EQ(generator.maxY, 13);
    auto mesh = halos.Get<MeshRenderer>()->mesh;
    EXPECT_EQ(mesh->vertices.size(), 8u);
    EXPECT_EQ(mesh->boundsMax.y - mesh->boundsMin.y, 14);
    EXPECT_TRUE(KavrinHaloGenerator().CreateHaloSceneObject({}, nullptr).Get<MeshRenderer>()->mesh->vertices.empty());
}
}  // namespace
