#pragma once
#include "engine/core/math.h"

#include <vector>

namespace engine {

// A value over time, through keys with tangents (value per second). Before the first and after the last key it stays.
class Curve {
public:
    struct Key {
        float time = 0, value = 0, inTangent = 0, outTangent = 0;
        FIELDS(time, value, inTangent, outTangent)
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys);
    static Curve Linear(float timeStart, float valueStart, float timeEnd, float valueEnd);
    static Curve EaseInOut(float timeStart, float valueStart, float timeEnd, float valueEnd);

    float Evaluate(float time) const;                 // 0 without keys
    bool Empty() const { return keys_.empty(); }

private:
    std::vector<Key> keys_;                           // sorted by time
    FIELDS(keys_)
};

// Colours along 0 to 1; colour and alpha have keys of their own, in order of time.
class Gradient {
public:
    struct ColorKey { Color color; float time = 0; FIELDS(color, time) };
    struct AlphaKey { float alpha = 1, time = 0; FIELDS(alpha, time) };

    std::vector<ColorKey> colorKeys;
    std::vector<AlphaKey> alphaKeys;
    bool steps = false;                               // each key's colour holds until the next

    Color Evaluate(float at) const;                   // white without keys
    FIELDS(colorKeys, alphaKeys, steps)
};

}  // namespace engine
