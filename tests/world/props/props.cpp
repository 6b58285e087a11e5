#include "../../engine/world_test.h"
#include "app/master.h"
#include "engine/input/input.h"
#include "engine/sound/sound.h"
#include "world/props/orbit_viewer.h"
#include "world/props/runway_generator.h"
#include "world/props/small_effects.h"
#include "world/props/trees.h"
#include "world/terrain/world_flight.h"

using namespace game;

namespace {
struct FastFlight : Component, WorldFlight {
    float speed = 0;
    Ref<Node> Aircraft() const override { return node; }
    float Speed() const override { return speed; }
};
COMPONENT(FastFlight)

struct Props : WorldTest {
    ~Props() override { WorldFlight::Active = nullptr; }
};

TEST_F(Props, RunwaysAreStripsOverTheirMiddleHalf) {
    auto& generator = Node::Make("Runways").Add<RunwayGenerator>();
    auto& shown = Node::Make("Shown").Add<MeshRenderer>();
    generator.RunwaysMeshes = {&shown};
    World_runway runway;
    runway.Lenght = 3000;
    generator.BuildRunway({runway});
    ASSERT_EQ(generator.vertices.size(), 18u);
    EXPECT_EQ(generator.triangles.size(), 48u);
    EXPECT_NEAR(generator.vertices.front().z, -750, 0.1f);
    EXPECT_NEAR(generator.vertices.back().z, 750, 0.1f);
    EXPECT_EQ(generator.uv.back(), Vec2(0, 1));        // half a piece is left at the end
    EXPECT_EQ(shown.mesh->vertices.size(), 18u);
    generator.BuildRunway({World_runway{}});           // what comes later is added; one without a length has no ground
    EXPECT_EQ(shown.mesh->vertices.size(), 20u);
    EXPECT_EQ(shown.mesh->indices.size(), 48u);
}

TEST_F(Props, TreesStandWhereTheyAreSeen) {
    auto& eye = Node::Make("Eye").Add<Camera>();
    eye.farClip = 20000;
    auto& woods = Node::Make("Woods").Add<RTreeManager>();
    woods.ImposterTemplate = &Node::Make("Tree");
    woods.ImposterTemplate->Add<MeshRenderer>(), woods.ImposterTemplate->Add<BoxCollider>();
    for (float z : {30.0f, 500.0f, 3900.0f, 5000.0f, -30.0f})
        woods.Trees.emplace_back(std::make_shared<Material>(), Vec3(0, 0, z), Vec3(0));
    auto there = [&] { std::string all; for (auto& tree : woods.Trees) all += tree.TreeGo ? 'x' : '.'; return all; };
    Frames(60);
    EXPECT_EQ(there(), "xxx..");                       // one is too far away, one behind us
    EXPECT_TRUE(woods.Trees[0].TreeGo->Get<Collider>()->Enabled());
    EXPECT_FALSE(woods.Trees[1].TreeGo->Get<Collider>()->Enabled());
    eye.node->SetRotation(FromEuler({0, 180, 0}));
    Frames(300);
    EXPECT_EQ(there(), "....x");
    eye.node->SetPosition({0, 0, 60000});              // nobody near: it sleeps
    Frames(300);
    EXPECT_EQ(there(), ".....");
    EXPECT_EQ(woods.treesAvailables, RTreeManagerSettings::TreesPoolSize);
}

TEST_F(Props, NoMoreTreesThanADeviceCanTake) {
    Node::Make("Eye").Add<Camera>();
    auto& woods = Node::Make("Woods").Add<RTreeManager>();
    woods.ImposterTemplate = &Node::Make("Tree");
    for (int i = 0; i < 300; ++i) woods.Trees.emplace_back(nullptr, Vec3(0, 0, 100 + i), Vec3(0));
    Frames(60);
    EXPECT_EQ(std::ranges::count_if(woods.Trees, [](auto& tree) { return bool(tree.TreeGo); }), 250);
}

TEST_F(Props, WhatIsHiddenGoesOnLiving) {
    Node &gear = Node::Make("Gear"), &wheel = Node::Make("Wheel", &gear), &tyre = Node::Make("Tyre", &wheel);
    auto& rubber = tyre.Add<MeshRenderer>();
    MeshHelper::Hide(gear, {"Nowhere", "Wheel"});
    EXPECT_FALSE(rubber.Enabled());
    EXPECT_TRUE(tyre.Active());
    MeshHelper::ShowMeshByName({"Gear"});
    EXPECT_TRUE(rubber.Enabled());
}

TEST_F(Props, TheSeaFollowsTheAirplaneAndTheCloudsSlidePast) {
    auto& flight = Node::Make("Airplane").Add<FastFlight>();
    WorldFlight::Active = &flight;
    Node& sea = Node::Make("Sea");
    sea.SetPosition({0, -3, 0}), sea.Add<OceanMove>();
    auto& layer = Node::Make("Layer").Add<MeshRenderer>();
    layer.materials = {std::make_shared<Material>()};
    layer.node->Add<KavrinCloudsMove>();
    Frames(2);
    flight.node->SetPosition({1250, 4000, -2500});
    Frames(2);
    EXPECT_EQ(sea.Position(), Vec3(1250, -3, -2500));
    const Vec4 offset = layer.materials[0]->vectors["_WaveOffset"];      // a picture in 5 km, never beyond 1
    EXPECT_NEAR(offset.x, 0.75f, 0.001f);
    EXPECT_NEAR(offset.y, 0.5f, 0.001f);
}

TEST_F(Props, ABoomIsHeardOnceForEachTimeOneGetsFaster) {
    auto& flight = Node::Make("Airplane").Add<FastFlight>();
    WorldFlight::Active = &flight;
    auto& boom = Node::Make("Boom").Add<SonicBoom>();
    for (auto [speed, heard] :
        {std::pair(340.0f, true), {325.0f, true}, {300.0f, false}, {325.0f, false}, {331.0f, true}, {321.0f, true}}) {
        flight.speed = speed;
        Frames(3);
        EXPECT_EQ(boom.Match1, heard) << speed;
    }
}

TEST_F(Props, AFingerLeadsTheCameraAroundAndATapHomeAgain) {
    Node &thing = Node::Make("Thing"), &eye = Node::Make("Eye");
    eye.Add<Camera>();
    auto& viewer = thing.Add<RotateAR1>();
    viewer.AutoRotate = false;
    viewer.AircraftCamera = &eye;
    const bool keyboard = std::exchange(Master::InputKeyboard, false);
    auto touch = [&](Input::Phase phase, Vec2 at, int finger = 0) {
        Input::Events::NewFrame(), Input::Events::Touch(finger, phase, at), Frames(1);
    };
    touch(Input::Phase::Began, {960, 50});             // the lowest part of the screen has buttons
    EXPECT_EQ(viewer.fingerId1, -1);
    touch(Input::Phase::Ended, {960, 50});
    touch(Input::Phase::Began, {960, 540}), touch(Input::Phase::Moved, {768, 540}), touch(Input::Phase::Ended, {768, 540});
    EXPECT_NEAR(viewer.TargetPan.x, 0.5f, 0.01f);
    Input::Events::NewFrame();
    Frames(300);
    EXPECT_NEAR(viewer.currentX, 90, 1);
    EXPECT_NEAR(glm::distance(eye.Position(), thing.Position()), 20, 0.1f);

    touch(Input::Phase::Began, {900, 540}), touch(Input::Phase::Began, {1000, 540}, 1), touch(Input::Phase::Moved, {1192, 540}, 1);
    touch(Input::Phase::Ended, {1192, 540}, 1), touch(Input::Phase::Ended, {900, 540});
    EXPECT_NEAR(viewer.TargetZoom, -0.5f, 0.02f);      // fingers apart: nearer
    touch(Input::Phase::Began, {960, 540}), touch(Input::Phase::Ended, {960, 540});
    EXPECT_EQ(viewer.TargetPan, Vec2(0));
    EXPECT_EQ(viewer.TargetZoom, 0);

    Screen::width = 2560, Screen::height = 1440;
    Screen::changed();
    touch(Input::Phase::Began, {2500, 1300});
    EXPECT_EQ(viewer.fingerId1, 0) << "all of a window that has grown";
    Master::InputKeyboard = keyboard;
}
}  // namespace
