#pragma once
#include "engine/engine.h"

namespace game {

// Smooth paths through rotations, and a start and stop along a path.
struct MathUtilities {
    static float GetQuatLength(const Quat& q) { return glm::length(q); }
    static Quat GetQuatConjugate(const Quat& q) { return glm::conjugate(q); }
    static Quat GetQuatLog(const Quat& q);
    static Quat GetQuatExp(const Quat& q);
    static Quat Slerp(const Quat& p, const Quat& q, float t);            // never takes the shorter way round
    // From q0 (t 0) to q1 (t 1), through the intermediates of both ends.
    static Quat GetQuatSquad(float t, const Quat& q0, const Quat& q1, const Quat& a0, const Quat& a1);
    static Quat GetSquadIntermediate(const Quat& q0, const Quat& q1, const Quat& q2);            // of q1, with its neighbours
    static float Ease(float t, float k1, float k2);                      // gathers speed until k1, brakes from k2 on
};

}  // namespace game
