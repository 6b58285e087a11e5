#pragma once
#include "engine/engine.h"

namespace game {

// A text key with what shows when the language has no such text, be it nothing.
struct LocalizationTuple {
    std::string Key, Fallback;                                           // named as the server names them
    std::string GetLocalizedText() const;
    FIELDS(Key, Fallback)
};

}  // namespace game
