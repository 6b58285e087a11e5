#pragma once
#include "engine/engine.h"
#include "engine/ui/events.h"

namespace game {

// Lets a finger turn what it lies on: tells the other components of its node "OnRotate" with the degrees, clockwise.
class InputRotor : public Component, public IDrag {
public:
    INNER_ENUM(RotorCenterEnum, Center, Top, Left, Right, Bottom)
    RotorCenterEnum CenterType = RotorCenterEnum::Center;                // of the dial, around which the finger goes
    void OnDrag(PointerEvent& e) override;
private:
    Ref<Node> m_dial;                                                    // none: the whole node
    FIELDS(CenterType, m_dial)
};

}  // namespace game
