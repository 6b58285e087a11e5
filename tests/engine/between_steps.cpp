#include "engine/scene/scenes.h"
#include "world_test.h"
using namespace engine;

namespace {
// Flies in the steps of the physics, with something at its side.
struct Flyer : Component {
    Vec3 velocity{0, 0, 80};                              // m/s
    Vec3 shift{0};                                        // once
    void OnFixedUpdate() override {
        node->SetPosition(node->Position() + velocity * Time::dt + std::exchange(shift, Vec3(0)));
        node->SetRotation(FromEuler({0, float(Time::now) * 10, 0}));
    }
};
COMPONENT(Flyer)

// Looks from where it flies by, as cameras do; the picture shows it there.
struct Watcher : Component {
    Ref<Node> plane, wing;
    std::vector<Vec3> seen, wings;
    std::vector<float> headings;
    void OnLateUpdate() override {
        seen.push_back(plane->Position()), wings.push_back(wing->Position());
        headings.push_back(ToEuler(plane->Rotation()).y);
    }
};
COMPONENT(Watcher)

struct BetweenStepsTest : WorldTest {
    Flyer& plane = Node::Make("plane").Add<Flyer>();
    Node& wing = Node::Make("wing", plane.node);
    Watcher& watcher = Node::Make("watcher").Add<Watcher>();
    BetweenStepsTest() {
        watcher.plane = plane.node;
        watcher.wing = &wing;
        wing.SetLocalPosition({0, 0, 10});
    }
    float Step(size_t frame) const { return watcher.seen[frame].z - watcher.seen[frame - 1].z; }      // metres of the picture's airplane
};
}  // namespace

TEST_F(BetweenStepsTest, EvenFlightLooksEvenAtAnyFrameRate) {
    for (float rate : {60.f, 144.f, 37.f, 50.f}) {
        Frames(10, 1 / rate);
        watcher.seen.clear(), watcher.headings.clear(), watcher.wings.clear();
        Frames(100, 1 / rate);
        for (size_t i = 1; i < 100; ++i) {
            ASSERT_NEAR(Step(i), 80 / rate, 0.01f) << rate << " frames a second, frame " << i;
            ASSERT_NEAR(WrapAngle(watcher.headings[i] - watcher.headings[i - 1]), 10 / rate, 10 / rate + 0.01f);
            ASSERT_NEAR(glm::distance(watcher.wings[i], watcher.seen[i]), 10, 0.01f);
        }
    }
}

TEST_F(BetweenStepsTest, UpdatesAndStepsKnowTheTruePlace) {
    Frames(10, 0.013f);
    const float there = plane.node->Position().z;
    EXPECT_LT(watcher.seen.back().z, there);
    EXPECT_NEAR(there / (80 * Time::step), std::round(there / (80 * Time::step)), 1e-3f);               // whole steps
    plane.velocity = Vec3(0);
    Frames(10, 0.013f);
    EXPECT_EQ(watcher.seen.back(), plane.node->Position());
}

// To another place it jumps, and it goes on at its pace when the world is moved below it.
TEST_F(BetweenStepsTest, WhoeverIsPutElsewhereIsThereAtOnce) {
    Frames(20, 1 / 60.f);
    plane.shift = {0, 0, 25'000};
    watcher.seen.clear();
    Frames(20, 1 / 60.f);
    for (size_t i = 1; i < 20; ++i) {
        const float step = Step(i);
        EXPECT_NEAR(step > 1000 ? step - 25'000 : step, 80 / 60.f, 0.01f) << i;
    }
    plane.node->SetPosition({5, 0, 0});                   // between two steps
    world.Step(0);
    EXPECT_EQ(watcher.seen.back(), Vec3(5, 0, 0));
    Node::Make("runway").SetPosition({7, 0, 0});
    plane.node->SetParent(Node::FindActive("runway").Get());
    world.Step(0);
    EXPECT_EQ(watcher.seen.back(), Vec3(12, 0, 0));
}

// What the picture's last touches move stays there.
TEST_F(BetweenStepsTest, WhatALateUpdateMovesStaysThere) {
    Frames(5, 1 / 60.f);
    world.BeforeDraw.Once(&watcher, [&] { plane.node->SetPosition({1, 2, 3}); });
    world.Step(0.001f);
    EXPECT_EQ(plane.node->Position(), Vec3(1, 2, 3));
}
