#include "engine/text/layout.h"
#include "engine/core/log.h"
#include "engine/text/fonts.h"
#include "engine/text/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <memory>
#include <set>
#include <unordered_map>

#include <hb.h>
#include <unicode/brkiter.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>

namespace engine {
namespace {

using detail::Fonts;

constexpr float Slack = 0.02f;                        // units by which a text may pass its room: sums of floats differ
constexpr char32_t SoftHyphen = 0xAD, Ellipsis = 0x2026;

bool IsBlank(char32_t c) { return c <= ' ' || c == 0xA0 || (c >= 0x2000 && c <= 0x200F) || c == 0x202F || c == 0x3000 || c == SoftHyphen; }

// ---- Characters and how each looks ------------------------------------------------------------------------------------
struct LetterLook {
    int weight;
    bool slanted;
    float size;
    uint32_t color;
    std::span<const uint16_t> faces;
    friend bool operator==(const LetterLook& a, const LetterLook& b) {
        return a.weight == b.weight && a.slanted == b.slanted && a.size == b.size && a.color == b.color;
    }
};
struct Characters {
    std::u32string text;
    std::vector<uint32_t> number;                     // of the character before letters changed their case
    std::vector<uint16_t> look;
    std::vector<LetterLook> looks;
    uint32_t count = 0;
    void Clear() { text.clear(), number.clear(), look.clear(), looks.clear(), count = 0; }
};

// The tags that are open.
struct Tags {
    int bold = 0, slanted = 0;
    std::vector<uint32_t> colors;
    std::vector<float> sizes;
    std::vector<int> weights;
};

std::string_view Unquoted(std::string_view text) {
    bool quoted = text.size() > 1 && (text[0] == '"' || text[0] == '\'') && text.back() == text[0];
    return quoted ? text.substr(1, text.size() - 2) : text;
}

// What stands between < and >. Answers false when that is no tag; `shown` gets the character that the tag stands for.
bool ReadTag(std::string_view tag, Tags& open, float size, char32_t& shown, uint32_t& color) {
    bool closes = tag.starts_with('/');
    if (closes) tag.remove_prefix(1);
    size_t end = std::min(tag.find_first_of("= "), tag.size());
    std::string_view name = tag.substr(0, end), value = Unquoted(tag.substr(std::min(end + 1, tag.size())));
    if (tag == "b" || tag == "i") {
        int& count = tag == "b" ? open.bold : open.slanted;
        count = std::max(count + (closes ? -1 : 1), 0);
        return true;
    }
    if (name == "br" || name == "br/") return shown = '\n', true;
    if (name == "color") {
        if (closes) { if (!open.colors.empty()) open.colors.pop_back(); return true; }
        auto parsed = Color::Parse(value);
        if (parsed) open.colors.push_back(parsed->Bytes());
        return parsed.has_value();
    }
    if (name == "size") {
        if (closes) { if (!open.sizes.empty()) open.sizes.pop_back(); return true; }
        float number = 0;
        auto [rest, error] = std::from_chars(value.data(), value.data() + value.size(), number);
        bool percent = std::string_view(rest, value.data() + value.size()) == "%";
        if (error != std::errc() || !(number > 0) || (!percent && rest != value.data() + value.size())) return false;
        open.sizes.push_back(percent ? size * number / 100 : number);
        return true;
    }
    if (name == "font-weight") {
        if (closes) { if (!open.weights.empty()) open.weights.pop_back(); return true; }
        int weight = 0;
        auto [rest, error] = std::from_chars(value.data(), value.data() + value.size(), weight);
        if (error != std::errc() || rest != value.data() + value.size() || weight < 100 || weight > 1000) return false;
        open.weights.push_back(weight);
        return true;
    }
    if (name == "sprite" && !closes) {
        for (std::string_view key : {"name=", "index="}) if (value.starts_with(key)) value = Unquoted(value.substr(key.size()));
        const Fonts::Sprite* sprite = Fonts::Get().FindSprite(value);
        if (sprite) {
            shown = sprite->character;
            color = sprite->color;
        }
        return sprite != nullptr;
    }
    return false;
}

// Calls `put(character, color, tags)` for each character that shows. Color 0: as the tags say.
template<class Put> void ReadRich(std::string_view text, bool rich, float size, Put put) {
    Tags open;
    for (size_t at = 0; at < text.size();) {
        if (rich && text[at] == '<') {
            size_t end = text.find_first_of("<>\n", at + 1);
            char32_t shown = 0;
            uint32_t color = 0;
            if (end != text.npos && text[end] == '>' && ReadTag(text.substr(at + 1, end - at - 1), open, size, shown, color)) {
                if (shown) put(shown, color, open);
                at = end + 1;
                continue;
            }
        }
        size_t next = rich ? std::min(text.find('<', at + 1), text.size()) : text.size();
        std::string_view plain = text.substr(at, next - at);
        bool ascii = std::none_of(plain.begin(), plain.end(), [](char c) { return c & 0x80; });
        if (ascii) for (char c : plain) put(char32_t(c), 0, open);
        else for (char32_t c : Decode(plain)) put(c, 0, open);
        at = next;
    }
}

void Collect(Characters& out, std::string_view text, const TextStyle& style) {
    const Culture& culture = Culture::Device();
    out.Clear();
    LetterLook last{-1, false, 0, 0, {}};
    ReadRich(text, style.rich, style.size, [&](char32_t c, uint32_t color, const Tags& open) {
        const int weight = open.weights.empty() ? style.weight : open.weights.back();
        if (!color && !open.colors.empty()) color = Fonts::Get().SignColor(c, open.colors.back());
        LetterLook look{open.bold ? std::max(700, std::min(weight + 200, 800)) : weight, open.slanted > 0,
                  open.sizes.empty() ? style.size : open.sizes.back(), color, {}};
        if (!(look == last)) {
            last = look;
            look.faces = Fonts::Get().Family(style.font, look.weight, look.slanted);
            out.looks.push_back(look);
        }
        auto add = [&](char32_t shown) {
            out.text += shown;
            out.number.push_back(out.count);
            out.look.push_back(uint16_t(out.looks.size() - 1));
        };
        if (c == '\r') {}                                                // the line ends with the \n behind it
        else if (!style.upper || (c < 0x80 && (c < 'a' || c > 'z'))) add(c);
        else for (char32_t capital : Decode(Upper(Encode({&c, 1}), culture))) add(capital);      // "ß" becomes two
        ++out.count;
    });
}

// ---- Glyphs --------------------------------------------------------------------------------------------------------------
struct ShapedGlyph {
    uint32_t glyph, character;                        // number in Characters::text
    uint16_t face, look;
    bool blank;
    float advance, tracking;                          // the first includes the second
    Vec2 offset;
    uint8_t level = 0;                                // odd: it stands left of the one before it
};

// Marks, joiners and the second half of a flag belong to the character before them.
bool Joins(char32_t c, char32_t before) {
    if (c < 0x300) return false;
    bool flag = c >= 0x1F1E6 && c <= 0x1F1FF, skin = c >= 0x1F3FB && c <= 0x1F3FF;
    if (flag) return before >= 0x1F1E6 && before <= 0x1F1FF;
    return skin || c == 0x200D || before == 0x200D || (c >= 0xFE00 && c <= 0xFE0F) || (U_GET_GC_MASK(UChar32(c)) & U_GC_M_MASK);
}

// The font that rules the line: symbols come first in a family, but don't.
uint16_t MainFace(std::span<const uint16_t> faces) {
    for (uint16_t f : faces) if (Fonts::Get()[f].Glyph('0')) return f;
    return faces[0];
}

uint16_t FaceFor(const std::u32string& text, size_t i, std::span<const uint16_t> faces) {
    Fonts& fonts = Fonts::Get();
    bool picture = i + 1 < text.size() && text[i + 1] == 0xFE0F;          // asks for the coloured form
    if (picture) for (uint16_t f : faces) if (fonts[f].Colored() && fonts[f].Glyph(text[i])) return f;
    for (uint16_t f : faces) if (fonts[f].Glyph(text[i])) return f;
    return MainFace(faces);                           // shows its box for a missing character
}

// Chinese, Japanese and Korean share characters that each writes in its own way. A text that has letters of only one of them
// says so itself; else it is the player's language that counts.
hb_language_t EasternLanguage(const std::u32string& text) {
    for (char32_t c : text) {
        if (c >= 0x3040 && c <= 0x30FF) return hb_language_from_string("ja", -1);
        if (c >= 0xAC00 && c <= 0xD7A3) return hb_language_from_string("ko", -1);
    }
    return hb_language_from_string(Culture::Device().tag.c_str(), -1);
}

// Hebrew, Arabic and their kin run to the left, and numbers in them to the right again: how deep each character lies in such turns.
// Empty where all runs to the right.
void FindLevels(std::vector<uint8_t>& out, std::u32string_view text) {
    out.clear();
    auto runsLeft = [](char32_t c) {
        constexpr std::pair<char32_t, char32_t> blocks[] = {
            {0x590, 0x8FF}, {0xFB1D, 0xFDFF}, {0xFE70, 0xFEFE}, {0x10800, 0x10FFF}, {0x1E800, 0x1EFFF}};
        return c >= blocks[0].first && std::ranges::any_of(blocks, [c](auto& block) { return c >= block.first && c <= block.second; });
    };
    if (std::ranges::none_of(text, runsLeft)) return;

    static UBiDi* rules = ubidi_open();
    const icu::UnicodeString wide = icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(text.data()), int(text.size()));
    UErrorCode status = U_ZERO_ERROR;
    ubidi_setPara(rules, wide.getBuffer(), wide.length(), UBIDI_DEFAULT_LTR, nullptr, &status);
    const UBiDiLevel* levels = ubidi_getLevels(rules, &status);
    if (U_FAILURE(status)) return;
    for (char32_t c : text) {
        out.push_back(*levels);
        levels += c > 0xFFFF ? 2 : 1;                 // ICU counts halves of the rarer characters
    }
}

// From how they are read to how they stand, from left to right.
void Order(std::vector<ShapedGlyph>& line) {
    uint8_t deepest = 0;
    for (auto& p : line) deepest = std::max(deepest, p.level);
    for (; deepest > 0; --deepest)
        for (auto from = line.begin(); from != line.end();) {
            from = std::find_if(from, line.end(), [&](auto& p) { return p.level >= deepest; });
            const auto to = std::find_if(from, line.end(), [&](auto& p) { return p.level < deepest; });
            std::reverse(from, to);
            from = to;
        }
}

void Shape(std::vector<ShapedGlyph>& out, const Characters& from, size_t start, size_t end, float tracking, hb_language_t language) {
    static hb_buffer_t* buffer = hb_buffer_create();
    static std::vector<uint8_t> levels;
    FindLevels(levels, std::u32string_view(from.text).substr(start, end - start));
    auto level = [&](size_t i) { return levels.empty() ? uint8_t(0) : levels[i - start]; };
    Fonts& fonts = Fonts::Get();
    const std::u32string& text = from.text;
    for (size_t i = start; i < end;) {
        const LetterLook& look = from.looks[from.look[i]];
        if (look.faces.empty()) return;
        uint16_t face = FaceFor(text, i, look.faces);
        size_t stop = i + 1;
        bool joined = text[i] >= 0x590 && text[i] < 0x1100;              // letters that change beside each other
        for (; stop < end && from.look[stop] == from.look[i] && level(stop) == level(i); ++stop) {
            bool joins = Joins(text[stop], text[stop - 1]);
            if (!joins && FaceFor(text, stop, look.faces) != face) break;
            joined |= joins;
        }

        hb_buffer_reset(buffer);
        hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()), int(text.size()), unsigned(i), int(stop - i));
        hb_buffer_set_direction(buffer, level(i) % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_buffer_set_language(buffer, language);
        hb_buffer_guess_segment_properties(buffer);
        // Rules for letters with marks, half of the whole work in Inter, matter only where there are marks.
        static constexpr hb_feature_t noMarks{HB_TAG('c', 'c', 'm', 'p'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
        hb_shape(fonts[face].Shaper(), buffer, &noMarks, joined ? 0 : 1);

        unsigned count = 0;
        const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* place = hb_buffer_get_glyph_positions(buffer, nullptr);
        float unit = fonts[face].PerUnit() * look.size;
        const size_t first = out.size();
        for (unsigned k = 0; k < count; ++k) {
            bool last = k + 1 == count || info[k + 1].cluster != info[k].cluster;
            float extra = last ? tracking * look.size / 100 : 0;
            out.push_back({info[k].codepoint, info[k].cluster, face, from.look[i], IsBlank(text[info[k].cluster]),
                float(place[k].x_advance) * unit + extra, extra, Vec2(place[k].x_offset, place[k].y_offset) * unit, level(i)});
        }
        if (level(i) % 2) std::reverse(out.begin() + long(first), out.end());           // lines break in the order of reading
        i = stop;
    }
}

// ---- Lines ---------------------------------------------------------------------------------------------------------------
enum Break : uint8_t { Never, Allowed, Good };

// A word of one letter: "в полёте", "w locie". Capitals are that only where a sentence begins: else they are names, as of licence B.
bool IsSmallWord(std::u32string_view text, size_t at) {
    if (!u_isalpha(UChar32(text[at])) || (at > 0 && !IsBlank(text[at - 1]))) return false;
    const bool beginsSentence = at < 2 || text[at - 2] == '.' || text[at - 2] == '!' || text[at - 2] == '?';
    return beginsSentence || u_islower(UChar32(text[at]));
}

// For each character: may a line start with it? Chinese, Japanese and Korean may break nearly everywhere, but are easier to read
// when words and phrases stay whole. ICU's Japanese rules know those of all three, and treat other scripts as usual. The strict ones
// begin no line with a small kana or a long vowel's dash.
void FindBreaks(std::vector<Break>& out, std::u32string_view text) {
    static const auto make = [](const char* tag) {
        UErrorCode status = U_ZERO_ERROR;
        icu::Locale locale = icu::Locale::forLanguageTag(tag, status);
        return std::unique_ptr<icu::BreakIterator>(icu::BreakIterator::createLineInstance(locale, status));
    };
    static const auto anywhere = make("ja-u-lb-strict"), phrases = make("ja-u-lb-strict-lw-phrase");
    out.assign(text.size() + 1, Never);
    icu::UnicodeString wide = icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(text.data()), int(text.size()));
    auto mark = [&](icu::BreakIterator* rules, Break as) {
        if (!rules) return;
        rules->setText(wide);
        int unit = 0;                                 // ICU counts halves of the rarer characters
        size_t i = 0;
        for (int at = rules->first(); at != icu::BreakIterator::DONE; at = rules->next()) {
            while (unit < at && i < text.size()) unit += text[i++] > 0xFFFF ? 2 : 1;
            out[i] = as;
        }
    };
    if (std::any_of(text.begin(), text.end(), [](char32_t c) { return c >= 0x2E80; })) mark(anywhere.get(), Allowed);
    mark(phrases.get(), Good);

    // Such a word belongs to the next one, and a dash to what stands before it.
    for (size_t i = 1; i < text.size(); ++i) {
        const bool followsSmallWord = i > 1 && IsBlank(text[i - 1]) && IsSmallWord(text, i - 2);
        if (out[i] == Good && (followsSmallWord || text[i] == U'\u2014')) out[i] = Allowed;
    }
}

class Builder {
public:
    // Lines break at `wrapAt`, and are aligned in the whole room.
    Builder(TextLayout& out, const TextStyle& style, Vec2 room, Overflow overflow, float wrapAt)
        : out_(out), style_(style), room_(room), overflow_(overflow), wrapAt_(wrapAt) {}

