/*
 * Collects boxes, pictures, lines, shapes and text as triangles, in the order in which they are
 * painted. Outlines are not cut into the geometry: a vertex carries its place in a rounded
 * rectangle, with that rectangle's half size and radius, and the triangles reach a little beyond
 * it. Nearly everything goes through Add, which reserves vertices, chooses the run for the texture
 * and returns a pointer to fill. That pointer holds only until the next Add, because the vector
 * may move. Here y points up.
 */
#include "engine/draw/paint.h"

#include <algorithm>
#include <cmath>

namespace engine {

// Half a pixel beyond each edge belongs to it, too. Two units are enough down to a quarter of the design's size.
static constexpr float kMargin = 2;
// A rounded rectangle this large has straight edges: what lies `d` beyond one is at (0, kFar + d).
static constexpr float kFar = 4096;

void Paint::Clear() {
    vertices.clear();
    indices.clear();
    runs.clear();
    Changed();
}

// A run is a stretch of indices with one texture at most. Nothing, A, nothing, A make a single
// run, which takes on A at the second call; B after that begins another. Later things never join
// an earlier run, since that would change what covers what.
PaintVertex* Paint::Add(std::shared_ptr<Texture> texture, uint32_t count, std::initializer_list<uint32_t> triangles) {
    if (runs.empty() || (texture && runs.back().texture != texture && runs.back().texture))
        runs.push_back({texture, uint32_t(indices.size()), 0});
    else if (texture) runs.back().texture = std::move(texture);          // what needs no texture joins any
    uint32_t base = uint32_t(vertices.size());
    for (uint32_t i : triangles) indices.push_back(base + i);
    runs.back().count += uint32_t(triangles.size());
    // New vertices start with the defaults of PaintVertex, so callers set only what differs.
    vertices.resize(base + count);
    Changed();
    return &vertices[base];
}

void Paint::Rounded(const Rect& rect, float radius, Color top, Color bottom, float edge, Color edgeColor, float soft) {
    Vec2 half = rect.Size() * 0.5f, center = rect.Center();
    if (half.x <= 0 || half.y <= 0 || (top.a <= 0 && bottom.a <= 0 && edgeColor.a <= 0)) return;
    // A blur needs more room: with `soft` 10 the quad reaches 17 units beyond the rectangle.
    // `least` caps the radius, so that too large a one gives a capsule or a circle.
    float margin = kMargin + soft * 1.5f, least = std::min(half.x, half.y);
    PaintVertex* v = Add(nullptr, 4, {0, 1, 2, 0, 2, 3});
    constexpr Vec2 corners[4] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    for (int i = 0; i < 4; ++i, ++v) {
        v->box = corners[i] * (half + margin);
        v->at = center + v->box;
        v->half = half;
        // The gradient runs from edge to edge, not through the margin.
        v->color = (top == bottom ? top : Lerp(bottom, top, 0.5f + v->box.y / half.y * 0.5f)).Bytes();
        v->edge = edgeColor.Bytes();
        v->edgeWidth = edge;
        // Blurring rounds the corners of a shadow further; this comes within three hundredths of the true blur.
        v->radius = std::min(soft > 0 ? std::hypot(radius, soft * 0.9f) : radius, least);
        v->soft = soft;
    }
}

// Paints from back to front: shadow, lip, outline, face, and the top edge last. Each is a rounded
// rectangle of its own, and the later ones cover the earlier.
void Paint::Box(const Rect& rect, const BoxLook& look) {
    float radius = std::min(look.radius, std::min(rect.Width(), rect.Height()) / 2);
    auto moved = [](Rect r, Vec2 by) { return Rect{r.min + by, r.max + by}; };
    // `sink` lowers the face, and shadow and outline go with it. A positive `shadow.y` means down,
    // hence the minus.
    Rect face = moved(rect, {0, -look.sink});
    if (look.shadowColor.a > 0) {
        Rect shadow = moved(face, {look.shadow.x, -look.shadow.y});
        if (look.shadowBlur > 0) Rounded(shadow, radius, look.shadowColor, look.shadowColor, 0, {0, 0, 0, 0}, look.shadowBlur);
        else Rounded(shadow, radius, look.shadowColor, look.shadowColor);
    }
    // The same shape a little lower; what the face doesn't cover shows as a rim beneath it.
    if (look.lip > 0) Rounded(moved(face, {0, -look.lip}), radius, look.lipColor, look.lipColor);
    if (look.outline > 0) {
        float out = look.outlineGap + look.outline;
        // With a gap of 2 and an outline of 3 the rectangle grows by 5 on each side. The radius
        // grows as much, which keeps the curves parallel. The inside has the outline's colour at
        // alpha 0, so it stays clear.
        Rounded({face.min - out, face.max + out}, radius + out, look.outlineColor.WithAlpha(0), look.outlineColor.WithAlpha(0),
            look.outline, look.outlineColor);
    }
    // A top edge travels as a negative width in the same field as a full edge. One rectangle can't
    // hold both, so with both a second one follows whose face is clear.
    bool both = look.edge > 0 && look.topEdge > 0;
    if (look.edge > 0 || look.topEdge <= 0) Rounded(face, radius, look.top, look.bottom, look.edge, look.edgeColor);
    else Rounded(face, radius, look.top, look.bottom, -look.topEdge, look.topEdgeColor);
    if (both) Rounded(face, radius, {1, 1, 1, 0}, {1, 1, 1, 0}, -look.topEdge, look.topEdgeColor);
}

void Paint::Fill(const Rect& rect, Color color, float radius) { Rounded(rect, radius, color, color); }

void Paint::Picture(const Rect& rect, std::shared_ptr<Texture> texture, const Rect& uv, Color color, float radius) {
    Vec2 half = rect.Size() * 0.5f;
    if (!texture || half.x <= 0 || half.y <= 0) return;
    PaintVertex* v = Add(std::move(texture), 4, {0, 1, 2, 0, 2, 3});
    constexpr Vec2 corners[4] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    for (int i = 0; i < 4; ++i, ++v) {
        v->box = corners[i] * half;                   // no margin: there is no picture beyond its edge
        v->at = rect.Center() + v->box;
        v->half = half;
        // Corners from -1 to 1 become 0 to 1 across the uv rectangle.
        v->uv = uv.min + uv.Size() * (corners[i] * 0.5f + 0.5f);
        v->color = color.Bytes();
        v->radius = std::min(radius, std::min(half.x, half.y));
        v->source = PaintVertex::Textured;
    }
}

// A ribbon along the points. Its width is that of a long rounded rectangle, whose ends are the line's; where the line turns too
// sharply for a common corner, the next ribbon begins.
void Paint::Line(std::span<const Vec2> given, float width, Color color, bool closed) {
    std::vector<Vec2> points;
    // Points closer than a thousandth are dropped: a segment without length has no direction, and
    // normalizing it would give NaN.
    for (Vec2 p : given) if (points.empty() || glm::distance(points.back(), p) > 1e-3f) points.push_back(p);
    if (closed && points.size() > 1 && glm::distance(points.front(), points.back()) <= 1e-3f) points.pop_back();
    if (points.empty() || width <= 0) return;
    float half = width / 2;
    // A single point becomes a dot as wide as the line.
    if (points.size() == 1) return Rounded({points[0] - half, points[0] + half}, half, color, color);
    // Two points can't enclose anything, so they make an open line.
    closed = closed && points.size() > 2;

    size_t count = points.size(), segments = closed ? count : count - 1;
    auto way = [&](size_t i) { return glm::normalize(points[(i + 1) % count] - points[i % count]); };
    auto across = [](Vec2 v) { return Vec2(-v.y, v.x); };
    auto bends = [&](size_t before, size_t after) { return glm::dot(way(before), way(after)) < 0.2f; };       // more than 78 degrees
    uint32_t packed = color.Bytes();
    float wide = half + kMargin;
    for (size_t i = 0; i < segments; ++i) {
        Vec2 from = points[i], to = points[(i + 1) % count], along = way(i);
        // A closed line has no first or last segment: the one before segment 0 is the last. Only a
        // sharp corner gives it ends.
        bool starts = (!closed && i == 0) || bends((i + segments - 1) % segments, i);
        bool ends = (!closed && i + 1 == segments) || bends(i, (i + 1) % segments);
        // Neighbours share the line that halves their corner.
        auto seam = [&](size_t a, size_t b) {
            // The halving line is longer than the ribbon's half width: at a turn of 60 degrees a
            // `wide` of 5 becomes 5 / cos 30, about 5.8. Since sharper turns than 78 degrees never
            // come here, it stays below 1.3 times.
            Vec2 n = glm::normalize(across(way(a)) + across(way(b)));
            return n * (wide / glm::dot(n, across(along)));
        };
        Vec2 first = starts ? across(along) * wide : seam((i + segments - 1) % segments, i);
        Vec2 last = ends ? across(along) * wide : seam(i, (i + 1) % segments);
        // Makes room for the round end and the margin behind it.
        if (starts) from -= along * wide;
        if (ends) to += along * wide;
        float length = glm::distance(points[i], points[(i + 1) % count]);
        // The rectangle reaches far beyond an end that goes on.
        float left = starts ? -half : -kFar, right = ends ? length + half : kFar;
        // `box` counts from the middle of the rectangle. A lone segment of length 20 and width 6
        // runs from -3 to 23, so its middle is 10 and its half length 13.
        float middle = (left + right) / 2;
        PaintVertex* v = Add(nullptr, 4, {0, 1, 2, 0, 2, 3});
        const Vec2 at[4] = {from - first, from + first, to + last, to - last};
        for (int k = 0; k < 4; ++k, ++v) {
            Vec2 local = at[k] - points[i];
            v->at = at[k];
            v->box = {glm::dot(local, along) - middle, glm::dot(local, across(along))};
            v->half = {(right - left) / 2, half};
            v->radius = half;
            v->color = packed;
        }
    }
}

// Degrees start at the top and go clockwise: 90 is to the right. More than a full turn is cut to
// one.
void Paint::Arc(Vec2 center, float radius, float width, float fromDegrees, float toDegrees, Color color) {
    float turn = std::clamp(toDegrees - fromDegrees, -360.0f, 360.0f);
    // Straight pieces that stay within a twentieth of a unit of the circle.
    float step = 2 * std::acos(1 - std::min(0.5f, 0.05f / std::max(radius + width / 2, 0.1f)));
    // The limit holds for the outer rim: radius 45 and width 10 give steps of about 0.089, so 71
    // pieces for a circle. The 0.5 above keeps tiny circles at three pieces or more.
    int pieces = std::max(1, int(std::ceil(std::abs(Radians(turn)) / step)));
    bool whole = std::abs(turn) >= 360;
    std::vector<Vec2> points;
    // An open arc needs one point more than pieces. A whole circle leaves it out, since Line
    // closes it.
    for (int i = 0; i < pieces + !whole; ++i) {
        float angle = Radians(fromDegrees + turn * float(i) / float(pieces));
        points.push_back(center + radius * Vec2(std::sin(angle), std::cos(angle)));
    }
    Line(points, width, color, whole);
}

// Cuts off one ear after the other. Corners go counter-clockwise.
static std::vector<uint32_t> Triangulate(const std::vector<Vec2>& corners) {
    // `left` holds the corners not yet cut off. Needs at least three, and n of them give n - 2
    // triangles.
    std::vector<uint32_t> left(corners.size()), triangles;
    for (uint32_t i = 0; i < left.size(); ++i) left[i] = i;
    auto turn = [](Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); };
    size_t at = 0, tries = 0;
    while (left.size() > 3) {
        size_t n = left.size();
        uint32_t ia = left[(at + n - 1) % n], ib = left[at % n], ic = left[(at + 1) % n];
        Vec2 a = corners[ia], b = corners[ib], c = corners[ic];
        // An ear turns left or runs straight, and no other corner lies in its triangle. Corners at
        // the same place as one of its three don't count, or outlines that touch themselves would
        // block it.
        bool ear = turn(a, b, c) >= 0;
        for (size_t i = 0; ear && i < n; ++i) {
            Vec2 p = corners[left[i]];
            if (p != a && p != b && p != c) ear = !(turn(a, b, p) >= 0 && turn(b, c, p) >= 0 && turn(c, a, p) >= 0);
        }
        if (ear || tries > n) {                       // an outline that crosses itself still ends
            triangles.insert(triangles.end(), {ia, ib, ic});
            left.erase(left.begin() + ptrdiff_t(at % n));
            tries = 0;
            at = at % n;
            // Goes back to the corner before the cut, whose neighbour has just changed: it may be
            // an ear now.
            if (at) --at;
        } else {
            ++at;
            ++tries;
        }
    }
    triangles.insert(triangles.end(), left.begin(), left.end());
    return triangles;
}

