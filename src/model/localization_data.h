#pragma once
#include "engine/core/type.h"

namespace game {

// A text by its key, with the English text that shows while there is no translation.
struct LocalizationData {
    std::string Key, Fallback;
    FIELDS(Key, Fallback)
};

}  // namespace game
