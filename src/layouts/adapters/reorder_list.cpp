/*
 * Inverts and chains orders of places.
 */
#include "layouts/adapters/reorder_list.h"

namespace game {

ReorderList ListReorderHelper::ReverseReorderList(const ReorderList& order) {
    ReorderList reversed(order.empty() ? 0 : size_t(*std::ranges::max_element(order)) + 1, -1);
    // Backwards, so the first of duplicates wins.
    for (int i = int(order.size()); i--;) reversed[size_t(order[size_t(i)])] = i;
    int gone = int(order.size());
    // {2, 0} gives {1, 2, 0}: the removed one lands past the new end.
    for (int& place : reversed) if (place < 0) place = gone++;
    return reversed;
}
// {2, 0} followed by {1, 0} gives {0, 2}.
ReorderList ListReorderHelper::CombineReorderLists(const ReorderList& first, const ReorderList& second) {
    ReorderList both;
    int added = int(first.size());
    for (int place : second) both.push_back(place < int(first.size()) ? first[size_t(place)] : added++);
    return both;
}

}  // namespace game