    void Build(std::string_view text) {
        Collect(from_, text, style_);
        out_.glyphs.reserve(from_.text.size());
        out_.edges.assign(from_.count, 0);
        const std::u32string& all = from_.text;
        hb_language_t language = EasternLanguage(all);
        for (size_t start = 0; !full_;) {
            size_t end = std::min(all.find(U'\n', start), all.size());
            pieces_.clear();
            Shape(pieces_, from_, start, end, style_.tracking, language);
            Paragraph(start, end);
            if (end == all.size()) break;
            start = end + 1;
        }
        if (!from_.count) out_.size.y = 0;                               // nothing takes no room, but a caret has its place
        Align();
    }

private:
    char32_t Character(size_t piece) const { return from_.text[pieces_[piece].character]; }
    bool StartsCluster(size_t piece) const { return piece == 0 || pieces_[piece].character != pieces_[piece - 1].character; }

    void Paragraph(size_t start, size_t end) {
        float width = 0;
        for (const ShapedGlyph& p : pieces_) width += p.advance;
        if (!style_.wrap || width <= wrapAt_) return Line(0, pieces_.size(), end);

        static std::vector<Break> mayStart;
        FindBreaks(mayStart, std::u32string_view(from_.text).substr(start, end - start));
        size_t first = 0;
        while (first < pieces_.size() && !full_) {
            size_t stop = pieces_.size(), chances[3] = {};
            float x = 0;
            for (size_t i = first; i < pieces_.size(); ++i) {
                const ShapedGlyph& p = pieces_[i];
                if (i > first && StartsCluster(i) && (Character(i - 1) != SoftHyphen || x + HyphenWidth(i - 1) <= wrapAt_ + Slack))
                    chances[mayStart[p.character - start]] = i;
                if (!p.blank && x + p.advance - p.tracking > wrapAt_ + Slack) {
                    stop = chances[Good] ? chances[Good] : chances[Allowed];
                    if (!stop) {                      // one word is wider than the room
                        out_.cut = true;
                        for (stop = std::max(i, first + 1); stop < pieces_.size() && !StartsCluster(stop);) ++stop;
                    }
                    break;
                }
                x += p.advance;
            }
            Line(first, stop, stop < pieces_.size() ? pieces_[stop].character : end);
            first = stop;
        }
    }

