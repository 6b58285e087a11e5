#pragma once
#include "engine/draw/texture.h"
#include "engine/text/layout.h"

namespace engine {

// One corner of what a graphic consists of, in the graphic's own units, y up. Everything 2D goes through one shader, so that a
// page needs few draw calls: most shapes are parts of a rounded rectangle, whose edge the shader draws sharp at any size.
struct PaintVertex {
    Vec2 at{0};
    Vec2 uv{0};                                                          // in the run's texture
    // place in its rounded rectangle, from the middle; that one's half size
    Vec2 box{0}, half{0};
    uint32_t color = 0xffffffff, edge = 0;                               // as Color::Bytes; edge: of the inner edge
    float radius = 0;                                                    // of the corners; of a glyph: its size
    float edgeWidth = 0;                                                 // below 0: only along the top
    float soft = 0;                                                      // how far a shadow fades
    enum : uint32_t { Plain, Textured, FirstGlyph = 0x10000 };
    uint32_t source = Plain;                                             // or (face + 1) << 16 | glyph: four corners in a row are one
};

// A rounded rectangle with everything the style guide asks for. What lies outside the rectangle: lip, shadow, outline.
struct BoxLook {
    Color top, bottom;                                                   // a gradient from top to bottom
    float radius = 0;                                                    // at most half the smaller side
    float lip = 0;                                                       // darker edge below: it can be pressed
    Color lipColor{0, 0, 0, 0};
    float sink = 0;                                                      // the face stands this much lower: it is pressed
    float edge = 0;                                                      // inner edge
    Color edgeColor{0, 0, 0, 0};
    float topEdge = 0;                                                   // light line along the top
    Color topEdgeColor{1, 1, 1, 0.24f};
    Vec2 shadow{0};                                                      // offset; y down is positive
    float shadowBlur = 0;
    Color shadowColor{0, 0, 0, 0};
    float outline = 0, outlineGap = 0;                                   // the focus ring
    Color outlineColor{0, 0, 0, 0};
    FIELDS(top, bottom, radius, lip, lipColor, sink, edge, edgeColor, topEdge, topEdgeColor, shadow, shadowBlur, shadowColor, outline,
        outlineGap, outlineColor)
};

// Collects a graphic's geometry. Pieces with the same texture join.
class Paint {
public:
    // of the indices; null: boxes, lines and glyphs
    struct Run { std::shared_ptr<Texture> texture; uint32_t first = 0, count = 0; };
    std::vector<PaintVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Run> runs;

    void Clear();
    void Box(const Rect& rect, const BoxLook& look);
    void Fill(const Rect& rect, Color color, float radius = 0);
    void Picture(const Rect& rect, std::shared_ptr<Texture> texture, const Rect& uv, Color color = {}, float radius = 0);
    void Line(std::span<const Vec2> points, float width, Color color, bool closed = false);              // round ends
    void Arc(Vec2 center, float radius, float width, float fromDegrees, float toDegrees, Color color);   // clockwise from the top
    void Shape(std::span<const Vec2> corners, Color color);              // any simple polygon
    // lower left, upper left, upper right, lower right
    void Quad(std::shared_ptr<Texture> texture, const PaintVertex (&corners)[4]);
    void Text(const TextLayout& layout, Vec2 topLeft, Color color);      // the renderer finds the glyphs in the size that is needed

    // Another number whenever something else is in it. After writing to the lists directly: Changed().
    uint64_t Version() const { return stamp_.value ? stamp_.value : stamp_.value = ++last_; }
    void Changed() { stamp_.value = 0; }

private:
    struct Stamp {                                                       // a copy is a paint of its own
        uint64_t value = 0;
        Stamp() = default;
        Stamp(const Stamp&) {}
        Stamp& operator=(const Stamp&) { value = 0; return *this; }
    };
    PaintVertex* Add(std::shared_ptr<Texture> texture, uint32_t vertices, std::initializer_list<uint32_t> triangles);
    void Rounded(const Rect& rect, float radius, Color top, Color bottom, float edge = 0, Color edgeColor = {0, 0, 0, 0}, float soft = 0);
    mutable Stamp stamp_;
    static inline uint64_t last_ = 0;
};

}  // namespace engine
