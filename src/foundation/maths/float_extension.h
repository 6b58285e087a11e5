#pragma once
#include "engine/engine.h"

namespace game {

inline float Remap(float value, float from1, float to1, float from2, float to2) {
    return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
}
// Cuts after so many decimals, always downwards: 2.678 is 2.67, -1.21 is -1.3.
inline float RoundWith(float value, int afterCommaDigits) {
    float p = std::pow(10.0f, float(afterCommaDigits));
    return std::floor(value * p) / p;
}
inline int CeilToPercent(float value) { return ToInt(std::ceil(value * 100)); }          // 0.071 is 8

}  // namespace game
