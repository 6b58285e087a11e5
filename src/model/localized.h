#pragma once
#include "engine/engine.h"

namespace game {

// The text of a localisation key in the player's language. The localisation sets `find`; a key without a text shows itself.
struct Texts {
    static inline std::function<std::string(const std::string& key)> find;
    static inline std::function<std::string(const std::string& key)> findSpoken;       // with the signs of currencies in place of their tags
    static inline Event<> changed;                    // the language, or all of them are there now
    static inline int edition = 0;                    // grows with each change: a page that is filled once sees whether its words are old
};
inline std::string Localized(const std::string& key) { return Texts::find ? Texts::find(key) : key; }
inline std::string Spoken(const std::string& key) { return Texts::findSpoken ? Texts::findSpoken(key) : Localized(key); }
inline std::string Localized(const std::string& key, const std::string& english) {       // where a key must not be seen
    std::string text = Localized(key);
    return text.empty() || text == key ? english : text;
}

}  // namespace game
