#include "engine/core/random.h"

#include <algorithm>
#include <random>

namespace engine {

uint64_t Random::Next() {                             // SplitMix64
    uint64_t n = state_ += 0x9E3779B97F4A7C15;
    n = (n ^ n >> 30) * 0xBF58476D1CE4E5B9;
    n = (n ^ n >> 27) * 0x94D049BB133111EB;
    return n ^ n >> 31;
}
int Random::Range(int min, int max) {
    if (max <= min) return min;
    const uint64_t count = uint64_t(int64_t(max) - min);
    return int(min + int64_t((Next() >> 32) * count >> 32));
}
float Random::Range(float min, float max) {
    constexpr uint32_t most = (1 << 24) - 1;          // as many steps as a float between 0 and 1 has
    const float part = float(Next() >> 40) / most;
    return std::clamp(min + (max - min) * part, std::min(min, max), std::max(min, max));
}
Random& Random::Shared() {
    static Random shared(std::random_device{}());
    return shared;
}

uint32_t TextHash(const char* text, unsigned long length) {           // FNV-1a
    uint32_t hash = 2166136261;
    while (length--) hash = (hash ^ uint8_t(*text++)) * 16777619;
    return hash;
}

}  // namespace engine
