#pragma once
#include "engine/ui_kit.h"
#include "../world_test.h"

// A canvas of 1920 x 1080 pixels, and fingers and keys to use it with.
struct CanvasTest : WorldTest {
    CanvasTest() {
        engine::Screen::width = 1920;
        engine::Screen::height = 1080;
        canvas.Add<engine::Canvas>();
        canvas.Add<engine::Raycaster>();
    }

    // x and y from the lower left corner, like the touches.
    engine::RectTransform& Add(std::string name, engine::Vec2 at, engine::Vec2 size, engine::Node* parent = nullptr) {
        engine::Node& n = engine::Node::Make(std::move(name), parent ? parent : &canvas);
        auto& rect = n.Add<engine::RectTransform>();
        rect.SetAnchors({0, 0}, {0, 0});
        rect.SetPivot({0, 0});
        rect.SetAnchoredPosition(at);
        rect.SetSizeDelta(size);
        return rect;
    }
    template<class T> T& Add(std::string name, engine::Vec2 at, engine::Vec2 size, engine::Node* parent = nullptr) {
        engine::Node& n = *Add(std::move(name), at, size, parent).node;
        if constexpr (!std::derived_from<T, engine::Graphic>) n.Add<engine::Image>();
        return n.Add<T>();
    }

    void Touch(engine::Vec2 at, engine::Input::Phase phase, int finger = 0, float dt = 1 / 60.0f) {
        engine::Input::Events::NewFrame();
        engine::Input::Events::Touch(finger, phase, at);
        world.Step(dt);
    }
    void Press(engine::Vec2 at) { Touch(at, engine::Input::Phase::Began); }
    void Move(engine::Vec2 at) { Touch(at, engine::Input::Phase::Moved); }
    void Release(engine::Vec2 at) { Touch(at, engine::Input::Phase::Ended); }
    void Tap(engine::Vec2 at) { Press(at); Release(at); }
    void Key(std::string name) {
        for (bool down : {true, false}) {
            engine::Input::Events::NewFrame();
            engine::Input::Events::Key(name, down);
            world.Step(1 / 60.0f);
        }
    }
    void Type(std::string text) {
        engine::Input::Events::NewFrame();
        engine::Input::Events::Text(std::move(text));
        world.Step(1 / 60.0f);
    }
    void Rest(float seconds) {
        for (; seconds > 0; seconds -= 1 / 60.0f) { engine::Input::Events::NewFrame(); world.Step(1 / 60.0f); }
    }

    engine::Node& canvas = engine::Node::Make("Canvas");
};
