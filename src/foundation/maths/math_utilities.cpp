/*
 * Interpolates rotations along a spline: the logarithm and exponential turn unit quaternions into
 * vectors and back, which yields the intermediates, and three nested Slerp calls blend them with
 * the keys. Ease is separate and shapes the progress along a path.
 */
#include "foundation/maths/math_utilities.h"

namespace game {

static Quat Of(Vec3 v, float w) {
    Quat q;
    q.x = v.x; q.y = v.y; q.z = v.z; q.w = w;
    return q;
}
static Vec3 Axis(const Quat& q) { return {q.x, q.y, q.z}; }

Quat MathUtilities::GetQuatLog(const Quat& q) {
    // Rounding can push w past 1, where acos would give NaN.
    float angle = std::abs(q.w) < 1 ? std::acos(q.w) : 0, sine = std::sin(angle);
    // For a tiny angle the ratio angle / sine is close to 1, so the axis part is kept as it is
    // instead of dividing by almost zero.
    return Of(std::abs(sine) > 0.0001f ? Axis(q) * (angle / sine) : Axis(q), 0);
}
Quat MathUtilities::GetQuatExp(const Quat& q) {
    float angle = glm::length(Axis(q)), sine = std::sin(angle);
    return Of(std::abs(sine) > 0.0001f ? Axis(q) * (sine / angle) : Axis(q), std::cos(angle));
}
Quat MathUtilities::Slerp(const Quat& p, const Quat& q, float t) {
    float cosine = glm::dot(p, q);
    if (1 + cosine <= 0.00001f) {                     // opposite: over a quarter turn that leads away from p
        float e = std::sin((1 - t) * Pi / 2), f = std::sin(t * Pi / 2);
        return Of({p.x * e - p.y * f, p.x * f + p.y * e, p.z * e - p.w * f}, p.z);
    }
    // Nearly equal rotations would divide by a vanishing sine; a straight blend is close enough
    // here.
    if (1 - cosine <= 0.00001f) return p * (1 - t) + q * t;
    float angle = std::acos(cosine), sine = std::sin(angle);
    return p * (std::sin((1 - t) * angle) / sine) + q * (std::sin(t * angle) / sine);
}
Quat MathUtilities::GetQuatSquad(float t, const Quat& q0, const Quat& q1, const Quat& a0, const Quat& a1) {
    // The outer weight is 0 at both ends, so the curve meets q0 and q1, and peaks at 0.5 halfway.
    return Slerp(Slerp(q0, q1, t), Slerp(a0, a1, t), 2 * t * (1 - t));
}
Quat MathUtilities::GetSquadIntermediate(const Quat& q0, const Quat& q1, const Quat& q2) {
    // The conjugate is the inverse only for unit quaternions.
    Quat back = GetQuatConjugate(q1);
    // Evenly spaced neighbours have opposite logarithms, which cancel and leave q1 itself.
    return q1 * GetQuatExp((GetQuatLog(back * q0) + GetQuatLog(back * q2)) * -0.25f);
}

float MathUtilities::Ease(float t, float k1, float k2) {
    constexpr float r = 0.63661975f;                  // 2 / pi
    // The length of all three stretches, so that the result ends at 1. For k1 0.25 and k2 0.75 it
    // is about 0.159 + 0.5 + 0.159. The factor r makes both sine pieces meet the straight one at
    // its speed.
    float whole = k1 * r + k2 - k1 + (1 - k2) * r, way;
    if (t < k1) way = k1 * r * (std::sin(t / k1 * Pi / 2 - Pi / 2) + 1);
    else if (t < k2) way = k1 * r + t - k1;
    else way = k1 * r + k2 - k1 + (1 - k2) * r * std::sin((t - k2) / (1 - k2) * Pi / 2);
    return way / whole;
}

}  // namespace game