    float HyphenWidth(size_t piece) {
        ShapedGlyph hyphen = Single('-', pieces_[piece]);
        return hyphen.advance - hyphen.tracking;
    }

    // One more glyph in the look of another: a hyphen, an ellipsis.
    ShapedGlyph Single(char32_t c, const ShapedGlyph& like) {
        const LetterLook& look = from_.looks[like.look];
        std::u32string text(1, c);
        ShapedGlyph p = like;
        p.face = FaceFor(text, 0, look.faces);
        p.blank = false;
        p.glyph = Fonts::Get()[p.face].Glyph(c);
        p.advance = float(hb_font_get_glyph_h_advance(Fonts::Get()[p.face].Shaper(), p.glyph)) * Fonts::Get()[p.face].PerUnit() * look.size;
        p.tracking = 0;
        p.offset = Vec2(0);
        return p;
    }

    // The pieces first to stop; the next line starts with the character `end`.
    void Line(size_t first, size_t stop, size_t end) {
        float size = style_.size;
        if (from_.looks.size() > 1) {
            size = 0;
            for (size_t i = first; i < stop; ++i) size = std::max(size, from_.looks[pieces_[i].look].size);
            if (first == stop) size = style_.size;
        }
        float height = size * style_.lineHeight;
        if (overflow_ != Overflow::Show && !out_.lines.empty() && out_.size.y + height > room_.y + Slack) {
            full_ = out_.cut = true;
            if (overflow_ == Overflow::Ellipsis) Shorten(true);
            return;
        }
        Fonts& fonts = Fonts::Get();
        auto faces = fonts.Family(style_.font, style_.weight, false);
        float up = faces.empty() ? 0.95f : fonts[MainFace(faces)].Ascent(), down = faces.empty() ? 0.25f : fonts[MainFace(faces)].Descent();
        float baseline = -out_.size.y - (height + (up - down) * size) / 2;
        out_.size.y += height;

        line_.assign(pieces_.begin() + long(first), pieces_.begin() + long(stop));
        if (stop < pieces_.size() && stop > first && Character(stop - 1) == SoftHyphen) line_.push_back(Single('-', line_.back()));
        uint32_t number = out_.lines.empty() ? 0 : out_.lines.back().firstCharacter + out_.lines.back().characters;
        uint32_t next = end < from_.number.size() ? from_.number[end] + (from_.text[end] == '\n') : from_.count;
        out_.lines.push_back({baseline, 0, 0, uint32_t(out_.glyphs.size()), 0, number, next - number});
        Put();
        if (out_.lines.back().width > room_.x + Slack) {
            out_.cut = true;
            if (overflow_ != Overflow::Show) Shorten(overflow_ == Overflow::Ellipsis);
        }
    }

