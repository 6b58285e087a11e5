/*
 * Computes a number from a Curve's keys by cubic interpolation and a colour from a Gradient's keys
 * by straight interpolation. Curve sorts its keys when it is built from them, since its Evaluate()
 * searches by halves, and holds the end values outside them. Gradient searches from the front
 * through Around(), so it relies on the order in which its keys were filled in.
 */
#include "engine/motion/curve.h"

#include <algorithm>

namespace engine {

static bool Earlier(const Curve::Key& a, const Curve::Key& b) { return a.time < b.time; }

Curve::Curve(std::vector<Key> k) : keys_(std::move(k)) { std::stable_sort(keys_.begin(), keys_.end(), Earlier); }

Curve Curve::Linear(float timeStart, float valueStart, float timeEnd, float valueEnd) {
    const float slope = timeStart == timeEnd ? 0 : (valueEnd - valueStart) / (timeEnd - timeStart);
    return Curve({{timeStart, valueStart, slope, slope}, {timeEnd, valueEnd, slope, slope}});
}
Curve Curve::EaseInOut(float timeStart, float valueStart, float timeEnd, float valueEnd) {
    return Curve({{timeStart, valueStart}, {timeEnd, valueEnd}});
}

float Curve::Evaluate(float time) const {
    if (keys_.empty()) return 0;
    // Finds the first key later than time, so a time that meets a key takes that key as a. Of
    // several keys at one time the last counts, and length below cannot be 0.
    auto next = std::upper_bound(keys_.begin(), keys_.end(), Key{time}, Earlier);
    if (next == keys_.begin()) return next->value;
    const Key& a = next[-1];
    if (next == keys_.end()) return a.value;
    // Tangents are per second while t runs from 0 to 1, hence the factor length.
    float length = next->time - a.time, t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.outTangent
         + (3 * t2 - 2 * t3) * next->value + (t3 - t2) * length * next->inTangent;
}

// The keys on both sides of a place, and how far it lies between them.
template<class K> static std::pair<const K*, const K*> Around(const std::vector<K>& keys, float at, bool steps, float& part) {
    auto next = std::find_if(keys.begin(), keys.end(), [&](const K& k) { return k.time > at; });
    const K* b = next == keys.end() ? &keys.back() : &*next;
    const K* a = next == keys.begin() ? b : &next[-1];
    part = steps ? 0 : InverseLerp(a->time, b->time, at);
    return {a, b};
}

Color Gradient::Evaluate(float at) const {
    Color color;
    float part;
    if (!colorKeys.empty()) {
        auto [a, b] = Around(colorKeys, at, steps, part);
        color = Lerp(a->color, b->color, part);
    }
    if (!alphaKeys.empty()) {
        auto [a, b] = Around(alphaKeys, at, steps, part);
        color.a = Lerp(a->alpha, b->alpha, part);
    }
    return color;
}

}  // namespace engine
