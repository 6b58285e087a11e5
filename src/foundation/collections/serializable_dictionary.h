#pragma once
#include "engine/engine.h"

namespace game {

// An authored entry, {"key": "plane", "value": "Icons/plane"}.
template<class TKey, class TValue> class SerializableTuple {
public:
    const TKey& Key() const { return m_key; }
    const TValue& Value() const { return m_value; }
private:
    TKey m_key{};
    TValue m_value{};
    FIELDS(m_key, m_value)
};

// An authored table in its order, {"data": [...]}. The first entry with a key wins; nobody changes it while the game runs.
template<class TKey, class TValue> class SerializableDictionary {
public:
    using Tuple = SerializableTuple<TKey, TValue>;

    TValue operator[](const TKey& key) const { return GetValueForKey(key, {}); }
    TValue GetValueForKey(const TKey& key, TValue defaultValue) const {
        auto it = Find(key);
        return it == end() ? defaultValue : it->Value();
    }
    bool ContainsKey(const TKey& key) const { return Find(key) != end(); }
    auto begin() const { return m_data.begin(); }
    auto end() const { return m_data.end(); }

private:
    auto Find(const TKey& key) const { return std::ranges::find(m_data, key, &Tuple::Key); }
    std::vector<Tuple> m_data;
    FIELDS(m_data)
};

}  // namespace game
