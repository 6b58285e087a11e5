#pragma once
#include <functional>
#include <list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_set>
#include <utility>

namespace engine {

// Like std::unordered_map, but its items stay in the order in which they were added. JSON objects keep their order in it.
template<class K, class T> class OrderedMap {
public:
    using key_type = K;
    using mapped_type = T;
    using value_type = std::pair<const K, T>;
    using iterator = typename std::list<value_type>::iterator;
    using const_iterator = typename std::list<value_type>::const_iterator;
    // Texts are looked up without making a std::string.
    using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> items) { for (auto& [key, value] : items) try_emplace(key, value); }
    OrderedMap(const OrderedMap& other) { for (auto& [key, value] : other) try_emplace(key, value); }
    OrderedMap(OrderedMap&& other) noexcept { swap(other); }
    OrderedMap& operator=(OrderedMap other) noexcept { swap(other); return *this; }
    void swap(OrderedMap& other) noexcept { items_.swap(other.items_); places_.swap(other.places_); }

    iterator begin() { return items_.begin(); }
    iterator end() { return items_.end(); }
    const_iterator begin() const { return items_.begin(); }
    const_iterator end() const { return items_.end(); }
    size_t size() const { return items_.size(); }
    bool empty() const { return items_.empty(); }
    void clear() { places_.clear(); items_.clear(); }

    iterator find(Key key) { auto place = places_.find(key); return place == places_.end() ? end() : *place; }
    const_iterator find(Key key) const { return const_cast<OrderedMap*>(this)->find(key); }
    bool contains(Key key) const { return places_.contains(key); }
    size_t count(Key key) const { return contains(key); }
    const T& at(Key key) const { return const_cast<OrderedMap*>(this)->at(key); }
    T& at(Key key) {
        auto it = find(key);
        if (it == end()) throw std::out_of_range("no such key");
        return it->second;
    }
    T& operator[](Key key) {
        auto it = find(key);
        return it != end() ? it->second : try_emplace(K(key)).first->second;
    }

    template<class... A> std::pair<iterator, bool> try_emplace(K key, A&&... value) {
        if (auto it = find(key); it != end()) return {it, false};
        items_.emplace_back(std::piecewise_construct, std::forward_as_tuple(std::move(key)),
                            std::forward_as_tuple(std::forward<A>(value)...));
        places_.insert(std::prev(end()));
        return {std::prev(end()), true};
    }
    template<class V> std::pair<iterator, bool> emplace(K key, V&& value) { return try_emplace(std::move(key), std::forward<V>(value)); }
    template<class V> std::pair<iterator, bool> insert_or_assign(K key, V&& value) {
        auto [it, added] = try_emplace(std::move(key));
        it->second = std::forward<V>(value);
        return {it, added};
    }
    iterator erase(const_iterator it) { places_.erase(places_.find(Key(it->first))); return items_.erase(it); }
    size_t erase(Key key) { auto it = find(key); return it == end() ? 0 : (erase(it), 1); }

    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.items_ == b.items_; }

private:
    using Plain = std::remove_cvref_t<Key>;
    static Key KeyOf(const iterator& it) { return it->first; }
    static Key KeyOf(Key key) { return key; }
    struct Hash {
        using is_transparent = void;
        template<class X> size_t operator()(const X& x) const { return std::hash<Plain>()(KeyOf(x)); }
    };
    struct Equal {
        using is_transparent = void;
        template<class X, class Y> bool operator()(const X& x, const Y& y) const { return std::equal_to<Plain>()(KeyOf(x), KeyOf(y)); }
    };
    std::list<value_type> items_;
    std::unordered_set<iterator, Hash, Equal> places_;
};

}  // namespace engine
