/*
 * Draws a text into a texture and shows it on a flat rectangle through the node's MeshRenderer.
 * Write does all of it, first from OnCreate and again when the text changes; a new colour only
 * touches the material. The material is made once and kept, while texture and mesh are replaced by
 * each Write that has glyphs to show.
 */
#include "engine/draw/world_text.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT(WorldText)

void WorldText::SetText(std::string t) {
    // The exchange hands back the old text, so equal text costs nothing. Before OnCreate there is
    // no paint_, and the text just waits for the first Write.
    if (std::exchange(text_, std::move(t)) != text_ && paint_) Write();
}
void WorldText::SetColor(engine::Color c) {
    color_ = c;
    if (paint_) paint_->SetColor("_Color", c);
}

// A picture of the words, on a plate of their size.
void WorldText::Write() {
    constexpr float size = 64, margin = 2;            // pixels: of a letter's square, around the words
    auto& shown = node->GetOrAdd<MeshRenderer>();
    if (!paint_) {
        paint_ = std::make_shared<Material>();
        paint_->shader = lit_ ? "lit" : "unlit";
        paint_->transparent = true;
        shown.materials = {paint_};
        shown.castsShadow = false;
    }
    paint_->SetColor("_Color", color_);
    // Taken away first, so that a text without glyphs shows nothing instead of the former words.
    shown.mesh = nullptr;
    const TextStyle style{.font = font_, .size = size, .weight = weight_, .lineHeight = 1.1f, .align = align_, .wrap = false};
    const auto words = LayOut(text_, style, Vec2(std::numeric_limits<float>::infinity()));
    if (words->glyphs.empty()) return;

    const int width = int(std::ceil(words->size.x + 2 * margin)), lines = int(std::ceil(words->size.y + 2 * margin));
    std::vector<uint32_t> pixels(size_t(width) * size_t(lines), 0x00ffffff);
    for (auto& glyph : words->glyphs) {
        const GlyphBitmap letter = Rasterize(glyph.face, glyph.index, glyph.size);
        const int left = int(std::round(glyph.at.x + margin)) + letter.left,
                  top = int(std::round(words->size.y + margin + glyph.at.y)) + letter.top;
        for (int y = 0; y < letter.height; ++y) {
            for (int x = 0; x < letter.width; ++x) {
                // Rows of the picture count upwards, those of the letter downwards: its row 0
                // lands at top - 1.
                const int px = left + x, py = top - 1 - y;
                if (px < 0 || px >= width || py < 0 || py >= lines) continue;
                const size_t from = size_t(y) * size_t(letter.width) + size_t(x);
                uint32_t& to = pixels[size_t(py) * size_t(width) + size_t(px)];
                // Coverage sits in the highest byte, so max keeps the stronger pixel where the
                // squares of two letters overlap.
                if (letter.colored) std::memcpy(&to, &letter.pixels[from * 4], 4);
                else to = std::max(to, uint32_t(letter.pixels[from]) << 24 | (glyph.color ? glyph.color & 0xffffff : 0xffffff));
            }
        }
    }
    auto picture = Texture::Make(width, lines);
    picture->SetPixels(pixels);
    paint_->SetTexture("_MainTex", picture);

    // With height_ 1 a pixel is 1/64 metre, so a picture 128 pixels wide becomes 2 metres. The
    // side is the share of the width that lies left of the node.
    const float metres = height_ / size, side = align_ == TextAlign::Left ? 0 : align_ == TextAlign::Center ? 0.5f : 1;
    const Vec2 all = Vec2(width, lines) * metres, low = -all * Vec2(side, 0.5f);
    auto plate = std::make_shared<Mesh>();
    // Each corner serves as texture coordinate, too. The normal points to -z, towards a reader who
    // looks along z.
    for (Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
        plate->vertices.push_back({Vec3(low + all * corner, 0), {0, 0, -1}, corner});
    plate->indices = {0, 1, 2, 0, 2, 3};
    plate->Changed();
    shown.mesh = plate;
}

}  // namespace engine
