#pragma once
#include "engine/core/ordered_map.h"
#include "foundation/text_form.h"

#include <stdexcept>

// Any map of the house or the standard library, asked without fear of a missing key.
namespace game {

template<class M> concept Dictionary = requires(M m, typename M::key_type k) { typename M::mapped_type; m.find(k); m[k]; };

template<Dictionary M>
typename M::mapped_type GetValue(const M& dictionary, const typename M::key_type& key, typename M::mapped_type defaultValue = {}) {
    auto it = dictionary.find(key);
    return it == dictionary.end() ? defaultValue : it->second;
}
// For objects: one that is there but null counts as absent, too.
//     if (auto skin = TryGetValueNonNull(skins, id)) Show(*skin);
template<Dictionary M> typename M::mapped_type TryGetValueNonNull(const M& dictionary, const typename M::key_type& key) {
    return GetValue(dictionary, key, nullptr);
}

template<Dictionary M> void AddEntryIfNotExists(M& dictionary, const typename M::key_type& key, typename M::mapped_type value) {
    dictionary.try_emplace(key, std::move(value));
}
template<Dictionary M> void AddEntryOrReplace(M& dictionary, const typename M::key_type& key, typename M::mapped_type value) {
    dictionary[key] = std::move(value);
}
template<Dictionary M> void CreateOrOverwriteEntry(M& dictionary, const typename M::key_type& key, typename M::mapped_type value) {
    dictionary[key] = std::move(value);
}
template<Dictionary M, class F> typename M::mapped_type& GetValueOrCreate(M& dictionary, const typename M::key_type& key, F constructor) {
    auto it = dictionary.find(key);
    return it != dictionary.end() ? it->second : dictionary.try_emplace(key, constructor()).first->second;
}
// Counts up, or appends to the list of the key.
template<Dictionary M, class T> void AddToValueOrCreateEntry(M& dictionary, const typename M::key_type& key, T value) {
    if constexpr (std::is_arithmetic_v<typename M::mapped_type>) dictionary[key] += value;
    else dictionary[key].push_back(std::move(value));
}
// The strict way: throws at the first key that is taken. What came before it stays.
template<Dictionary M> void AddRange(M& dictionary, const std::vector<std::pair<typename M::key_type, typename M::mapped_type>>& kvpList) {
    for (auto& [key, value] : kvpList)
        if (!dictionary.try_emplace(key, value).second) throw std::invalid_argument("the key is taken: " + TextForm(key));
}
// Groups of elements, each with its key; two of one key throw.
template<class K, class T> OrderedMap<K, std::vector<T>> ToDictionary(const std::vector<std::pair<K, std::vector<T>>>& groupings) {
    OrderedMap<K, std::vector<T>> dictionary;
    AddRange(dictionary, groupings);
    return dictionary;
}

template<Dictionary M> std::string ContentToString(const M& dictionary) {
    std::string text;
    for (auto& [key, value] : dictionary) text += TextForm(key) + ":" + TextForm(value) + "\n";
    return text;
}
template<Dictionary M> std::string ToStringArray(const M& dictionary) {
    std::string text;
    for (auto& [key, value] : dictionary) text += TextForm(key) + " " + TextForm(value);
    return text;
}

}  // namespace game
