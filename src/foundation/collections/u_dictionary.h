#pragma once
#include "engine/core/ordered_map.h"
#include "engine/engine.h"

#include <stdexcept>

namespace game {

// An authored table in two lists, {"keys": [...], "values": [...]}, looked up through a map that is made on first use.
// Of a key that stands there twice the first counts.
template<class TKey, class TValue> class UDictionary {
public:
    const std::vector<TKey>& Keys() const { return keys; }
    const std::vector<TValue>& Values() const { return values; }
    int Count() const { return int(keys.size()); }                       // with repeated keys
    bool Cached() const { return cache.has_value(); }
    const OrderedMap<TKey, TValue>& Dictionary() const {
        if (!cache) {
            cache.emplace();
            for (size_t i = 0; i < keys.size() && i < values.size(); ++i) cache->try_emplace(keys[i], values[i]);
        }
        return *cache;
    }

    const TValue& operator[](const TKey& key) const { return Dictionary().at(key); }             // throws for a missing key
    bool TryGetValue(const TKey& key, TValue& value) const { return ContainsKey(key) && (value = (*this)[key], true); }
    bool ContainsKey(const TKey& key) const { return Dictionary().contains(key); }
    auto begin() const { return Dictionary().begin(); }
    auto end() const { return Dictionary().end(); }

    void Set(const TKey& key, TValue value) {
        size_t at = Find(key);
        if (at == keys.size()) return Add(key, std::move(value));
        if (cache) (*cache)[key] = value;
        values[at] = std::move(value);
    }
    void Add(const TKey& key, TValue value) {                            // once looked up, a table throws for a key that is taken
        if (cache && !cache->try_emplace(key, value).second) throw std::invalid_argument("the key is taken");
        Match();
        keys.push_back(key);
        values.push_back(std::move(value));
    }
    bool Remove(const TKey& key) {                                       // its first place
        size_t at = Find(key);
        if (at == keys.size()) return false;
        keys.erase(keys.begin() + at);
        values.erase(values.begin() + at);
        if (cache) cache->erase(key);
        return true;
    }
    void Clear() { keys.clear(); values.clear(); if (cache) cache->clear(); }

    using Pair = std::pair<TKey, TValue>;             // as other collections hand them on; only the key of one is looked at
    void Add(const Pair& pair) { Add(pair.first, pair.second); }
    bool Remove(const Pair& pair) { return Remove(pair.first); }
    bool Contains(const Pair& pair) const { return ContainsKey(pair.first); }
    void CopyTo(std::vector<Pair>& array, size_t index) const {          // takes the place of what stands there
        if (index + Dictionary().size() > array.size()) throw std::out_of_range("the array is too short");
        std::copy(begin(), end(), array.begin() + ptrdiff_t(index));
    }

private:
    void Match() { values.resize(keys.size()); }      // a file may hold more of the one than of the other
    size_t Find(const TKey& key) { Match(); return std::ranges::find(keys, key) - keys.begin(); }
    std::vector<TKey> keys;
    std::vector<TValue> values;
    mutable std::optional<OrderedMap<TKey, TValue>> cache;
    FIELDS(keys, values)
};

}  // namespace game
