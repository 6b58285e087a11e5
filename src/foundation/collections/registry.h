/*
 * Wraps an OrderedMap so that reads give a default instead of failing, and adds merging and
 * subtracting of whole registries. Reads go through Get and return copies; bulk changes come down
 * to the single-key Set and Unset. The free functions at the end look up text keys under a
 * StringRegistryOptions, walking the entries with KeyFits instead of using the map's own lookup.
 */
#pragma once
#include "engine/core/ordered_map.h"
#include "foundation/collections/dictionary_extensions.h"

#include <ranges>

namespace game {

// A map that never fails for a missing key and is gone through in the order of adding.
//     m_locks.Set(buffer, Locked);  m_locks.Get(buffer, Unlocked)
template<class TKey, class TVal> class Registry {
public:
    using key_type = TKey;
    using mapped_type = TVal;

    Registry() = default;
    // The mapped_type condition limits this to map-like sources; a vector has none and so goes to
    // the constructor below.
    template<class M> requires requires { typename M::mapped_type; } explicit Registry(const M& pairs) { Set(pairs); }
    explicit Registry(const std::vector<const Registry*>& registries) { for (auto* r : registries) if (r) Set(*r); }   // later ones win

    TVal Get(const TKey& key, TVal defaultVal) const { return GetValue(m_registry, key, std::move(defaultVal)); }
    // Returns a copy and adds no entry, unlike a std::map; use Set to store.
    TVal operator[](const TKey& key) const { return Get(key, {}); }
    bool Contains(const TKey& key) const { return m_registry.contains(key); }
    bool ContainsKey(const TKey& key) const { return Contains(key); }
    bool ContainsValue(const TVal& value) const {
        return std::ranges::any_of(m_registry, [&](auto& pair) { return pair.second == value; });
    }
    int Count() const { return int(m_registry.size()); }
    // The view refers to m_registry, so it must not outlive this registry.
    auto Keys() const { return std::views::keys(m_registry); }                        // follows later changes; GetKeys does not
    std::vector<TKey> GetKeys() const { return {Keys().begin(), Keys().end()}; }
    std::vector<TVal> GetValues() const { auto values = std::views::values(m_registry); return {values.begin(), values.end()}; }
    auto begin() const { return m_registry.begin(); }
    auto end() const { return m_registry.end(); }

    void Set(const TKey& key, TVal val) { m_registry[key] = std::move(val); }
    template<class M> requires requires { typename M::mapped_type; } void Set(const M& pairs) {
        for (auto& [key, val] : pairs) Set(key, val);
    }
    void Unset(const TKey& key) { m_registry.erase(key); }
    // GetKeys copies the keys first, so a registry can even be unset from itself, which empties
    // it.
    void Unset(const Registry& registry) { for (auto& key : registry.GetKeys()) Unset(key); }
    void Clear() { m_registry.clear(); }

    OrderedMap<TKey, TVal> CloneToDictionary() const { return m_registry; }
    Registry CloneToRegistry() const { return *this; }
    // r1 is a copy, so neither operand changes. {a: 1, b: 2} + {b: 3} gives a 1 and b 3.
    friend Registry operator+(Registry r1, const Registry& r2) { r1.Set(r2); return r1; }
    friend Registry operator-(Registry r1, const Registry& r2) { r1.Unset(r2); return r1; }          // by key, whatever the values

private:
    OrderedMap<TKey, TVal> m_registry;
};

// ---- Registries with text keys, whose letter case may not matter -------------------------------------------------
ENUM(StringRegistryOptions, CaseSensitiveEqual, CaseInsesitiveEqual, CaseInsesitiveContains)
bool KeyFits(std::string_view key, std::string_view wanted, StringRegistryOptions opt);

template<class T> auto FindFirst(const Registry<std::string, T>& instance, std::string_view key, StringRegistryOptions opt) {
    // The first fit in the map's order wins. Under CaseInsesitiveContains, "port" finds "Airport"
    // before "Port" if "Airport" comes first.
    return std::ranges::find_if(instance, [&](auto& pair) { return KeyFits(pair.first, key, opt); });
}
template<class T> bool ContainsKey(const Registry<std::string, T>& instance, std::string_view key, StringRegistryOptions opt) {
    return FindFirst(instance, key, opt) != instance.end();
}
template<class T> bool Contains(const Registry<std::string, T>& instance, std::string_view key, StringRegistryOptions opt) {
    return ContainsKey(instance, key, opt);
}
template<class T>
T Get(const Registry<std::string, T>& instance, std::string_view key, StringRegistryOptions opt, std::type_identity_t<T> defaultVal) {
    auto it = FindFirst(instance, key, opt);
    return it == instance.end() ? defaultVal : it->second;
}
template<class K, class T> std::string ToStringDebug(const Registry<K, T>& instance) {
    std::string text;
    for (auto& [key, value] : instance) text += TextForm(key) + " -> " + TextForm(value) + "\n";
    return text;
}

}  // namespace game
