#pragma once
#include "engine/engine.h"

namespace game {

// Texts as the player reads them. Lengths are characters.
struct StringExt {
    template<class... A> static std::string Format(const Culture& provider, std::string_view format, A&&... args) {
        return engine::Format(provider, format, std::forward<A>(args)...);
    }
    // With the separators, names and letter cases of the player's device.
    template<class... A> static std::string Format(std::string_view format, A&&... args) {
        return Format(Culture::Device(), format, std::forward<A>(args)...);
    }

    static std::string Truncate(std::string_view value, int maxLength) { return Part(value, 0, maxLength); }
    static std::string TruncateWithThreeDots(std::string_view str, int maxSize);         // one of exactly maxSize is shortened, too
    static bool EqualsIgnoreCase(std::string_view str, std::string_view other) { return EqualAnyCase(str, other); }
    static std::string FormatMemSize(int64_t bytes);                     // "1.50 KB"
};

// StringExtensions
inline std::optional<std::string> NonEmpty(std::string self) { return self.empty() ? std::nullopt : std::optional(std::move(self)); }
inline std::string NonNull(std::optional<std::string> self) { return self.value_or(""); }
inline std::string RemoveAll(std::string self, char value) { std::erase(self, value); return self; }
std::string RemoveAll(std::string self, std::string_view values);        // every occurrence of the whole text
std::vector<std::string> Split(std::string_view text, char at = ',');    // empty parts, too; an empty text is one of them

}  // namespace game
