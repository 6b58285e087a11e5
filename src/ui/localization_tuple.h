#pragma once
#include "engine/engine.h"

namespace game {

// A text key with what shows when the language has no such text, be it nothing.
struct LocalizationTuple {
    std::string _key, _fallback;
    std::string GetLocalizedText() const;
    FIELDS(_key, _fallback)
};

}  // namespace game
