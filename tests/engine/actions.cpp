#include "engine/core/json.h"
#include "engine/input/actions.h"
#include "world_test.h"

using namespace engine;
using Device = Actions::Device;

namespace {
struct ActionsTest : WorldTest {
    void Key(std::string key, bool down) {
        Input::Events::NewFrame();
        Input::Events::Key(std::move(key), down);
        world.Step(0.1f);
    }
    static void PlugPad(int id = 3) {
        Input::Events::Plug(
            {.id = id, .name = "Pad", .guid = "03", .axes = std::vector<float>(6), .buttons = std::vector<bool>(15), .pressed = {}});
    }
};
}

TEST_F(ActionsTest, KeysPressButtonsAndPushAxes) {
    Key("G", true);
    EXPECT_TRUE(Actions::Down("KeyGear") && Actions::Held("KeyGear"));
    Key("G", false);
    EXPECT_TRUE(Actions::Up("KeyGear") && !Actions::Held("KeyGear"));
    Key("LeftArrow", true);
    EXPECT_NEAR(Actions::Axis("Horizontal"), -0.3f, 0.001f);             // it takes a third of a second
    Frames(5, 0.1f);
    EXPECT_EQ(Actions::Axis("Horizontal"), -1);
    Key("LeftArrow", false);
    Key("RightArrow", true);
    EXPECT_NEAR(Actions::Axis("Horizontal"), 0.3f, 0.001f);
    EXPECT_FALSE(Actions::Held("nothing") || Actions::Axis("nothing") != 0);
}

TEST_F(ActionsTest, AControllerComesWithItsOwnMapAndTakesItAlong) {
    std::string heard;
    Actions::connected.Add(nullptr, [&](int id) { heard += "+" + std::to_string(id); });
    Actions::leaving.Add(nullptr, [&](int id) { heard += Actions::MapOf(Device::Joystick, id) ? "-" : "?"; });
    PlugPad();
    world.Step(0.1f);
    Input::Events::Axis(3, 1, -1);                     // pushed away
    Input::Events::Axis(3, 5, 0.8f);
    world.Step(0.1f);
    EXPECT_EQ(Actions::Axis("Vertical"), 1);
    EXPECT_TRUE(Actions::Held("KeyThrottleUp"));
    Input::Events::Axis(3, 1, 0.1f);                   // worn sticks never rest in the middle
    world.Step(0.1f);
    EXPECT_EQ(Actions::Axis("Vertical"), 0);
    Input::Events::Unplug(3);
    world.Step(0.1f);
    EXPECT_FALSE(Actions::Held("KeyThrottleUp"));
    EXPECT_FALSE(Actions::MapOf(Device::Joystick, 3));
    EXPECT_EQ(heard, "+3-");
    Actions::connected.RemoveAll(), Actions::leaving.RemoveAll();
}

TEST_F(ActionsTest, WhatHeTouchedLastIsInHisHand) {
    PlugPad();
    Input::Events::Axis(3, 5, -1);                     // as it lies there
    world.Step(0.1f);
    auto push = [&](float to) { Input::Events::Axis(3, 0, to), world.Step(0.1f); return Actions::InHand(); };
    EXPECT_EQ(push(0.05f), -1) << "sticks tremble";
    EXPECT_EQ(push(0.5f), 3);
    Key("G", true), Key("G", false);
    EXPECT_EQ(Actions::InHand(), -1);
    Input::Events::Button(3, 0, true), world.Step(0.1f);
    EXPECT_EQ(Actions::InHand(), 3);
    Input::Events::Unplug(3), world.Step(0.1f);
    EXPECT_EQ(Actions::InHand(), -1);
}

TEST_F(ActionsTest, ALeverGoesFromOneEndToTheOther) {
    Input::Events::Plug(
        {.id = 1, .name = "Yoke", .guid = "", .axes = std::vector<float>(4), .buttons = std::vector<bool>(8), .pressed = {}});
    world.Step(0.1f);
    for (float at : {-1.f, 0.f, 1.f}) {
        Input::Events::Axis(1, 3, at);
        world.Step(0.1f);
        EXPECT_EQ(Actions::Axis("AxisThrottle"), 0.5f - at / 2);
    }
    auto& how = Actions::CalibrationOf(1)[0];
    how.zero = 0.2f;
    how.deadZone = 0;
    how.max = 0.6f;
    EXPECT_NEAR(how.Of(0.4f), 0.5f, 0.001f);
    EXPECT_EQ(how.Of(1), 1);
}

TEST_F(ActionsTest, MapsAreChangedAndKept) {
    Actions::Map& map = *Actions::MapOf(Device::Keyboard);
    auto& mine = map.Add({.action = "KeyGear", .element = "T", .modifiers = {"Control"}});
    EXPECT_TRUE(map.Conflicts(mine).empty());
    Key("LeftControl", true);
    Key("T", true);
    EXPECT_TRUE(Actions::Down("KeyGear"));
    EXPECT_EQ(Actions::Polled(Device::Keyboard)->modifiers, std::vector<std::string>{"Control"});
    const std::string text = ToJson(map);
    Actions::LoadDefaults(Device::Keyboard);
    const size_t before = Actions::MapOf(Device::Keyboard)->elements.size();
    for (const char* damaged : {"", "{", "[1]", "{\"device\": 2}", "{\"elements\": 7}"})
        EXPECT_FALSE(Actions::Import(*Actions::MapOf(Device::Keyboard), damaged)) << damaged;
    EXPECT_EQ(Actions::MapOf(Device::Keyboard)->elements.size(), before);
    EXPECT_TRUE(Actions::Import(*Actions::MapOf(Device::Keyboard), text));
    EXPECT_EQ(Actions::MapOf(Device::Keyboard)->elements.size(), before + 1);
}
