#pragma once
#include "engine/core/math.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The keys, touches and controllers as they stood when this frame began. A mouse is a touch with finger 0, too.
class Input {
public:
    INNER_ENUM(Phase, Began, Moved, Stationary, Ended, Canceled)
    struct Touch { int finger; Phase phase; Vec2 position, delta; };     // pixels from the lower left corner

    // Names as printed on the keys: "A", "5", "F5", "Escape", "LeftShift", "UpArrow", "Space", "Return", "Keypad1".
    static bool Key(std::string_view name);                              // held
    static bool KeyDown(std::string_view name);                          // went down this frame
    static bool KeyUp(std::string_view name);
    static std::string AnyKeyDown();                                     // the first that went down, or empty
    static const std::vector<std::string>& KeysHeld();
    static bool KeyDown(int code);                                       // 27 is escape and a phone's back key

    static Vec2 Mouse();
    static bool MouseButton(int button);                                 // 0 left, 1 right, 2 middle
    static float Wheel();
    static const std::vector<Touch>& Touches();

    struct Controller {
        int id;
        std::string name, guid;
        std::vector<float> axes;                                         // -1 to 1
        std::vector<bool> buttons, pressed;                              // held; went down this frame
        bool IsPad() const { return axes.size() == 6 && buttons.size() >= 15; }      // its sticks and keys are in the usual places
    };
    static const std::vector<Controller>& Controllers();
    static inline void (*vibrate)(int controller, float left, float right) = nullptr;    // 0 to 1; the window's part
    static Vec3 Tilt();                                                  // acceleration in g; a desktop lies still: (0, -1, 0)

    static std::string typed;                                            // text of this frame, with the keyboard's own layout

    // What the window reports, and what tests do in its place.
    struct Events {
        static void NewFrame();
        static void Key(std::string name, bool down);
        static void Text(std::string text);
        static void Touch(int finger, Phase phase, Vec2 position);
        static void Mouse(Vec2 position, int button = -1, bool down = false);
        static void Wheel(float lines);
        static void Plug(Controller controller);
        static void Unplug(int id);
        static void Axis(int controller, int axis, float value);
        static void Button(int controller, int button, bool down);
        static void Tilt(Vec3 acceleration);
    };
};

}  // namespace engine
