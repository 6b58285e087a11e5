#pragma once
#include <algorithm>
#include <functional>
#include <vector>

namespace game {

// How a list has changed: for each new place the old place of what stands there now. What is new has numbers from the old length
// upwards, in order; what no longer occurs was taken out. {2, 0}: of three, the last one is first now, and the middle one is gone.
using ReorderList = std::vector<int>;

struct ListReorderHelper {
    template<class T, class Same = std::equal_to<>>
    static ReorderList CreateReorderList(const std::vector<T>& before, const std::vector<T>& now, Same same = {}) {
        ReorderList order;
        int added = int(before.size());
        for (const T& item : now) {
            const auto found = std::ranges::find_if(before, [&](const T& old) { return same(item, old); });
            order.push_back(found == before.end() ? added++ : int(found - before.begin()));
        }
        return order;
    }
    static ReorderList ReverseReorderList(const ReorderList& order);     // for each old place the new one
    static ReorderList CombineReorderLists(const ReorderList& first, const ReorderList& second);
    template<class T, class Make> static void ResizeList(std::vector<T>& list, size_t size, Make make) {                 // make(index)
        if (list.size() > size) list.erase(list.begin() + ptrdiff_t(size), list.end());
        while (list.size() < size) list.push_back(make(int(list.size())));
    }
};

}  // namespace game
