#pragma once
#include "foundation/collections/tuples.h"

namespace game {

// Things of which some come more often: each with its share of the whole.
template<class T> class Shares {
public:
    using Share = ComparableTuple<T, float>;

    Shares() = default;
    Shares(std::initializer_list<Share> weights) : Shares(std::vector(weights)) {}
    explicit Shares(std::vector<Share> weights) : m_shares(std::move(weights)) {
        float whole = 0;
        for (auto& [thing, weight] : m_shares) whole += weight;
        std::erase_if(m_shares, [](auto& share) { return share.value2 <= 0; });
        for (auto& [thing, weight] : m_shares) weight /= whole;
    }

    // With a number from 0 to 1. None when there is nothing, or when rounding has left a gap at the very end.
    std::optional<T> Pick(float number) const {
        float sum = 0;
        for (auto& [thing, share] : m_shares) if ((sum += share) >= number) return thing;
        return {};
    }
    std::vector<Share> LargestFirst() const { return LargestFirst(m_shares); }
    static std::vector<Share> LargestFirst(std::vector<Share> shares) {
        std::ranges::stable_sort(shares, typename Share::Comparer_Value2_PKey(SortOrder::DEFAULT, SortOrder::DESC));
        return shares;
    }

private:
    std::vector<Share> m_shares;                      // in the order in which they were given
};

}  // namespace game