void Paint::Shape(std::span<const Vec2> given, Color color) {
    std::vector<Vec2> corners;
    // Repeated points would give edges without direction, and NaN in the normals below.
    for (Vec2 p : given) if (corners.empty() || corners.back() != p) corners.push_back(p);
    if (corners.size() > 1 && corners.front() == corners.back()) corners.pop_back();
    if (corners.size() < 3) return;
    size_t n = corners.size();
    float area = 0;
    for (size_t i = 0; i < n; ++i) { Vec2 a = corners[i], b = corners[(i + 1) % n]; area += a.x * b.y - b.x * a.y; }
    // The area is negative when the corners go clockwise. Both Triangulate and the outward normals
    // rely on the other order.
    if (area < 0) std::reverse(corners.begin(), corners.end());

    // The inside ends half a unit before the outline; from there a rim fades across it.
    constexpr float in = 0.5f;
    std::vector<uint32_t> triangles = Triangulate(corners);
    // Vertices 0 to n - 1 are the inner ring, n to 2n - 1 the outer. A square has 8 vertices, 2
    // triangles inside and 8 in the rim.
    for (uint32_t i = 0; i < n; ++i) {
        uint32_t next = uint32_t((i + 1) % n), rim = uint32_t(n);
        triangles.insert(triangles.end(), {i, i + rim, next + rim, i, next + rim, next});
    }
    // Add takes only a fixed list of triangles, so it gets none here; the indices and their count
    // in the run follow by hand.
    PaintVertex* v = Add(nullptr, uint32_t(2 * n), {});
    uint32_t base = uint32_t(v - vertices.data());
    for (uint32_t i : triangles) indices.push_back(base + i);
    runs.back().count += uint32_t(triangles.size());
    for (size_t i = 0; i < n; ++i) {
        auto out = [](Vec2 from, Vec2 to) { Vec2 d = glm::normalize(to - from); return Vec2(d.y, -d.x); };
        Vec2 a = out(corners[(i + n - 1) % n], corners[i]), b = out(corners[i], corners[(i + 1) % n]);
        Vec2 sum = a + b;
        float size = glm::dot(sum, sum);
        // Long enough to move both edges by exactly `d`: at a square's corner (0, -1) and (1, 0)
        // give (1, -1), one unit away from each.
        Vec2 normal = size < 0.1f ? b : sum * (2 / size);                // a needle's tip is not drawn out
        for (int outer = 0; outer < 2; ++outer) {
            PaintVertex& p = v[i + size_t(outer) * n];
            float d = outer ? kMargin : -in;
            p.at = corners[i] + normal * d;
            p.box = {0, kFar + d};
            p.half = Vec2(kFar);
            p.color = color.Bytes();
        }
    }
}

