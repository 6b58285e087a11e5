#pragma once
#include "engine/core/type.h"

#include <initializer_list>
#include <list>
#include <stdexcept>

namespace engine {

// A hash map that is gone through in the order in which its keys were added. Pointers to its values stay good.
template<class K, class T> class OrderedMap {
public:
    using key_type = K;
    using mapped_type = T;
    using value_type = std::pair<const K, T>;
    using iterator = typename std::list<value_type>::iterator;
    using const_iterator = typename std::list<value_type>::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> items) { for (auto& [key, value] : items) try_emplace(key, value); }
    OrderedMap(const OrderedMap& o) { for (auto& [key, value] : o) try_emplace(key, value); }
    OrderedMap(OrderedMap&& o) noexcept { swap(o); }
    OrderedMap& operator=(OrderedMap o) noexcept { swap(o); return *this; }
    void swap(OrderedMap& o) noexcept { items_.swap(o.items_); places_.swap(o.places_); }

    iterator begin() { return items_.begin(); }
    iterator end() { return items_.end(); }
    const_iterator begin() const { return items_.begin(); }
    const_iterator end() const { return items_.end(); }
    size_t size() const { return items_.size(); }
    bool empty() const { return items_.empty(); }
    void clear() { places_.clear(); items_.clear(); }

    iterator find(const K& key) { auto it = places_.find(key); return it == places_.end() ? end() : it->second; }
    const_iterator find(const K& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    bool contains(const K& key) const { return places_.contains(key); }
    size_t count(const K& key) const { return places_.count(key); }
    T& at(const K& key) { auto it = find(key); if (it == end()) throw std::out_of_range("OrderedMap::at"); return it->second; }
    const T& at(const K& key) const { return const_cast<OrderedMap*>(this)->at(key); }
    T& operator[](const K& key) { return try_emplace(key).first->second; }

    template<class... A> std::pair<iterator, bool> try_emplace(const K& key, A&&... value) {
        if (auto it = find(key); it != end()) return {it, false};
        items_.emplace_back(std::piecewise_construct, std::forward_as_tuple(key), std::forward_as_tuple(std::forward<A>(value)...));
        places_.emplace(key, --end());
        return {--end(), true};
    }
    iterator erase(const_iterator it) { places_.erase(it->first); return items_.erase(it); }
    size_t erase(const K& key) { auto it = find(key); return it == end() ? 0 : (erase(it), 1); }

    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.items_ == b.items_; }      // the order counts

private:
    std::list<value_type> items_;
    std::unordered_map<K, iterator> places_;
};
template<class K, class T> struct ValueTypeOf<OrderedMap<K, T>> : MapType<OrderedMap<K, T>> {};

}  // namespace engine
