#pragma once
#include "engine/engine.h"

namespace game {

// NullableExtensions: the value of an optional in one step, the type's default when it has none.
template<class T> bool TryGetValue(const std::optional<T>& nullable, T& value) {
    value = nullable.value_or(T{});
    return nullable.has_value();
}

template<class C, class F> void ForEach(C&& enumerable, F action) { std::ranges::for_each(enumerable, std::move(action)); }

}  // namespace game
