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
        std::lock_guard hold(m_syncObject);
        m_items.push_back(std::move(item));
        while (int(m_items.size()) > Size) m_items.pop_front();
    }
    std::optional<T> TryDequeue() {
        std::lock_guard hold(m_syncObject);
        if (m_items.empty()) return {};
        std::optional<T> first = std::move(m_items.front());
        m_items.pop_front();
        return first;
    }
    int Count() const { std::lock_guard hold(m_syncObject); return int(m_items.size()); }
    std::vector<T> ToArray() const { std::lock_guard hold(m_syncObject); return {m_items.begin(), m_items.end()}; }
    std::string ToString() {                          // a line for each item, which leaves the queue
        std::string text;
        for (int i = 0; i < Size; ++i) if (auto item = TryDequeue()) text += TextForm(*item) + "\n";
        return text;
    }

private:
    mutable std::mutex m_syncObject;
    std::deque<T> m_items;
};

}  // namespace game
