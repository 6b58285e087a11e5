#pragma once
#include "engine/engine.h"

namespace game {

// Things of which some come more often: each with its share of the whole.
template<class T> class Shares {
public:
    Shares() = default;
    Shares(std::initializer_list<std::pair<T, float>> weights) : Shares(std::vector(weights)) {}
    explicit Shares(std::vector<std::pair<T, float>> weights) : m_shares(std::move(weights)) {
        float whole = 0;
        for (auto& [thing, weight] : m_shares) whole += weight;
        std::erase_if(m_shares, [](auto& share) { return share.second <= 0; });
        for (auto& [thing, weight] : m_shares) weight /= whole;
    }

    // With a number from 0 to 1. None when there is nothing, or when rounding has left a gap at the very end.
    std::optional<T> Pick(float number) const {
        float sum = 0;
        for (auto& [thing, share] : m_shares) if ((sum += share) >= number) return thing;
        return {};
    }
    std::vector<std::pair<T, float>> LargestFirst() const {
        auto sorted = m_shares;
        std::ranges::stable_sort(sorted, std::greater(), &std::pair<T, float>::second);
        return sorted;
    }

private:
    std::vector<std::pair<T, float>> m_shares;        // in the order in which they were given
};

}  // namespace game
