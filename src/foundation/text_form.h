#pragma once
#include "engine/engine.h"

namespace game {

// How a value reads when a helper writes it into a text: numbers and texts as they are, enums by name, nothing as nothing.
template<class T> std::string TextForm(const T& value) {
    if constexpr (NamedEnum<T>) return Name(value);
    else if constexpr (requires { value == nullptr; *value; }) return value == nullptr ? "" : TextForm(*value);
    else return ToText(value);
}

}  // namespace game
