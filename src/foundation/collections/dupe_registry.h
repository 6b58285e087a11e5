#pragma once
#include "engine/core/ordered_map.h"
#include "foundation/collections/list_extensions.h"

#include <ranges>

namespace game {

// A registry whose keys hold several values each, in the order in which they were set. Going through it gives the values.
template<class K, class V> class DupeRegistry {
public:
    int Count() const { return m_count; }                                // values, over all keys
    void Set(const K& key, V val) { m_registry[key].push_back(std::move(val)); ++m_count; }
    void Unset(const K& key, int index = 0) {                            // the oldest, or the one at that place
        auto it = m_registry.find(key);
        if (it == m_registry.end() || !ContainsIndex(it->second, index)) return;
        it->second.erase(it->second.begin() + index);
        --m_count;
        if (it->second.empty()) m_registry.erase(it);
    }
    void UnsetAll(const K& key) { m_count -= GetCount(key); m_registry.erase(key); }
    void Clear() { m_registry.clear(); m_count = 0; }

    bool Contains(const K& key) const { return m_registry.contains(key); }
    std::vector<V> Get(const K& key) const { return Get(key, std::vector<V>(1)); }       // a missing key gives one default value
    std::vector<V> Get(const K& key, std::vector<V> defaultVals) const {
        auto it = m_registry.find(key);
        return it == m_registry.end() ? defaultVals : it->second;
    }
    int GetCount(const K& key) const { auto it = m_registry.find(key); return it == m_registry.end() ? 0 : int(it->second.size()); }
    std::vector<K> GetKeys() const { auto keys = std::views::keys(m_registry); return {keys.begin(), keys.end()}; }

    class DupeRegistryEnumerator {
    public:
        using value_type = V;
        using difference_type = std::ptrdiff_t;
        DupeRegistryEnumerator() = default;
        explicit DupeRegistryEnumerator(typename OrderedMap<K, std::vector<V>>::const_iterator key) : m_key(key) {}
        const V& operator*() const { return m_key->second[m_index]; }
        DupeRegistryEnumerator& operator++() { if (++m_index == m_key->second.size()) ++m_key, m_index = 0; return *this; }
        DupeRegistryEnumerator operator++(int) { auto old = *this; ++*this; return old; }
        bool operator==(const DupeRegistryEnumerator&) const = default;
    private:
        typename OrderedMap<K, std::vector<V>>::const_iterator m_key;
        size_t m_index = 0;
    };
    DupeRegistryEnumerator begin() const { return DupeRegistryEnumerator(m_registry.begin()); }
    DupeRegistryEnumerator end() const { return DupeRegistryEnumerator(m_registry.end()); }

private:
    OrderedMap<K, std::vector<V>> m_registry;                            // no list in it is empty
    int m_count = 0;
};

}  // namespace game
