#pragma once
#include "engine/core/event.h"
#include "engine/input/input.h"

#include <array>
#include <optional>

namespace engine {

// What the player can do, by name, whichever key, stick or button he does it with:
//     if (Actions::Down("KeyView")) NextView();
//     bank = Actions::Axis("Horizontal");
// content/Input.json lists the actions and what they lie on at first. Each device has a map of its own, which the player may change.
class Actions {
public:
    INNER_ENUM(Device, Keyboard, Mouse, Joystick)
    INNER_ENUM(Part, Whole, Positive, Negative)                          // of an axis

    INNER_ENUM(Kind, Button, Axis, Lever)                                // an axis goes from -1 to 1, a lever from 0 to 1
    struct Action {
        std::string name;                                                // "KeyGear"
        Kind kind = Kind::Button;
        int category = 0, number = -1;                                   // the second for those who go by numbers
    };
    struct Category {
        std::string name;
        bool assignable = true;                                          // the player may change what they lie on
        std::vector<std::string> buttons, axes, levers;
        FIELDS(name, assignable, buttons, axes, levers)
    };
    static const std::vector<Action>& All();
    static const std::vector<Category>& Categories();                    // of the actions
    static const Action* Find(std::string_view name);                    // null: there is none
    static const std::string& NameOf(int number);                        // empty: there is none

    // In this frame. What doesn't exist is not held, and 0.
    static bool Held(std::string_view action);
    static bool Down(std::string_view action);
    static bool Up(std::string_view action);
    static float Axis(std::string_view action);                          // -1 to 1

    // One thing on a device, and what it does: the key "Q" is KeyThrottleUp, the upper half of "lefty" is the lower one of Vertical.
    struct Element {
        // a key as Input names it; "leftx", "a" on a game pad; "Axis1", "Button1" on others
        std::string action, element;
        std::vector<std::string> modifiers;                              // "Control", "Alt", "Shift", "Command": at most three
        Part part = Part::Whole;                                         // of an axis that it takes
        bool negative = false;                                           // it moves the action's axis down
        bool invert = false, enabled = true;
        int id = 0;                                                      // within the run
        FIELDS(action, element, modifiers, part, negative, invert, enabled)
        bool Collides(const Element& other) const;                       // they lie on the same thing
    };
    struct Map {
        Device device = Device::Keyboard;
        int category = 0, layout = 0;
        std::vector<Element> elements;
        int controller = -1;                                             // which joystick
        FIELDS(device, category, layout, elements)

        Element& Add(Element element);
        Element* Find(int id);
        void Remove(int id);
        std::vector<int> Conflicts(const Element& with) const;           // the ids of others that lie on the same thing
    };
    static std::vector<Map>& Maps();                                     // of the keyboard, the mouse and whatever is plugged in
    static Map* MapOf(Device device, int controller = -1);               // null: nothing is plugged in there
    static void LoadDefaults(Device device, int controller = -1);        // -1: of all that there are
    static bool Import(Map& map, const std::string& text);               // as ToJson wrote it. False when it can't be read: the map stays

    // How an axis follows keys, which have no way between nothing and all.
    struct Behavior {
        int id = 0;
        float sensitivity = 3, gravity = 3;                              // a second: to the end, and back
        bool snap = true;                                                // the other direction starts in the middle
        FIELDS(id, sensitivity, gravity, snap)
    };
    static Behavior& KeyBehavior();

    // How one axis of a controller is read.
    struct Calibration {
        bool enabled = true, invert = false;
        float zero = 0, min = -1, max = 1, deadZone = 0.12f;
        float Of(float raw) const;                                       // -1 to 1
        float Lever(float raw) const;                                    // 0 to 1 from one end to the other
        FIELDS(enabled, invert, zero, min, max, deadZone)
    };
    static std::vector<Calibration>& CalibrationOf(int controller);      // one for each of its axes

    // The controller that he plays with. -1: he has touched a key or the mouse since.
    static int InHand();
    static double LastTouched(int controller);                           // real time; long ago: never

    // What the player touches now on that device, to put an action there. Of keys, the first that is no modifier.
    static std::optional<Element> Polled(Device device, int controller = -1);
    static std::string Modifier(std::string_view key);                   // "Shift" for "LeftShift"; empty when it is none
    static std::string AxisName(const Input::Controller& controller, size_t axis);
    static std::string ButtonName(const Input::Controller& controller, size_t button);

    static void Vibrate(float left, float right);                        // all controllers, 0 to 1, until the next call

    static inline Event<int> connected, leaving, disconnected;           // a controller, by its id. `leaving`: its map is still there

    static void Update();                                                // the world calls this once a frame
};

}  // namespace engine
