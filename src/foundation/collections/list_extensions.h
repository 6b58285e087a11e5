/*
 * Free helpers over std::vector that read, search, add, remove, order, pick at random and copy out
 * parts. First, Last, GetNextCycling, Pop and Dequeue all read through GetAt, which hands back a
 * copy or T{}, so a caller can't tell a missing element from a stored default. Searches walk from
 * the front, so their cost grows with the length even where the list is sorted. No state is kept
 * here; the random picks draw from the shared Random unless the caller passes one.
 */
#pragma once
#include "engine/core/ordered_map.h"
#include "engine/engine.h"

#include <stdexcept>
#include <unordered_set>

// Lists asked without fear: where there is no such element, the answer is the type's default (null, 0, false).
namespace game {

// ---- One element -------------------------------------------------------------------------------------------------
template<class T> bool ContainsIndex(const std::vector<T>& list, int index) { return index >= 0 && index < int(list.size()); }
template<class T> T GetAt(const std::vector<T>& list, int index) { return ContainsIndex(list, index) ? list[index] : T{}; }
template<class T> T First(const std::vector<T>& list) { return GetAt(list, 0); }
// An empty list asks for place -1, which ContainsIndex turns down, so the result is T{}.
template<class T> T Last(const std::vector<T>& list) { return GetAt(list, int(list.size()) - 1); }
template<class T> T GetNextCycling(const std::vector<T>& list, int nextIdx) {
    // The empty test comes first because a remainder by 0 is undefined. With 5 elements, 7 gives
    // place 2; -1 stays -1 and so gives T{}, as the remainder keeps the sign.
    return list.empty() ? T{} : GetAt(list, nextIdx % int(list.size()));
}
template<class T> int GetCountSafely(const std::vector<T>* list) { return list ? int(list->size()) : 0; }

template<class T> T Pop(std::vector<T>& list) {
    // Copied before the removal, since pop_back destroys the element.
    T last = Last(list);
    if (!list.empty()) list.pop_back();
    return last;
}
template<class T> T Dequeue(std::vector<T>& list) {
    T first = First(list);
    // Erasing at the front moves all the others down one place, so the cost grows with the length.
    if (!list.empty()) list.erase(list.begin());
    return first;
}

// ---- Searching and removing --------------------------------------------------------------------------------------
template<class T> bool Contains(const std::vector<T>& list, const std::type_identity_t<T>& val) {
    return std::ranges::find(list, val) != list.end();
}
template<class T> bool ContainsAny(const std::vector<T>& list, const std::vector<T>& vals) {
    return std::ranges::any_of(vals, [&](const T& val) { return Contains(list, val); });
}
// With no vals this is true, while ContainsAny is false.
template<class T> bool ContainsAll(const std::vector<T>& list, const std::vector<T>& vals) {
    return std::ranges::all_of(vals, [&](const T& val) { return Contains(list, val); });
}
template<class T, std::predicate<const T&> F> bool Remove(std::vector<T>& list, F predicate) {       // the first that fits
    auto it = std::ranges::find_if(list, predicate);
    // The comma drops the iterator that erase returns and yields true; with no match the erase is
    // never reached.
    return it != list.end() && (list.erase(it), true);
}

// ---- Adding and overwriting --------------------------------------------------------------------------------------
template<class T> bool AddIfNew(std::vector<T>& list, std::type_identity_t<T> item) {
    return !Contains(list, item) && (list.push_back(std::move(item)), true);
}
template<class T> int AddRangeIfNew(std::vector<T>& list, const std::vector<T>& collection) {        // how many were new
    int added = 0;
    // A bool adds 0 or 1. Each item is tested against the list as already extended, so adding {1,
    // 2, 2} to {1} returns 1.
    for (auto& item : collection) added += AddIfNew(list, item);
    return added;
}
template<class T> void AddMultiple(std::vector<T>& list, int count, const std::type_identity_t<T>& defaultValue) {
    // A negative count adds nothing; unclamped it would turn into a huge unsigned length.
    list.insert(list.end(), std::max(count, 0), defaultValue);
}
template<class T> void AddOrReplace(std::vector<T>& list, std::type_identity_t<T> item) {            // by the type's own equality
    // Just the first equal element is overwritten, in its place; later equal ones stay.
    if (auto it = std::ranges::find(list, item); it != list.end()) *it = std::move(item); else list.push_back(std::move(item));
}
template<class M> bool AddOrReplace(M& dictionary, const typename M::key_type& key, typename M::mapped_type value) {   // true: replaced
    // The entry is made with a default value and then assigned, so the mapped type must be
    // default-constructible. An existing key leaves added false.
    auto [it, added] = dictionary.try_emplace(key);
    it->second = std::move(value);
    return !added;
}
template<class T> void InitWithAllDefault(std::vector<T>& list, const std::type_identity_t<T>& defaultValue = {}) {
    // Overwrites the elements that are there and adds none, so an empty list stays empty.
    std::ranges::fill(list, defaultValue);
}
template<class T> void Clear(std::span<T> array) { std::ranges::fill(array, T{}); }                  // the length stays
template<class T, class C> std::vector<T> Append(std::vector<T> list, const C& collection) {
    // The list came in by value, so the caller's own is unchanged.
    list.insert(list.end(), std::begin(collection), std::end(collection));
    return list;
}

// ---- Order -------------------------------------------------------------------------------------------------------
// The boundary in a sorted list (GE, GR: ascending; LE, LS: descending), -1 when there is none.
template<class T, class F> int IndexOf(const std::vector<T>& list, F fits) {
    auto it = std::ranges::find_if(list, fits);
    return it == list.end() ? -1 : int(it - list.begin());
}
template<class T> int IndexOfGE(const std::vector<T>& sortedList, const std::type_identity_t<T>& item) {
    // In {10, 20, 20, 30}, 20 gives 1 here and 3 from IndexOfGR; 31 gives -1 from both.
    return IndexOf(sortedList, [&](auto& x) { return x >= item; });
}
template<class T> int IndexOfGR(const std::vector<T>& sortedList, const std::type_identity_t<T>& item) {
    return IndexOf(sortedList, [&](auto& x) { return x > item; });
}
template<class T> int IndexOfLE(const std::vector<T>& revSortedList, const std::type_identity_t<T>& item) {
    // In {30, 20, 10}, 20 gives 1 here and 2 from IndexOfLS.
    return IndexOf(revSortedList, [&](auto& x) { return x <= item; });
}
template<class T> int IndexOfLS(const std::vector<T>& revSortedList, const std::type_identity_t<T>& item) {
    return IndexOf(revSortedList, [&](auto& x) { return x < item; });
}

// The first of equal ones. Max and Min need an element, and throw without one.
template<class T> int IndexOfMax(const std::vector<T>& list) {
    return list.empty() ? -1 : int(std::ranges::max_element(list) - list.begin());
}
template<class T> int IndexOfMin(const std::vector<T>& list) {
    return list.empty() ? -1 : int(std::ranges::min_element(list) - list.begin());
}
// For an empty list the -1 becomes the largest size_t, which is what makes at() throw
// std::out_of_range.
template<class T> T Max(const std::vector<T>& list) { return list.at(size_t(IndexOfMax(list))); }
template<class T> T Min(const std::vector<T>& list) { return list.at(size_t(IndexOfMin(list))); }
template<class T, class F> void Sort(std::vector<T>& list, F comparison) {                           // below 0: the first one comes first
    // Stable, so elements that compare as 0 keep their order.
    std::stable_sort(list.begin(), list.end(), [&](const T& a, const T& b) { return comparison(a, b) < 0; });
}

// ---- Chance: the same seed and length give the same picks ---------------------------------------------------------
template<class T> T GetRandom(const std::vector<T>& list, Random& rng = Random::Shared()) {
    // The size is passed as the upper bound, so this relies on Range leaving that bound out.
    return list.empty() ? T{} : list[rng.Range(0, int(list.size()))];
}
template<class T> void Shuffle(std::vector<T>& list, Random& rng = Random::Shared()) {
    // Each round draws one of the first n elements and swaps it to the end of that part, which
    // later rounds leave alone. Four elements take three draws; none or one takes no draw, so the
    // generator doesn't advance.
    for (int n = int(list.size()); n > 1; --n) std::swap(list[rng.Range(0, n)], list[n - 1]);
}
template<NamedEnum E> E EnumGetRandom(Random& rng = Random::Shared()) {
    auto& values = NamesOf(E()).items;
    // The draw picks a place among the named values and reads the number stored there, so the
    // numbers needn't be consecutive. An enum without names makes at() throw.
    return E(values.at(rng.Range(0, int(values.size()))).second);
}

// ---- Parts and other shapes --------------------------------------------------------------------------------------
// Leaves out `skip` elements after each one taken; `count` is where it ends, not how many there will be.
template<class T> std::vector<T> GetRangeSkipping(const std::vector<T>& list, int fromIndex, int count, int skip) {
    std::vector<T> taken;
    // From 1 with count 6 and skip 1, a list of 10 gives places 1, 3 and 5. A negative start below
    // the end throws in at().
    for (int i = fromIndex, end = std::min(int(list.size()), count); i < end; i += skip + 1) taken.push_back(list.at(i));
    return taken;
}
template<class T> std::vector<T> GetAllSkipping(const std::vector<T>& list, int fromIndex, int skip) {
    // The length as the end lets the walk reach the last element.
    return GetRangeSkipping(list, fromIndex, int(list.size()), skip);
}
template<class T> std::vector<T> ToList(const std::vector<T>& list) { return list; }
template<class T> std::unordered_set<T> ToHashSet(const std::vector<T>& list) { return {list.begin(), list.end()}; }
// By a field, ToDictionary(airports, &Airport::id); the first element with a key wins.
template<class T, class K> OrderedMap<K, T> ToDictionary(const std::vector<T>& list, K T::* field) {
    OrderedMap<K, T> dictionary;
    for (auto& item : list) dictionary.try_emplace(item.*field, item);
    return dictionary;
}
// An empty list is left alone and keeps whatever capacity it has.
template<class T> void ShrinkToFit(std::vector<T>& list) { if (!list.empty()) list.shrink_to_fit(); }

}  // namespace game
