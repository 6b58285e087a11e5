/*
 * Finds the fonts for a family, weight and slant, and turns their glyphs into bitmaps. The asset
 * "Fonts" names the files of each font, the fonts of each family and the sprites. Family turns a
 * request into face numbers, in the order in which the family lists its fonts, and keeps them. A
 * Face uses HarfBuzz to find glyphs and measures and FreeType to draw, both on the same bytes in
 * memory. What is missing or damaged is logged once and replaced by an empty face or result, so
 * callers carry on.
 */
#include "engine/text/fonts.h"
#include "engine/core/log.h"
#include "engine/core/value.h"
#include "engine/text/format.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <set>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb-ot.h>

namespace engine {

// The file itself.
class FontList : public DataAsset {
public:
    struct Sprite {
        std::vector<std::string> names;
        // Either a single character, or the name of a glyph in the family "Icons".
        std::string icon;
        std::optional<Color> color;                   // none: that of the text
        FIELDS(names, icon, color)
    };
    std::map<std::string, std::map<int, std::string>> fonts;             // weight to file
    // The names are keys of fonts, and their order decides which font is asked first.
    std::map<std::string, std::vector<std::string>> families;
    std::vector<Sprite> sprites;
    FIELDS(fonts, families, sprites)
};
DATA_ASSET(FontList)

namespace detail {
namespace {

constexpr float Slant = 0.2f;                         // of a font without italics: to the right for each part upwards

// Pale letters on a dark ground look thinner than they are, so what covers a pixel in part covers a little more of it.
const std::array<uint8_t, 256> Fuller = [] {
    std::array<uint8_t, 256> table;
    // Half covered, 128, becomes 140; 0 and 255 stay as they are.
    for (int i = 0; i < 256; ++i) table[size_t(i)] = uint8_t(std::pow(float(i) / 255, 0.87f) * 255 + 0.5f);
    return table;
}();

// Loaded at the first call and kept. Without the file the list is empty, never null.
const FontList& List() {
    static std::shared_ptr<FontList> list = [] {
        auto read = Resources::Load<FontList>("Fonts");
        if (!read) LogError("Fonts.json is missing or damaged: texts can't be shown");
        return read ? read : std::make_shared<FontList>();
    }();
    return *list;
}

// A file is reported once, whoever asks for it.
void Report(const std::string& file, const char* what) {
    static std::set<std::string> reported;
    if (reported.insert(file).second) LogError("Fonts/" + file + ' ' + what);
}

// The nearest weight goes first; between equals, light texts prefer lighter ones and bold texts bolder ones.
std::vector<std::string> ByWeight(const std::map<int, std::string>& files, int weight) {
    std::vector<std::pair<int, std::string>> order;
    for (auto& [w, file] : files) {
        bool preferred = weight <= 500 ? w <= 500 : w >= weight;
        // The 1000 puts the whole other side last, however near it is: for weight 600, files of
        // 500, 700 and 900 get 1100, 100 and 300. Equal sums are settled by the file name, the
        // second half of the pair.
        order.emplace_back(std::abs(w - weight) + (preferred ? 0 : 1000), file);
    }
    std::sort(order.begin(), order.end());
    std::vector<std::string> names;
    for (auto& [distance, file] : order) names.push_back(std::move(file));
    return names;
}

// Colour glyphs come in one size. Each new pixel is the mean of those it covers, or lies between its neighbours when it grows.
GlyphBitmap Scaled(const FT_GlyphSlot slot, float scale) {
    const FT_Bitmap& from = slot->bitmap;
    GlyphBitmap to;
    to.colored = true;
    // At least one pixel, as the steps below divide by it.
    to.width = std::max(1, int(std::lround(float(from.width) * scale)));
    to.height = std::max(1, int(std::lround(float(from.rows) * scale)));
    to.left = int(std::lround(float(slot->bitmap_left) * scale));
    to.top = int(std::lround(float(slot->bitmap_top) * scale));
    to.pixels.resize(size_t(to.width) * size_t(to.height) * 4);
    float stepX = float(from.width) / float(to.width), stepY = float(from.rows) / float(to.height);
    auto weights = [](float at, float step, int size, auto visit) {      // of the pixels that one covers
        // When shrinking, reach equals step: with step 2, the new pixel at 2 covers old pixels 2
        // and 3 in full. When growing, reach stays 1 and is centred: with step 0.5, the one at 0.5
        // spans 0.25 to 1.25 and takes 0.75 of pixel 0 and 0.25 of pixel 1. What sticks out at the
        // edge counts for the border pixel.
        float reach = std::max(step, 1.0f), low = at + (step - reach) / 2, high = low + reach;
        for (int i = int(std::floor(low)); float(i) < high; ++i)
            visit(std::clamp(i, 0, size - 1), std::min(high, float(i + 1)) - std::max(low, float(i)));
    };
    uint8_t* out = to.pixels.data();
    for (int y = 0; y < to.height; ++y) for (int x = 0; x < to.width; ++x, out += 4) {
        float sum[4] = {}, all = 0;
        weights(float(y) * stepY, stepY, int(from.rows), [&](int row, float wy) {
            weights(float(x) * stepX, stepX, int(from.width), [&](int column, float wx) {
                const uint8_t* p = from.buffer + row * from.pitch + column * 4;
                for (int k = 0; k < 4; ++k) sum[k] += float(p[k]) * wx * wy;
                all += wx * wy;
            });
        });
        float alpha = sum[3];                                            // the colours were multiplied with it
        // Turns BGRA into RGBA and divides the alpha out again: a red of 64 under an alpha of 128
        // becomes 128. Both sums carry the same weights, so only the alpha itself is divided by
        // their total.
        for (int k = 0; k < 3; ++k) out[k] = alpha > 0 ? uint8_t(std::min(sum[2 - k] / alpha * 255 + 0.5f, 255.0f)) : 0;
        out[3] = uint8_t(alpha / all + 0.5f);
    }
    return to;
}

}  // namespace

// ---- One face ----------------------------------------------------------------------------------------------------------
void Face::Load() {
    static FT_Library library = [] { FT_Library l = nullptr; FT_Init_FreeType(&l); return l; }();
    // Ordered by ByWeight; the first file that both libraries can read is taken.
    for (const std::string& name : files_) {
        std::string file = Resources::File("Fonts/" + name, "otf ttf");
        if (file.empty()) { Report(name, "is missing"); continue; }
        hb_blob_t* bytes = hb_blob_create_from_file(file.c_str());
        hb_face_t* face = hb_face_create(bytes, 0);
        unsigned size = 0;
        const char* data = hb_blob_get_data(bytes, &size);
        // HarfBuzz returns an empty face for bytes it can't read, not null, so the number of
        // glyphs tells.
        bool good = hb_face_get_glyph_count(face) > 1 &&
            FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(data), FT_Long(size), 0, &drawer_) == 0;
        if (good) {
            // A new HarfBuzz font measures in units of the face, so this factor gives parts of the
            // font size: 1900 of 2000 units are 0.95. Descenders lie below zero in fonts, hence
            // the changed sign further down.
            float unit = 1.0f / float(hb_face_get_upem(face));
            shaper_ = hb_font_create(face);                              // keeps the face, and that the bytes
            hb_position_t up = 0, down = 0;
            hb_ot_metrics_get_position_with_fallback(shaper_, HB_OT_METRICS_TAG_HORIZONTAL_ASCENDER, &up);
            hb_ot_metrics_get_position_with_fallback(shaper_, HB_OT_METRICS_TAG_HORIZONTAL_DESCENDER, &down);
            perUnit_ = unit;
            ascent_ = float(up) * unit;
            descent_ = float(-down) * unit;
            colored_ = FT_HAS_COLOR(drawer_);
        } else {
            Report(name, "is damaged");
        }
        // Drops only the references of this function. FreeType doesn't copy the bytes, so it
        // depends on those that shaper_ holds.
        hb_face_destroy(face);
        hb_blob_destroy(bytes);
        if (good) return;
    }
    // An object like any other, not null, so Glyph and the destructor need no special case. The
    // two measures still give a line of 1.2 times the font size.
    shaper_ = hb_font_get_empty();                                       // has no glyphs: the next font of the family helps out
    ascent_ = 0.95f;
    descent_ = 0.25f;
}

Face::~Face() {
    // FreeType goes first, because its face reads from bytes that live only as long as shaper_.
    if (drawer_) FT_Done_Face(drawer_);
    hb_font_destroy(shaper_);
}

uint32_t Face::Glyph(char32_t character) {
    Open();
    auto find = [&](char32_t c) { hb_codepoint_t glyph = 0; return hb_font_get_nominal_glyph(shaper_, c, &glyph) ? glyph : 0; };
    if (character >= 0x500) return find(character);                      // beyond Latin, Greek and Cyrillic
    // The first call looks up all 1,280 characters, so that the index below is within range from
    // then on. 0 means that the font has no such glyph.
    if (common_.empty()) for (char32_t c = 0; c < 0x500; ++c) common_.push_back(find(c));
    return common_[character];
}

GlyphBitmap Face::Draw(uint32_t glyph, float pixels, float subpixel) {
    Open();
    // Written this way round, the test turns away NaN as well as zero and negative sizes.
    if (!drawer_ || !(pixels > 0)) return {};
    if (colored_ && drawer_->num_fixed_sizes > 0) {
        FT_Select_Size(drawer_, 0);
        if (FT_Load_Glyph(drawer_, glyph, FT_LOAD_COLOR) || drawer_->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA ||
            !drawer_->glyph->bitmap.rows)
            return {};
        // The size in the font is in 64ths of a pixel: a strike of 128 pixels says 8192, so 32
        // pixels give a scale of 0.25. The subpixel shift isn't used for colour glyphs.
        return Scaled(drawer_->glyph, pixels * 64 / float(drawer_->available_sizes[0].y_ppem));
    }
    // At 72 dots per inch a point is a pixel. Sizes are in 64ths, so 12.5 becomes 800.
    FT_Set_Char_Size(drawer_, 0, FT_F26Dot6(pixels * 64 + 0.5f), 72, 72);
    // Embedded bitmaps are refused, since the slant and the shift below work on outlines only.
    if (FT_Load_Glyph(drawer_, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_AUTOHINT | FT_LOAD_NO_BITMAP)) return {};
    FT_GlyphSlot slot = drawer_->glyph;
    if (slanted_) {
        // In 16.16 fixed point: x grows by a fifth of y, so a point 10 pixels above the baseline
        // moves 2 to the right.
        FT_Matrix lean{0x10000, FT_Fixed(Slant * 0x10000), 0, 0x10000};
        FT_Outline_Transform(&slot->outline, &lean);
    }
    // A shift of 0.25 pixels is 16 of 64.
    FT_Outline_Translate(&slot->outline, FT_Pos(subpixel * 64 + 0.5f), 0);
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return {};
    GlyphBitmap out;
    out.width = int(slot->bitmap.width);
    out.height = int(slot->bitmap.rows);
    out.left = slot->bitmap_left;
    out.top = slot->bitmap_top;
    out.pixels.reserve(size_t(out.width) * size_t(out.height));
    for (int y = 0; y < out.height; ++y) {
        // Rows may be padded, so they are found by pitch and not by width. The result has one byte
        // for each pixel, where colour glyphs have four.
        const uint8_t* row = slot->bitmap.buffer + y * slot->bitmap.pitch;
        for (int x = 0; x < out.width; ++x) out.pixels.push_back(Fuller[row[x]]);
    }
    return out;
}

// ---- All of them -------------------------------------------------------------------------------------------------------
Fonts& Fonts::Get() {
    static Fonts fonts;
    return fonts;
}

Fonts::Fonts() {
    for (size_t i = 0; i < List().sprites.size(); ++i) {
        const FontList::Sprite& from = List().sprites[i];
        std::u32string icon = Decode(from.icon);
        // Icon may run inside the constructor because it works on the members directly; going
        // through Get() would re-enter the static that is still being made. Colour 0 means that
        // the sprite has none of its own.
        Sprite sprite{icon.size() == 1 ? icon[0] : Icon(from.icon), from.color ? from.color->Bytes() : 0};
        if (icon.size() == 1 && sprite.color) signs_[sprite.character] = sprite.color;
        // Found by its place in the list, from "0" on, and by its names. A later entry replaces an
        // earlier one of the same name.
        sprites_[std::to_string(i)] = sprite;
        for (auto& name : from.names) sprites_[name] = sprite;
    }
}

uint32_t Fonts::SignColor(char32_t c, uint32_t otherwise) const {
    auto sign = signs_.find(c);
    return sign == signs_.end() ? otherwise : sign->second;
}

std::span<const uint16_t> Fonts::Family(const std::string& name, int weight, bool slanted) {
    auto [it, fresh] = families_.try_emplace({name, weight, slanted});
    if (!fresh) return it->second;
    auto family = List().families.find(name);
    if (family == List().families.end()) {
        Report(name, "is no family of Fonts.json");
        // Without this, a list that lacks "Words" would make the fallback call itself for ever.
        if (name == "Words") return it->second;
        auto words = Family("Words", weight, slanted);
        return it->second = {words.begin(), words.end()};
    }
    for (const std::string& font : family->second) {
        // The number is the place the new face will take in faces_, so exactly one face must be
        // added for each new key. Families that share a font, weight and slant share the face.
        auto [face, missing] = known_.try_emplace({font, weight, slanted}, uint16_t(faces_.size()));
        if (missing) {
            auto files = List().fonts.find(font);
            if (files == List().fonts.end()) Report(font, "is no font of Fonts.json");
            // An unknown font still gets its face, with no files to try, which keeps numbers and
            // places in step.
            faces_.push_back(std::make_unique<Face>(
                files == List().fonts.end() ? std::vector<std::string>() : ByWeight(files->second, weight), slanted));
        }
        it->second.push_back(face->second);
    }
    return it->second;
}

char32_t Fonts::Icon(std::string_view name) {
    if (icons_.empty()) {
        // Keeps the table from being empty, so that the search below runs once even if no icon is
        // found; it also answers the empty name.
        icons_[""] = 0;
        for (uint16_t number : Family("Icons", 400, false)) {
            Face& face = *faces_[number];
            for (char32_t c = 0xE000; c < 0xF900; ++c) {                 // where fonts keep what is no letter
                char text[64];
                if (uint32_t glyph = face.Glyph(c); glyph && hb_font_get_glyph_name(face.Shaper(), glyph, text, sizeof text))
                    icons_.try_emplace(text, c);
            }
        }
    }
    auto it = icons_.find(name);
    return it == icons_.end() ? 0 : it->second;
}

const Fonts::Sprite* Fonts::FindSprite(std::string_view name) {
    auto it = sprites_.find(name);
    if (it != sprites_.end()) return &it->second;
    char32_t icon = Icon(name);
    // Names from the list come before glyph names. An icon found here is stored, so the next
    // search ends at the first lookup.
    return icon ? &(sprites_[std::string(name)] = {icon, 0}) : nullptr;
}

}  // namespace detail

GlyphBitmap Rasterize(uint16_t face, uint32_t glyph, float pixels, float subpixel) {
    return detail::Fonts::Get()[face].Draw(glyph, pixels, subpixel);
}

}  // namespace engine