    // Writes line_ as the last line of the layout, from its left edge on.
    void Put() {
        TextLayout::Line& line = out_.lines.back();
        out_.glyphs.resize(line.firstGlyph);
        line.width = 0;
        float x = 0;
        uint32_t done = line.firstCharacter;
        const bool turns = std::ranges::any_of(line_, [](auto& p) { return p.level > 0; });
        static std::vector<ShapedGlyph> ordered;
        if (turns) {
            ordered = line_;
            Order(ordered);
            // The blank at which the line was broken lies outside, here at its left.
            for (auto p = ordered.begin(); p != ordered.end() && p->blank && p->level; ++p) x -= p->advance;
            Edges(ordered, x);
            done += line.characters;
        }
        for (const ShapedGlyph& p : turns ? ordered : line_) {
            const LetterLook& look = from_.looks[p.look];
            uint32_t number = from_.number[p.character];
            for (; done < number; ++done) out_.edges[done] = x;
            if (!p.blank) {
                out_.glyphs.push_back(
                    {p.glyph, p.face, look.size, Vec2(x, line.baseline) + p.offset, look.color, number, Fonts::Get()[p.face].Colored()});
                line.width = x + p.advance - p.tracking;
            }
            x += p.advance;
        }
        for (uint32_t end = line.firstCharacter + line.characters; done < end; ++done) out_.edges[done] = x;
        line.glyphs = uint32_t(out_.glyphs.size()) - line.firstGlyph;
    }

