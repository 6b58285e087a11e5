#pragma once
#include "foundation/text_form.h"

#include <deque>
#include <mutex>

namespace game {

// Keeps the newest `Size` items. May be filled and emptied from any thread.
template<class T> class FixedSizedQueue {
public:
    explicit FixedSizedQueue(int size) : Size(std::max(size, 0)) {}
    const int Size;

    void Enqueue(T item) {
        std::lock_guard hold(_syncObject);
        _items.push_back(std::move(item));
        while (int(_items.size()) > Size) _items.pop_front();
    }
    std::optional<T> TryDequeue() {
        std::lock_guard hold(_syncObject);
        if (_items.empty()) return {};
        std::optional<T> first = std::move(_items.front());
        _items.pop_front();
        return first;
    }
    int Count() const { std::lock_guard hold(_syncObject); return int(_items.size()); }
    std::vector<T> ToArray() const { std::lock_guard hold(_syncObject); return {_items.begin(), _items.end()}; }
    std::string ToString() {                          // a line for each item, which leaves the queue
        std::string text;
        for (int i = 0; i < Size; ++i) if (auto item = TryDequeue()) text += TextForm(*item) + "\n";
        return text;
    }

private:
    mutable std::mutex _syncObject;
    std::deque<T> _items;
};

}  // namespace game
