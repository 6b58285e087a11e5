#pragma once
#include "engine/draw/mesh.h"
#include "engine/text/layout.h"

namespace engine {

// What a graphic consists of: corners in its own canvas units, y up. Everything 2D goes through one shader, so a page
// needs few draw calls.
struct PaintVertex {
    Vec2 at;
    Vec2 uv;                                                             // in the texture; in a box: units from its centre
    uint32_t color = 0xffffffff;                                         // RGBA, not premultiplied
    uint32_t edge = 0;                                                   // colour of the inner edge
    Vec2 half{0};                                                        // a box's half size; 0: no box
    float radius = 0, edgeWidth = 0;                                     // units
    float soft = 0;                                                      // blur of a shadow, units
};

// A rounded rectangle with everything the style guide asks for.
struct BoxLook {
    Color top, bottom;                                                   // a gradient from top to bottom
    float radius = 0;                                                    // at most half the smaller side
    float lip = 0;                                                       // darker edge below: it can be pressed
    Color lipColor{0, 0, 0, 0};
    float edge = 0;                                                      // inner edge
    Color edgeColor{0, 0, 0, 0};
    float topEdge = 0;                                                   // light line along the top
    Color topEdgeColor{1, 1, 1, 0.24f};
    Vec2 shadow{0};                                                      // offset; y down is positive
    float shadowBlur = 0;
    Color shadowColor{0, 0, 0, 0};
    float outline = 0, outlineGap = 0;                                   // the focus ring
    Color outlineColor{0, 0, 0, 0};
    FIELDS(top, bottom, radius, lip, lipColor, edge, edgeColor, topEdge, topEdgeColor, shadow, shadowBlur, shadowColor, outline, outlineGap, outlineColor)
};

// Collects a graphic's geometry. Pieces with the same texture join.
class Paint {
public:
    struct Run { std::shared_ptr<Texture> texture; uint32_t first = 0, count = 0; };         // of the indices; null: boxes, lines and glyphs
    std::vector<PaintVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Run> runs;

    void Clear();
    void Box(const Rect& rect, const BoxLook& look);
    void Fill(const Rect& rect, Color color, float radius = 0);
    void Picture(const Rect& rect, std::shared_ptr<Texture> texture, const Rect& uv, Color color = {}, float radius = 0);
    void Line(std::span<const Vec2> points, float width, Color color, bool closed = false);
    void Arc(Vec2 center, float radius, float width, float fromDegrees, float toDegrees, Color color);   // clockwise from the top
    void Shape(std::span<const Vec2> corners, Color color);              // any simple polygon
    void Quad(std::shared_ptr<Texture> texture, const PaintVertex (&corners)[4]);
    void Text(const TextLayout& layout, Vec2 topLeft, Color color, float pixelsPerUnit);
};

// Draws everything: cameras, then canvases. One exists while there is a window, seen or not.
class Renderer {
public:
    static Renderer* Get();                                              // null without a graphics card: the game still runs

    struct Batch {                                                       // one draw call's worth; the UI makes them
        const Paint* paint; uint32_t run;                                // which of its runs
        Mat4 transform;                                                  // graphic's units to canvas units
        Color tint;                                                      // with the groups' alpha
        Rect clip;                                                       // canvas units
        float clipRadius;
        const Material* material;                                        // null: the plain one
        uint64_t version;                                                // changes with the geometry, so still ones are kept on the card
    };
    void Draw2D(std::span<const Batch> batches, Vec2 canvasSize, const Rect& pixels, std::shared_ptr<RenderTexture> target = {});
    void DrawCameras();
    void Present();
    std::shared_ptr<Texture> Picture();                                  // what the last frame showed

    struct Counts { int drawCalls = 0, vertices = 0, uploads = 0; } counts;          // of the last frame
};

}  // namespace engine
