#pragma once
#include "engine/engine.h"

namespace game {

// The way to the player's keys, buttons and sticks, for all that fly with them.
struct JoypadBridge {
    static bool GetButton(std::string_view action) { return Actions::Held(action); }
    static float GetAxis(std::string_view action) { return Actions::Axis(action); }
    // The key that an action lies on, as it is printed there: "T + Control + Shift". Empty when it has none.
    static std::string getKeyCodeOf(std::string_view action);
    static std::string ButtonOf(std::string_view action);                // the same on the controller in his hand; empty without one
    static std::string NameOf(const Actions::Element& element);          // "Left stick sideways", "Arrow up"
    static std::string NameOfKey(const std::string& key);
    static void Vibrate(float va, float vf) { Actions::Vibrate(vf * 0.25f, va); }    // 0 to 1: fine and coarse
};

}  // namespace game