    // Of a line in which not all runs to the right: there a character ends at its left.
    void Edges(const std::vector<ShapedGlyph>& ordered, float x) {
        const TextLayout::Line& line = out_.lines.back();
        const auto edges = std::span(out_.edges).subspan(line.firstCharacter, line.characters);
        constexpr float Unknown = std::numeric_limits<float>::infinity();
        std::ranges::fill(edges, Unknown);
        for (const ShapedGlyph& p : ordered) {
            float& edge = out_.edges[from_.number[p.character]];
            if (p.level % 2 == 0) edge = x + p.advance;
            else if (edge == Unknown) edge = x;
            x += p.advance;
        }
        float last = 0;
        for (float& edge : edges) last = edge = edge == Unknown ? last : edge;
    }

    // Takes characters away from the end of the last line until it fits, with an ellipsis when wanted.
    void Shorten(bool ellipsis) {
        if (line_.empty()) return;
        ShapedGlyph dots = Single(Ellipsis, line_.back());
        float most = room_.x - (ellipsis ? dots.advance : 0) + Slack, width = 0;
        for (const ShapedGlyph& p : line_) width += p.advance;
        while (!line_.empty() && (width > most || (ellipsis && line_.back().blank))) {
            width -= line_.back().advance;
            line_.pop_back();
        }
        if (ellipsis) line_.push_back(dots);
        Put();
    }

