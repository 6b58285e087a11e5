#pragma once
#include "engine/draw/gl.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace engine {

// The pictures of glyphs on the graphics card, each in the size and at the part of a pixel where it is needed. The sheets grow
// with what is written; when one can't grow any more, both start over and `Age` moves on: what was found before is gone.
class Glyphs {
public:
    static constexpr int Phases = 4;                  // places within a pixel
    struct Glyph {
        uint16_t x = 0, y = 0, width = 0, height = 0; // on its sheet; y of the top row
        int16_t left = 0, top = 0;                    // from the origin to the upper left corner, pixels
        bool colored = false;
    };

    Glyphs();
    ~Glyphs();
    const Glyph& Find(uint32_t faceAndGlyph, float pixels, int phase);
    void Upload();                                    // what was added, before drawing
    unsigned Coverage() { return sheets_[0].texture.Id(); }
    unsigned Colors() { return sheets_[1].texture.Id(); }
    int Age() const { return age_; }

private:
    struct Packer;
    struct Sheet {
        int parts;                                    // bytes of a pixel
        int height = 0, low = 0, high = 0;            // rows that are new: low to high
        std::vector<uint8_t> pixels;
        std::unique_ptr<Packer> packer;
        gl::TextureId texture;
    };
    bool Place(Sheet& sheet, const uint8_t* pixels, Glyph& glyph);
    void StartOver();
    Sheet sheets_[2];
    std::unordered_map<uint64_t, Glyph> found_;
    int most_ = 0, age_ = 0;
};

}  // namespace engine
