#pragma once
#include "engine/ui_kit.h"

namespace game {

// One finger, or the mouse. It does one thing at a time, and leaves the stick for the levers.
class Pointer {
public:
    Pointer(bool mouse, std::function<void()> step) : m_mouse(mouse), m_step(std::move(step)) {}

    void Do(Input::Phase phase, Vec2 at) {             // and a step of the game
        Input::Events::NewFrame();
        Point(phase, at);
        m_step();
    }
    void Tap(Vec2 at) { Do(Input::Phase::Began, at), Do(Input::Phase::Ended, at); }
    void Drag(Vec2 from, Vec2 to) {
        Do(Input::Phase::Began, from);
        for (int i = 1; i <= 4; ++i) Do(Input::Phase::Moved, from + (to - from) * (float(i) / 4));
        Do(Input::Phase::Ended, to);
    }

    // The stick that appears below it in the outer part of the picture: -1 to 1, to the right and nose down.
    void Steer(Vec2 way) {
        if (!std::exchange(m_steers, true)) return Point(Input::Phase::Began, Grip);
        Point(Input::Phase::Moved, Grip + way * 150.f);
    }
    void LeaveStick() { if (std::exchange(m_steers, false)) Do(Input::Phase::Ended, Grip); }

    // The thrust lever of a panel, 0 idle to 1 full.
    void PullThrust(const Node& panel, float power) {
        LeaveStick();
        Vec3 way[4];
        panel.Find("Throttle/Lever/Slot/Way")->Rectangle()->WorldCorners(way);
        const Vec2 handle = Middle(*panel.Find("Throttle/Lever/Slot/Way/Handle"));
        Drag(handle, {handle.x, Lerp(way[0].y, way[1].y, 0.2f + 0.8f * power)});                         // below it lie the reversers
        Input::Events::NewFrame();
    }
    static Vec2 Middle(const Node& node) {
        Vec3 corners[4];
        node.Rectangle()->WorldCorners(corners);
        return Vec2(corners[0] + corners[2]) / 2.f;
    }

private:
    void Point(Input::Phase phase, Vec2 at) {
        if (!m_mouse) return Input::Events::Touch(1, phase, at);
        Input::Events::Mouse(at);
        if (phase == Input::Phase::Began) Input::Events::Mouse(at, 0, true);
        if (phase == Input::Phase::Ended) Input::Events::Mouse(at, 0, false);
    }

    static constexpr Vec2 Grip{1640, 760};             // of a screen of 1920 x 1080
    bool m_mouse, m_steers = false;
    std::function<void()> m_step;
};

}  // namespace game
