#pragma once
#include "engine/ui_kit.h"

#include <deque>

namespace game {

// The arrow keys lie under one hand, the mouse under the other, which does one thing at a time.
class BeginnersHands {
public:
    ~BeginnersHands() { LetGo(); }

    void Arrows(int right, int up);                    // which of them he holds: -1, 0 or 1. Up raises the nose, which is the lower key
    void Tap(const Node& there) { m_todo.push_back({&there, {}}); }
    void Pull(const Slider& lever, float to) { m_todo.push_back({lever.node, to}); }
    // While the mouse isn't needed elsewhere. Called each frame, until StopKeeping.
    void KeepPulled(const Slider& lever, float to) { Keep({lever.node, to}); }
    void KeepPressed(const Node& key) { Keep({&key, {}}); }
    void StopKeeping() { m_keeps = nullptr; }
    void Move(float seconds);                          // once a frame
    void LetGo();

private:
    // One movement of the mouse: a tap, or a lever that is pulled.
    struct Gesture {
        Ref<const Node> on;
        std::optional<float> lever;                    // its value afterwards
    };
    void Begin(const Gesture& gesture);
    void Keep(Gesture gesture);
    void Key(const char* name, bool down);

    std::deque<Gesture> m_todo;
    Ref<const Node> m_keeps;                           // what he doesn't let go
    bool m_pressed = false;
    Vec2 m_from{0}, m_to{0};                           // pixels
    float m_since = 0;                                 // seconds that this movement takes so far
    std::map<std::string, bool> m_held;                // keys
};

}  // namespace game
