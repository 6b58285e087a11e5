#pragma once
#include "engine/engine.h"

namespace game {

ENUM(eGearState, UP, TODOWN, DOWN, TOUP, UNLOCK)                          // UNLOCK: a stuck leg is being shaken free
ENUM(GearInvolved, Front, Right, Left, Back)                             // a leg of it

// The pilot's hands: where each lever and switch stands. The cockpit writes it and tells the aircraft with its setters (SetFlaps,
// setPotenza...); the autopilot and failures move some of them, too, and the cockpit follows.
struct PilotInput {
    float horizontal = 0, vertical = 0;                                  // keyboard or controller, -1 to 1; up is nose down
    Vec3 PitchYaw{0};                                                    // tilted device or stick, degrees: x pitch, z bank
    float Pitch = 0, YawNoSens = 0;                                      // the pitch alone; the bank without the player's sensitivity
    float requestPower[4]{}, throttle[4]{};                              // thrust, and where the levers stand, 0 to 1
    float inversori = 0, airbrake = 0, rudder = 0;                       // 0 to 1, the rudder -1 to 1
    float flaps = 0;                                                     // degrees
    bool engineSwitch[4]{};
    eGearState gear = eGearState::DOWN;                                  // of the lever
};

}  // namespace game
