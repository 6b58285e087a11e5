// Weak answers for what is being built next door, so that this branch links alone. Goes with the last of them.
#include "engine/text/layout.h"

#include <cmath>

#define WEAK [[gnu::weak]]
namespace engine {

// Every character is half as wide as the size; lines break at any space.
WEAK std::shared_ptr<const TextLayout> LayOut(std::string_view text, const TextStyle& style, Vec2 room, Overflow) {
    auto layout = std::make_shared<TextLayout>();
    const float one = style.size / 2, line = std::ceil(style.size * style.lineHeight);
    float x = 0;
    uint32_t start = 0;
    auto end = [&](uint32_t to) {
        layout->lines.push_back({-line * float(layout->lines.size()) - style.size, x, 0, 0, start, to - start});
        layout->size = {std::max(layout->size.x, x), line * float(layout->lines.size())};
        x = 0;
        start = to;
    };
    for (uint32_t i = 0; i < text.size(); ++i) {
        size_t word = text.find(' ', i);
        if (i && text[i - 1] == ' ' && x + one * float(std::min(word, text.size()) - i) > room.x) end(i);
        if (text[i] == '\n') { end(i + 1); continue; }
        x += one;
    }
    end(uint32_t(text.size()));
    return layout;
}
WEAK float PreferredWidth(std::string_view text, const TextStyle& style) { return LayOut(text, style, Vec2(INFINITY), Overflow::Show)->size.x; }
WEAK Vec2 CaretAt(const TextLayout& layout, uint32_t character) {
    for (auto& line : layout.lines) {
        if (character > line.firstCharacter + line.characters) continue;
        return {line.characters ? line.width / float(line.characters) * float(character - line.firstCharacter) : 0, line.baseline};
    }
    return Vec2(0);
}
WEAK uint32_t CharacterAt(const TextLayout& layout, Vec2 point) {
    for (auto& line : layout.lines) {
        if (point.y < line.baseline - 10 && &line != &layout.lines.back()) continue;
        const float one = line.characters ? line.width / float(line.characters) : 1;
        return line.firstCharacter + std::min(line.characters, uint32_t(std::max(0.0f, point.x / one + 0.5f)));
    }
    return 0;
}

}  // namespace engine
