#pragma once
#include <cstdint>

namespace engine {

// The same seed gives the same numbers on every machine.
class Random {
public:
    explicit Random(uint64_t seed) : state_(seed) {}

    int Range(int min, int max);                      // max excluded; min when there is nothing between
    float Range(float min, float max);                // both ends included
    float Value() { return Range(0.0f, 1.0f); }
    float Part() { return float(Next() >> 40) / (1 << 24); }             // 0 included, 1 not

    static Random& Shared();                          // the one of the whole game; tests may seed it: Random::Shared() = Random(7)

private:
    uint64_t Next();
    uint64_t state_;
};

// 32 bits, the same in every run and on every machine.
uint32_t TextHash(const char* text, unsigned long length);

}  // namespace engine
