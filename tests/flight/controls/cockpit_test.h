#pragma once
#include "../../aircraft/test_airfield.h"
#include "../../engine/world_test.h"
#include "../pointer.h"
#include "aircraft/state_manager.h"
#include "flight/controls/input_manager.h"
#include "flight/levels/level.h"
#include "flight/overlay/manager.h"

namespace game {

// An airplane on a runway, a level that only knows it, and a canvas for what the pilot sees.
struct CockpitTest : WorldTest, TestAirfield {
    CockpitTest() {
        state = &Node::Make("State").Add<StateManager>();
        Node& node = Node::Make("Level");
        node.SetActive(false);                         // its own set-up needs a whole flight
        level = &node.Add<Level>();
        level->LevelTime = 100;
        Level::ActiveLevel = level;
        level->views.MainCameraComponent = level->views.currentMainCamera = &Node::Make("MainCamera").Add<Camera>();
        Manager::instance = &node.Add<Manager>();
        input = &Node::Make("Input").Add<InputManager>();
        canvas = &Node::Make("Canvas");
        canvas->Add<Canvas>();
        canvas->Add<Raycaster>();
    }
    ~CockpitTest() override {
        Level::ActiveLevel = nullptr;
        Master::SetPaused(false);
        RPlayerSettings::ActiveControlSetting = ControlSetting::ACCELEROMETER;
    }
    Aircraft& Sit(const std::string& type, Vec3 at = {0, 0, 100}) { return *(level->ActiveAircraft = &Place(type, at)); }
    Aircraft& SitInTheAir(const std::string& type, Vec3 at, float speed) {
        return *(level->ActiveAircraft = &PlaceInTheAir(type, at, speed));
    }

    void Touch(Input::Phase phase, Vec2 at, int finger = 1) {
        Input::Events::NewFrame();
        Input::Events::Touch(finger, phase, at);
        world.Step(Time::step);
    }
    void Tap(Vec2 at) { Touch(Input::Phase::Began, at), Touch(Input::Phase::Ended, at); }
    static Vec2 Middle(const Node& node) { return Pointer::Middle(node); }
    void Key(const std::string& key, bool down) {
        Input::Events::NewFrame();
        Input::Events::Key(key, down);
        world.Step(Time::step);
    }

    Ref<StateManager> state;
    Ref<Level> level;
    Ref<InputManager> input;
    Ref<Node> canvas;
};

}  // namespace game
