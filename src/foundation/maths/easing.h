#pragma once
#include "engine/engine.h"

namespace game {

ENUM(EasingType, Step, Linear, Sine, Quadratic, Cubic, Quartic, Quintic)

// 0 to 1 along a curve: slow at first (in), or slow at the end (out).
struct Easing {
    static float EaseIn(double linearStep, EasingType type);
    static float EaseOut(double linearStep, EasingType type);
    struct Power {
        static float EaseIn(double s, int power) { return float(std::pow(s, power)); }
        static float EaseOut(double s, int power) { return float(power % 2 ? std::pow(s - 1, power) + 1 : 1 - std::pow(s - 1, power)); }
    };
};

struct MathHelper {
    static float Lerp(double from, double to, double step) { return float((to - from) * step + from); }
};

}  // namespace game
