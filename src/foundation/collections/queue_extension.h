#pragma once
#include "engine/engine.h"

#include <deque>
#include <stdexcept>

// Waiting lines put into another order. What stays keeps its order.
namespace game {

template<class Q> void InsertAt(Q& instance, int index, typename Q::value_type element) {            // 0: the front
    if (index < 0 || index > int(instance.size())) throw std::out_of_range("InsertAt " + std::to_string(index));
    instance.insert(instance.begin() + index, std::move(element));
}
template<class Q> void Transfer(Q& instance, Q& src) {                                               // all of it, to the end
    instance.insert(instance.end(), std::make_move_iterator(src.begin()), std::make_move_iterator(src.end()));
    src.clear();
}

// ---- Lines of UI contents, given as references; `removed` hears of each that has left --------------------------------
template<class Q, class F> Q TakeOut(Q& instance, F fits) {               // dead ones leave, too, without a word
    std::erase_if(instance, [](auto& entry) { return !entry; });
    auto first = std::stable_partition(instance.begin(), instance.end(), [&](auto& entry) { return !fits(*entry); });
    Q taken(std::make_move_iterator(first), std::make_move_iterator(instance.end()));
    instance.erase(first, instance.end());
    return taken;
}
// Takes the place of each that has its replace id.
template<class Q, class F> void Replace(Q& instance, const typename Q::value_type& element, F removed) {
    Q replaced;
    for (auto& entry : instance) if (entry && entry->m_replaceID == element->m_replaceID) replaced.push_back(std::exchange(entry, element));
    for (auto& entry : replaced) removed(entry);
}
template<class Q, class Id> void Transfer(Q& instance, Q& src, Id bufferId, bool transferFront) {
    Q moved = TakeOut(src, [&](auto& content) { return content.m_queueBufferId == bufferId; });
    instance.insert(transferFront ? instance.begin() : instance.end(), moved.begin(), moved.end());
}
template<class Q, class Id, class F> void RemoveAllWithID(Q& instance, Id bufferId, F removed) {
    for (auto& entry : TakeOut(instance, [&](auto& content) { return content.m_queueBufferId == bufferId; })) removed(entry);
}
template<class Q, class C, class F> void Remove(Q& instance, const C& contentToRemove, F removed) {
    auto* gone = &*contentToRemove;                   // the reference may be an entry that moves
    for (auto& entry : TakeOut(instance, [&](auto& content) { return &content == gone; })) removed(entry);
}

}  // namespace game
