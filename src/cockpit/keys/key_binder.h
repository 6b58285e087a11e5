#pragma once
#include "engine/engine.h"

namespace engine {
class Button;
class Slider;
}

namespace game {

class GUI_AutopilotRotor;
class SingleControlManager;

// What a key moves. On the flight itself: Brake, Rudder, Throotle, Flap, Gear. On the control that is its target: the others.
ENUM(KeyMappingType, Button, Slider, Brake, Rudder, Throotle, Flap, Gear, Switch, Rotor, UIButton, Selector)

struct KeyMapping {
    std::string KeyCodeString;                                           // the action: "KeyGear"
    KeyMappingType MapType = KeyMappingType::Button;
    Ref<Node> target;
    // which way, and how fast: parts a second, or steps of a knob; 0: a knob's switch
    float value = 0;
    float progressionFactor = 0.1f;                                      // how much faster it becomes while it is held
    int steps = 0;                                                       // of a slider that goes from mark to mark
    // where its name shows, on whichever panel: "Throttle", "Gear_And_AirBrakeBR/Gear"
    std::vector<std::string> controls;
    FIELDS(KeyCodeString, MapType, target, value, progressionFactor, steps, controls)
    Ref<Node> Shown() const;

    float multiply = 0;
    float set = 0;                                                       // where it has moved thrust, brake, rudder or a button
    std::string ToString() const;
};

// Keys and buttons for a part of the cockpit. Only those of what is on the screen listen, so panels may share keys. While the help key is
// held, each key shows beside what it moves. Who chooses pages without a finger also sees the key for what a hand points at.
class KeyBinder : public Component {
public:
    std::vector<KeyMapping> keyMapping;
    void BuildHelpLabel(bool (*wanted)(const KeyMapping&) = nullptr);    // null: all of them
    void HideHelpLabel();

protected:
    void OnUpdate() override;
    void OnDisable() override;
    FIELDS(keyMapping)

private:
    void Apply(KeyMapping& m);
    std::vector<Ref<Node>> m_helpObjects;
    std::vector<std::pair<std::string, Ref<Node>>> m_told;               // the keys that they name, and what they stand beside
};

}  // namespace game
