#pragma once
#include "engine/files/asset.h"
#include "engine/text/layout.h"

#include <map>
#include <span>

typedef struct FT_FaceRec_* FT_Face;
typedef struct hb_font_t hb_font_t;

// The fonts of content/Fonts.json, as layout and drawing see them. Files are opened when the first character needs them.
namespace engine::detail {

// One font in one weight, upright or slanted.
class Face {
public:
    Face(std::vector<std::string> files, bool slanted) : files_(std::move(files)), slanted_(slanted) {}
    Face(Face&&) = delete;
    ~Face();

    uint32_t Glyph(char32_t character);               // 0: not in this font
    hb_font_t* Shaper() { Open(); return shaper_; }   // positions in units: times PerUnit for parts of the size
    float PerUnit() { Open(); return perUnit_; }
    float Ascent() { Open(); return ascent_; }        // parts of the size, above the baseline
    float Descent() { Open(); return descent_; }      // and below
    bool Colored() { Open(); return colored_; }
    GlyphBitmap Draw(uint32_t glyph, float pixels, float subpixel);

private:
    void Open() { if (!shaper_) Load(); }
    void Load();
    std::vector<std::string> files_;                  // the wanted weight first, then its neighbours, in case it is damaged
    bool slanted_, colored_ = false;
    hb_font_t* shaper_ = nullptr;
    FT_Face drawer_ = nullptr;
    float perUnit_ = 0, ascent_ = 0, descent_ = 0;
    std::vector<uint32_t> common_;                    // glyphs of the first characters, which nearly every text uses
};

class Fonts {
public:
    static Fonts& Get();

    // Numbers of the faces in which to look for a character, in this order.
    std::span<const uint16_t> Family(const std::string& name, int weight, bool slanted);
    Face& operator[](uint16_t face) { return *faces_[face]; }

    struct Sprite { char32_t character = 0; uint32_t color = 0; };  // color 0: the text's own
    // Of the list in Fonts.json, or else of the icon font; null when neither has it.
    const Sprite* FindSprite(std::string_view nameOrNumber);
    // A currency looks the same everywhere, whatever colour a text names for its sign.
    uint32_t SignColor(char32_t c, uint32_t otherwise) const;

private:
    Fonts();
    char32_t Icon(std::string_view name);             // of the icon font; 0: there is none
    std::map<std::tuple<std::string, int, bool>, std::vector<uint16_t>> families_;
    std::map<std::tuple<std::string, int, bool>, uint16_t> known_;
    std::vector<std::unique_ptr<Face>> faces_;
    std::map<std::string, Sprite, std::less<>> sprites_;
    std::map<char32_t, uint32_t> signs_;              // characters of the list that have a colour
    std::map<std::string, char32_t, std::less<>> icons_;
};

}  // namespace engine::detail
