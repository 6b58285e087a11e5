#pragma once
#include "engine/core/math.h"
#include "engine/files/asset.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

ENUM(TextAlign, Left, Center, Right)
ENUM(TextPlace, Top, Middle, Bottom)
ENUM(Overflow, Show, Cut, Ellipsis)

// How a text looks. Sizes are canvas units.
struct TextStyle {
    std::string font = "Words";                       // a family of content/Fonts.json: "Words", "Numbers", "Icons"
    float size = 32;
    int weight = 500;                                 // 400 to 800
    float lineHeight = 1.3f;                          // times the size
    float tracking = 0;                               // per cent of the size
    TextAlign align = TextAlign::Left;
    bool wrap = true, rich = true, upper = false;
    bool balance = false;                             // lines of like length: no last word stands alone
    FIELDS(font, size, weight, lineHeight, tracking, align, wrap, rich, upper, balance)
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A text that was shaped and broken into lines: where each glyph stands, y up from the top of the first line.
// Tags: <b> <i> <font-weight="800"> <color=#FFBE45> <size=120%> <br> <sprite name="coin"> <sprite=0>. A tag that makes no sense is shown as
// text.
struct TextLayout {
    struct Glyph {
        uint32_t index;                               // in its face
        uint16_t face;                                // of the font store
        float size;
        Vec2 at;                                      // origin on the baseline
        uint32_t color;                               // as Color::Bytes; 0: the label's own
        uint32_t character;                           // number of the character it came from
        bool colored;                                 // keeps its own colours: flags
    };
    struct Line { float baseline, left, width; uint32_t firstGlyph, glyphs, firstCharacter, characters; };
    std::vector<Glyph> glyphs;                        // blanks have none
    std::vector<Line> lines;
    std::vector<float> edges;                         // where each character ends
    Vec2 size{0};
    bool cut = false;                                 // did not fit: lines are missing, or a word had to be broken
};

// `room` is the space to break lines in; infinity for one line. A word breaks only where its language allows, or at a soft
// hyphen; one that is wider than the room breaks anywhere. Layouts are cheap to ask for again: the last ones are kept. On the
// main thread.
std::shared_ptr<const TextLayout> LayOut(std::string_view text, const TextStyle& style, Vec2 room, Overflow overflow = Overflow::Show);
float PreferredWidth(std::string_view text, const TextStyle& style);     // without wrapping
Vec2 CaretAt(const TextLayout& layout, uint32_t character);              // before it, on the baseline
uint32_t CharacterAt(const TextLayout& layout, Vec2 point);              // the one whose start is nearest
std::string PlainText(std::string_view rich);                            // without its tags
std::string IconText(std::string_view name);                             // "airplane-takeoff", "coin" as a text in the font "Icons"

// The picture of one glyph, as the renderer keeps it: coverage of 0 to 255, or RGBA for a coloured one.
struct GlyphBitmap { int width = 0, height = 0, left = 0, top = 0; bool colored = false; std::vector<uint8_t> pixels; };
// size in pixels; offset to the right in parts of one
GlyphBitmap Rasterize(uint16_t face, uint32_t glyph, float pixels, float subpixel = 0);

}  // namespace engine