    void Align() {
        for (const TextLayout::Line& line : out_.lines) out_.size.x = std::max(out_.size.x, line.width);
        float share = style_.align == TextAlign::Left ? 0 : style_.align == TextAlign::Center ? 0.5f : 1;
        if (share == 0) return;
        float room = std::isfinite(room_.x) ? room_.x : out_.size.x;
        for (TextLayout::Line& line : out_.lines) {
            line.left = (room - line.width) * share;
            for (uint32_t i = 0; i < line.glyphs; ++i) out_.glyphs[line.firstGlyph + i].at.x += line.left;
            for (uint32_t i = 0; i < line.characters; ++i) out_.edges[line.firstCharacter + i] += line.left;
        }
    }

    TextLayout& out_;
    const TextStyle& style_;
    Vec2 room_;
    Overflow overflow_;
    float wrapAt_;
    static inline Characters from_;                   // kept for their memory
    static inline std::vector<ShapedGlyph> pieces_, line_;
    bool full_ = false;
};

// ---- What was asked for lately -------------------------------------------------------------------------------------------
// Two halves: what is asked for again moves to the young one. When that is full, it becomes the old one.
class Recent {
public:
    // Null for a question that is new: the answer goes there.
    std::shared_ptr<const TextLayout>& Find(std::string_view text, const TextStyle& style, Vec2 room, Overflow overflow) {
        if (culture_ != Culture::Device().tag) culture_ = Culture::Device().tag, young_.clear(), old_.clear();
        size_t key = std::hash<std::string_view>()(text);
        auto mix = [&](auto v) { key = (key ^ std::hash<decltype(v)>()(v)) * 0x9E3779B97F4A7C15; };
        mix(room.x), mix(room.y), mix(style.size), mix(style.weight), mix(int(style.align) << 8 | int(overflow) << 1 | style.wrap);
        if (young_.size() > Most && !young_.contains(key)) old_ = std::exchange(young_, {});
        Entry& entry = young_[key];
        auto fits = [&](const Entry& e) {
            return e.layout && e.room == room && e.overflow == overflow && e.text == text && e.style == style;
        };
        if (!fits(entry)) {
            auto old = old_.find(key);
            if (old != old_.end() && fits(old->second)) entry = old->second;
            else entry = {std::string(text), style, room, overflow, nullptr};
        }
        return entry.layout;
    }

private:
    static constexpr size_t Most = 2000;
    struct Entry { std::string text; TextStyle style; Vec2 room; Overflow overflow; std::shared_ptr<const TextLayout> layout; };
    std::string culture_;
    std::unordered_map<size_t, Entry> young_, old_;
};

}  // namespace

