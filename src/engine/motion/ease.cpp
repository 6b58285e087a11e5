/*
 * Turns linear progress into eased progress. Evaluate() settles both ends itself and picks a
 * formula for what lies between. The style guide's four curves go through Bezier(); sine, quad,
 * cubic and back are written once, starting slowly, and Out() and InOut() mirror them.
 */
#include "engine/motion/tween.h"

namespace engine {

// A curve from 0,0 to 1,1 that is pulled towards two points, as style guides and browsers write them.
static float Bezier(float x1, float y1, float x2, float y2, float x) {
    // One coordinate of the curve at s, with a and b as the two points' values.
    auto at = [](float a, float b, float s) { return ((1 + 3 * (a - b)) * s * s + 3 * (b - 2 * a) * s + 3 * a) * s; };
    float s = x;
    for (int i = 0; i < 12; ++i) {                    // where does the curve reach x?
        float miss = at(x1, x2, s) - x;
        if (std::abs(miss) < 1e-6f) break;
        float slope = 3 * (1 + 3 * (x1 - x2)) * s * s + 6 * (x2 - 2 * x1) * s + 3 * x1;
        // A Newton step. The lower bound on slope avoids a division by zero where the curve is
        // flat, as at s = 0 when x1 is 0, and the clamp keeps s on the curve.
        s = Clamp01(s - miss / std::max(slope, 1e-4f));
    }
    return at(y1, y2, s);
}

static float Bounce(float t) {                        // from the top: falls, and jumps three times, lower each time
    constexpr float k = 7.5625f;
    if (t < 1 / 2.75f) return k * t * t;
    // Each hop is a parabola that reaches 1 at both ends: at t = 1 / 2.75 the first gives 7.5625 *
    // (0.5 / 2.75)^2 + 0.75 = 1.
    auto hop = [&](float middle, float floor) { float d = t - middle / 2.75f; return k * d * d + floor; };
    return t < 2 / 2.75f ? hop(1.5f, 0.75f) : t < 2.5f / 2.75f ? hop(2.25f, 0.9375f) : hop(2.625f, 0.984375f);
}

// The "out" and "in-out" forms of a curve that starts slowly.
template<class F> static float Out(F in, float t) { return 1 - in(1 - t); }
// With quad, t = 0.25 gives 0.5^2 / 2 = 0.125, and t = 0.75 gives 1 - 0.125 = 0.875.
template<class F> static float InOut(F in, float t) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; }

float Evaluate(Ease ease, float t) {
    // The formulas need not meet the ends: InElastic would start at about -0.0005. Tweens compare
    // the result with 1 to put their exact goal.
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    auto sine = [](float x) { return 1 - std::cos(x * Pi / 2); };
    auto quad = [](float x) { return x * x; };
    auto cubic = [](float x) { return x * x * x; };
    auto back = [](float x) { return x * x * (2.70158f * x - 1.70158f); };           // a tenth too far
    switch (ease) {
        case Ease::Out: return Bezier(0.2f, 0.8f, 0.2f, 1, t);
        case Ease::InOut: return Bezier(0.4f, 0, 0.2f, 1, t);
        case Ease::In: return Bezier(0.4f, 0, 1, 1, t);
        case Ease::Overshoot: return Bezier(0.3f, 1.4f, 0.5f, 1, t);
        case Ease::Linear: return t;
        case Ease::InSine: return sine(t);
        case Ease::OutSine: return Out(sine, t);
        case Ease::InOutSine: return InOut(sine, t);
        case Ease::InQuad: return quad(t);
        case Ease::OutQuad: return Out(quad, t);
        case Ease::InOutQuad: return InOut(quad, t);
        case Ease::InCubic: return cubic(t);
        case Ease::OutCubic: return Out(cubic, t);
        case Ease::InOutCubic: return InOut(cubic, t);
        case Ease::InBack: return back(t);
        case Ease::OutBack: return Out(back, t);
        case Ease::InOutBack: return InOut(back, t);
        case Ease::InElastic: return -std::exp2(10 * t - 10) * std::sin((t * 10 - 10.75f) * Pi * 2 / 3);
        case Ease::OutElastic: return std::exp2(-10 * t) * std::sin((t * 10 - 0.75f) * Pi * 2 / 3) + 1;
        // Bounce() is written in its out form, so the mirror makes the in form of it.
        case Ease::InBounce: return Out(Bounce, t);
        case Ease::OutBounce: return Bounce(t);
    }
    return t;
}

}  // namespace engine
