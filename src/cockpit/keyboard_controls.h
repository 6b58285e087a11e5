#pragma once
#include "engine/engine.h"

namespace game {

// Flies with the keyboard: arrows steer, Q and A are thrust, G the gear, B the brakes, Plus and Minus the flaps, V and N the rudder, C the view.
class KeyboardControls : public Component {
protected:
    void OnUpdate() override;
};

}  // namespace game
