#pragma once
#include "engine/engine.h"

namespace game {

ENUM(SortOrder, DEFAULT, ASC, DESC)

template<class T1, class T2> struct Tuple {
    T1 value1{};
    T2 value2{};
    FIELDS(value1, value2)
};

// Below 0: a comes first. Not-a-number comes before all numbers.
template<class T> int CompareValues(const T& a, const T& b) {
    if constexpr (std::is_floating_point_v<T>) if (a != a || b != b) return int(b != b) - int(a != a);
    return a < b ? -1 : b < a;
}
// Whatever is missing comes first.
template<class T, class F> int CompareKnown(const T* a, const T* b, F compare) {
    return a && b ? compare(*a, *b) : int(a != nullptr) - int(b != nullptr);
}

// A pair to be sorted by one of its values: an item with its share of the whole.
//     std::ranges::stable_sort(shares, Share::Comparer_Value2_PKey(SortOrder::DEFAULT, SortOrder::DESC));
template<class T1, class T2> struct ComparableTuple : Tuple<T1, T2> {
    // Any order but ASC is a descending one.
    template<auto value> struct Comparer {
        SortOrder order;
        int Compare(const ComparableTuple* a, const ComparableTuple* b) const {
            return CompareKnown(a, b, [this](auto& a, auto& b) {
                return order == SortOrder::ASC ? CompareValues(a.*value, b.*value) : CompareValues(b.*value, a.*value);
            });
        }
        bool operator()(const ComparableTuple& a, const ComparableTuple& b) const { return Compare(&a, &b) < 0; }
    };
    using ByValue1 = Comparer<&Tuple<T1, T2>::value1>;
    using ByValue2 = Comparer<&Tuple<T1, T2>::value2>;
    struct Comparer_Value1_PKey : ByValue1 { Comparer_Value1_PKey(SortOrder sort1, SortOrder) : ByValue1{sort1} {} };
    struct Comparer_Value2_PKey : ByValue2 { Comparer_Value2_PKey(SortOrder, SortOrder sort2) : ByValue2{sort2} {} };
};

// A row to be sorted by several of its places.
template<class T> class NTuple {
public:
    explicit NTuple(std::vector<T> i_items) : m_items(std::move(i_items)) {}
    const T& operator[](int index) const { return m_items.at(index); }   // throws outside the row
    int Length() const { return int(m_items.size()); }

    // The first of the places that differs decides. Any order but DESC is an ascending one.
    class Comparer_PKey {
    public:
        Comparer_PKey(std::vector<int> keysIndexes, std::vector<SortOrder> keysSort)
            : m_keys(std::move(keysIndexes)), m_sorts(std::move(keysSort)) {}
        int Compare(const NTuple* a, const NTuple* b) const {
            return CompareKnown(a, b, [this](auto& a, auto& b) {
                for (size_t i = 0; i < m_keys.size(); ++i)
                    if (int order = CompareValues(a[m_keys[i]], b[m_keys[i]])) return m_sorts.at(i) == SortOrder::DESC ? -order : order;
                return 0;
            });
        }
        bool operator()(const NTuple& a, const NTuple& b) const { return Compare(&a, &b) < 0; }
    private:
        std::vector<int> m_keys;
        std::vector<SortOrder> m_sorts;
    };

private:
    std::vector<T> m_items;
};

}  // namespace game