std::shared_ptr<const TextLayout> LayOut(std::string_view text, const TextStyle& style, Vec2 room, Overflow overflow) {
    constexpr float Endless = std::numeric_limits<float>::infinity();
    static Recent recent;
    if (overflow == Overflow::Show) room.y = Endless;                    // what makes no difference shall find the same layout
    std::shared_ptr<const TextLayout>& layout = recent.Find(text, style, room, overflow);
    if (!layout) {
        auto build = [&](float wrapAt) {
            auto made = std::make_shared<TextLayout>();
            Builder(*made, style, room, overflow, wrapAt).Build(text);
            return made;
        };
        auto made = build(room.x);
        if (style.balance && style.wrap && !made->cut && made->lines.size() > 1) {
            const size_t lines = made->lines.size();                     // the narrowest room that needs no more of them
            for (float low = made->size.x / float(lines), high = made->size.x; high - low > style.size / 2;) {
                const float middle = (low + high) / 2;
                auto narrower = build(middle);
                const bool fits = narrower->lines.size() == lines && !narrower->cut;
                (fits ? high : low) = middle;
                if (fits) made = narrower;
            }
        }
        layout = std::move(made);
    }
    return layout;
}

float PreferredWidth(std::string_view text, const TextStyle& style) {
    TextStyle single = style;
    single.wrap = false;
    single.align = TextAlign::Left;
    return LayOut(text, single, Vec2(std::numeric_limits<float>::infinity()))->size.x;
}

Vec2 CaretAt(const TextLayout& layout, uint32_t character) {
    if (layout.lines.empty()) return Vec2(0);
    size_t i = layout.lines.size() - 1;
    while (i && layout.lines[i].firstCharacter > character) --i;
    const TextLayout::Line& line = layout.lines[i];
    uint32_t before = std::min(character, line.firstCharacter + line.characters);
    return {before == line.firstCharacter ? line.left : layout.edges[before - 1], line.baseline};
}

uint32_t CharacterAt(const TextLayout& layout, Vec2 point) {
    if (layout.lines.empty()) return 0;
    size_t i = 0;                                     // the first line whose lower end is below the point
    while (i + 1 < layout.lines.size() && point.y < layout.lines[i + 1].baseline - layout.lines[0].baseline) ++i;
    const TextLayout::Line& line = layout.lines[i];
    bool last = i + 1 == layout.lines.size();
    uint32_t best = line.firstCharacter, end = line.firstCharacter + line.characters - (last || !line.characters ? 0 : 1);
    float start = line.left;
    for (uint32_t c = line.firstCharacter; c < end; ++c) {
        if (point.x < (start + layout.edges[c]) / 2) break;
        start = layout.edges[c];
        best = c + 1;
    }
    return best;
}

std::string PlainText(std::string_view rich) {
    std::u32string out;
    ReadRich(rich, true, 1, [&](char32_t c, uint32_t, const Tags&) { out += c; });
    return Encode(out);
}

std::string IconText(std::string_view name) {
    const Fonts::Sprite* sprite = Fonts::Get().FindSprite(name);
    static std::set<std::string, std::less<>> unknown;                   // each is reported once
    if (!sprite && !name.empty() && unknown.emplace(name).second) LogError("there is no icon \"" + std::string(name) + '"');
    return sprite ? Encode({&sprite->character, 1}) : std::string();
}

}  // namespace engine
