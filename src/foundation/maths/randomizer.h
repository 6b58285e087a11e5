#pragma once
#include "engine/engine.h"

namespace game {

// The generator that the world and the contracts share. What must look the same every time (a flight's difficulty, its path)
// uses a Random of its own, seeded with the flight's hash.
class Randomizer {
public:
    static Random& randomizer();
    static float value() { return randomizer().Part(); }                // 0 to just below 1
    static void InitState(uint64_t seed) { randomizer() = Random(seed); }
    static int Range(int minInclusive, int maxExclusive) { return randomizer().Range(minInclusive, maxExclusive); }
    static float Range(float min, float max) { return min + (max - min) * value(); }
};

// The same for a generator of one's own.
struct RandomExtension {
    static float Value(Random& random) { return random.Part(); }
    static float Next(Random& random, float minInclusive, float maxExclusive) {
        const float at = minInclusive + (maxExclusive - minInclusive) * random.Part();
        return at < maxExclusive ? at : std::nextafter(maxExclusive, minInclusive);      // it may have been rounded up
    }
};

struct EnumHelper {
    // Any of the declared values, each as likely.
    template<NamedEnum E> static E RandomEnumValue() {
        auto& items = NamesOf(E()).items;
        return E(items[Random::Shared().Range(0, int(items.size()))].second);
    }
};

}  // namespace game
