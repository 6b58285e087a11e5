#pragma once
#include <string_view>

namespace game {

// Wind that comes up on the way, by the skill that it takes.
struct WindTrouble {
    const char* skill;
    float wind, variation;                             // m/s
    float directionVariation;                          // degrees
    float gustDuration, gustStrength;                  // seconds, and a share of the wind; 0: it blows evenly

    static const WindTrouble* Find(std::string_view skill);              // null: another kind of trouble
};

}  // namespace game
