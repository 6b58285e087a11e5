#pragma once
#include "engine/engine.h"

namespace game {

// Whatever turns on an airplane turns about the z axis of its node: more degrees take flaps, ailerons and elevators down, spoilers up, the
// rudder to the right, legs and doors in. One that hangs crooked turns from there.
inline void TurnHinge(const Ref<Node>& hinge, float degrees, Quat rest = {1, 0, 0, 0}) {
    Node* node = hinge.Get();
    if (!node) return;
    const Quat turned = rest * glm::angleAxis(Radians(degrees), Vec3(0, 0, 1));
    if (turned != node->LocalRotation()) node->SetLocalRotation(turned);
}

}  // namespace game
