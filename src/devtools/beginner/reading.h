#pragma once
#include "engine/engine.h"

namespace game {

// What somebody who knows nothing of flying wants to do when he has read some words.
enum class Wish {
    // Each has an amount: parts of full thrust; degrees.
    SetThrust, ChangeThrust, Bank, Nose, SetFlaps,
    ClimbTo,                                           // feet; 0: what the display says
    Pull, Flare, FollowPath,                           // off the runway; above it; again
    Climb,                                             // away from here: for so many seconds; 0: until he is led on
    WheelsUp, WheelsDown, Brake,
    Roll, SlowDown, StopAtSigns, Wait, Stop,           // over the airport
    SteerWithTaps,                                     // there, until then he holds an arrow until it helps
    StartEngines, StopEngines,
    TurnKnobs,                                         // of the autopilot, to the numbers at the top right
    TurnToPoint,                                       // the one that has a pin
    PullAirBrake, SwapSides,                           // left is right, he hears
    LookForHelp,                                       // something has failed: is there a key for it?
};
struct ReadWish {
    Wish wish;
    float amount = 0;
};
std::vector<ReadWish> ReadWishes(const std::string& text);
std::optional<float> ReadNumber(std::string text, const char* unit);     // "3,300 feet"

}  // namespace game
