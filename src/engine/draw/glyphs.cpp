/*
 * Draws a glyph the first time it is asked for in a size and phase, and keeps the picture in one
 * of two sheets: one byte a pixel for plain glyphs, four for coloured ones. Find looks in its map
 * first; a miss goes through Rasterize and Place, which write to memory only. Upload then sends
 * the changed rows to the card, so it has to run between the last Find and the drawing. When a
 * sheet is full, StartOver empties both, and references that Find gave out before are dead.
 */
#include "engine/draw/glyphs.h"

#include "engine/text/layout.h"

#include <epoxy/gl.h>
#include <stb/stb_rect_pack.h>

#include <algorithm>
#include <cmath>

namespace engine {

static constexpr int kWidth = 2048;

struct Glyphs::Packer {
    stbrp_context context;
    // One node for each column: with fewer, stb_rect_pack would round widths up. The context
    // points into this vector, so both live and die together.
    std::vector<stbrp_node> nodes = std::vector<stbrp_node>(kWidth);
    explicit Packer(int height) { stbrp_init_target(&context, kWidth, height, nodes.data(), int(nodes.size())); }
};

Glyphs::Glyphs() {
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most_);
    most_ = std::min(most_, 8192);
    sheets_[0].parts = 1;
    sheets_[1].parts = 4;
    StartOver();
}
// Stands here because the unique_ptr in Sheet needs the whole Packer to delete it.
Glyphs::~Glyphs() = default;

void Glyphs::StartOver() {
    ++age_;
    found_.clear();
    for (Sheet& s : sheets_) {
        s.height = s.parts == 1 ? 512 : 64;            // few have colours of their own
        s.low = 0;
        s.high = s.height;
        s.pixels.assign(size_t(kWidth * s.height * s.parts), 0);
        s.packer = std::make_unique<Packer>(most_);
        s.texture.Reset();
    }
}

bool Glyphs::Place(Sheet& sheet, const uint8_t* pixels, Glyph& glyph) {
    stbrp_rect room{};
    room.w = glyph.width + 2;                         // a clear pixel around: a glyph between pixels reads its neighbours
    room.h = glyph.height + 2;
    if (!stbrp_pack_rects(&sheet.packer->context, &room, 1)) return false;
    // The packer knows the greatest height from the start, while memory follows by doubling: a
    // room that ends at row 600 takes a sheet from 512 to 1024. The width stays, so old rows keep
    // their place, but the texture has to be made anew and filled from row 0.
    while (room.y + room.h > sheet.height) {
        sheet.height *= 2;
        sheet.pixels.resize(size_t(kWidth * sheet.height * sheet.parts));
        sheet.texture.Reset();
        sheet.low = 0;
        sheet.high = sheet.height;
    }
    glyph.x = uint16_t(room.x + 1);
    glyph.y = uint16_t(room.y + 1);
    size_t row = size_t(glyph.width * sheet.parts);
    for (int y = 0; y < glyph.height; ++y)
        std::copy_n(pixels + size_t(y) * row, row, &sheet.pixels[size_t(((glyph.y + y) * kWidth + glyph.x) * sheet.parts)]);
    sheet.low = std::min(sheet.low, int(glyph.y));
    sheet.high = std::max(sheet.high, glyph.y + glyph.height);
    return true;
}

const Glyphs::Glyph& Glyphs::Find(uint32_t faceAndGlyph, float pixels, int phase) {
    // Sizes to an eighth of a pixel: nobody sees less, and a growing text does not fill the sheet.
    uint64_t size = uint64_t(std::clamp(std::round(pixels * 8), 1.0f, 16383.0f));
    // The size takes at most 14 bits and sits above the phase: 12.3 pixels become 98 eighths,
    // drawn as 12.25.
    uint64_t key = uint64_t(faceAndGlyph) << 32 | size << 8 | uint64_t(phase);
    if (auto it = found_.find(key); it != found_.end()) return it->second;

    GlyphBitmap picture = Rasterize(uint16_t((faceAndGlyph >> 16) - 1), faceAndGlyph & 0xffff, float(size) / 8, float(phase) / Phases);
    Glyph glyph;
    // Blanks and pictures too large for a sheet stay at width 0, and are remembered like that,
    // too.
    if (picture.width > 0 && picture.height > 0 && picture.width < kWidth - 2 && picture.height < most_ - 2) {
        glyph = {0, 0, uint16_t(picture.width), uint16_t(picture.height), int16_t(picture.left), int16_t(picture.top), picture.colored};
        Sheet& sheet = sheets_[picture.colored];
        if (!Place(sheet, picture.pixels.data(), glyph)) {
            StartOver();
            if (!Place(sheet, picture.pixels.data(), glyph)) glyph = {};
        }
    }
    return found_.emplace(key, glyph).first->second;
}

void Glyphs::Upload() {
    for (Sheet& s : sheets_) {
        if (s.low >= s.high) continue;
        GLenum format = s.parts == 1 ? GL_RED : GL_RGBA;
        // Asked before Id() is called: a texture that was reset needs its filter, wrapping and
        // storage again, others only the new rows.
        bool made = bool(s.texture);
        gl::Change(s.texture.Id());
        if (!made) {
            for (GLenum way : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, way, GL_LINEAR);
            for (GLenum way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, way, GL_CLAMP_TO_EDGE);
            glTexImage2D(GL_TEXTURE_2D, 0, s.parts == 1 ? GL_R8 : GL_RGBA8, kWidth, s.height, 0, format, GL_UNSIGNED_BYTE, s.pixels.data());
        } else {
            glTexSubImage2D(
                GL_TEXTURE_2D, 0, 0, s.low, kWidth, s.high - s.low, format, GL_UNSIGNED_BYTE, &s.pixels[size_t(s.low * kWidth * s.parts)]);
        }
        // An empty range, ready for the min and max in Place.
        s.low = s.height;
        s.high = 0;
    }
}

}  // namespace engine
