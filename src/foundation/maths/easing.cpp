/*
 * Both directions share one switch over the curve type and differ only in the sine and power
 * functions they pass in.
 */
#include "foundation/maths/easing.h"

#include <stdexcept>

namespace game {

static float Eased(double s, EasingType type, double (*sine)(double), float (*power)(double, int)) {
    switch (type) {
    case EasingType::Step: return s < 0.5 ? 0 : 1;
    case EasingType::Linear: return float(s);
    case EasingType::Sine: return float(sine(s * M_PI_2));
    // The exponent comes from the enum's order: Quadratic is 3 and gives 2, Quintic is 6 and gives
    // 5. Reordering the values would change the curves.
    case EasingType::Quadratic: case EasingType::Cubic: case EasingType::Quartic: case EasingType::Quintic: return power(s, int(type) - 1);
    }
    throw std::invalid_argument("no such easing: " + std::to_string(int(type)));
}
float Easing::EaseIn(double linearStep, EasingType type) {
    // The rising quarter of a sine, lifted by 1: halfway it is at about 0.293.
    return Eased(linearStep, type, [](double a) { return std::sin(a - M_PI_2) + 1; }, Power::EaseIn);
}
float Easing::EaseOut(double linearStep, EasingType type) {
    return Eased(linearStep, type, [](double a) { return std::sin(a); }, Power::EaseOut);
}

}  // namespace game