// Corners are taken as they are and have to go around the outline, for the triangles share the
// diagonal from the first to the third.
void Paint::Quad(std::shared_ptr<Texture> texture, const PaintVertex (&corners)[4]) {
    bool textured = texture != nullptr;
    PaintVertex* v = Add(std::move(texture), 4, {0, 1, 2, 0, 2, 3});
    for (const PaintVertex& corner : corners) {
        *v = corner;
        if (textured) v->source = PaintVertex::Textured;
        ++v;
    }
}

void Paint::Text(const TextLayout& layout, Vec2 topLeft, Color color) {
    uint32_t own = color.Bytes();
    for (const TextLayout::Glyph& g : layout.glyphs) {
        PaintVertex* v = Add(nullptr, 4, {0, 1, 2, 0, 2, 3});
        // Roughly where the glyph will be, for effects that go by the place; its origin is what counts.
        constexpr Vec2 corners[4] = {{0, -0.25f}, {0, 1}, {1, 1}, {1, -0.25f}};
        uint32_t tint = g.color ? g.color : own;
        // The glyph's own colour still fades with the text: alpha 200 at `color.a` 0.5 becomes
        // 100. A colour of 0 counts as none.
        if (g.color) tint = (g.color & 0xffffff) | uint32_t(float(g.color >> 24) * color.a + 0.5f) << 24;
        // White leaves a coloured picture as it is; only the alpha of the text's colour remains.
        if (g.colored) tint = 0xffffff | (own & 0xff000000);
        for (int i = 0; i < 4; ++i, ++v) {
            v->at = topLeft + g.at + corners[i] * g.size;
            v->color = tint;
            v->radius = g.size;
            // Face and index in the form that Glyphs::Find takes apart; the 1 added here is
            // subtracted there.
            v->source = uint32_t(g.face + 1) << 16 | (g.index & 0xffff);
        }
    }
}

}  // namespace engine
