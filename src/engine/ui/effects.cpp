#include "engine/ui/effects.h"

#include "engine/scene/world.h"

#include <algorithm>
#include <functional>
#include <span>

namespace engine {

COMPONENT(GradientEffect, PaintEffect)
COMPONENT(ShadowEffect, PaintEffect)
COMPONENT(ShineEffect, PaintEffect)

namespace {
using Corners = std::vector<PaintVertex>;

PaintVertex Between(const PaintVertex& a, const PaintVertex& b, float t) {
    PaintVertex v = a;                                // colour and place change along an edge, the shape is the same all over
    v.at = Lerp(a.at, b.at, t);
    v.uv = Lerp(a.uv, b.uv, t);
    v.box = Lerp(a.box, b.box, t);
    v.color = Lerp(Color::FromBytes(a.color), Color::FromBytes(b.color), t).Bytes();
    return v;
}
// What of it lies where `side` is not negative.
Corners Cut(const Corners& corners, const std::function<float(Vec2)>& side) {
    Corners kept;
    for (size_t i = 0; i < corners.size(); ++i) {
        const PaintVertex &a = corners[i], &b = corners[(i + 1) % corners.size()];
        const float from = side(a.at), to = side(b.at);
        if (from >= 0) kept.push_back(a);
        if ((from < 0) != (to < 0)) kept.push_back(Between(a, b, from / (from - to)));
    }
    return kept;
}
void Add(std::vector<PaintVertex>& vertices, std::vector<uint32_t>& indices, const Corners& corners) {
    if (corners.size() < 3) return;
    const uint32_t base = uint32_t(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    for (uint32_t i = 2; i < corners.size(); ++i) indices.insert(indices.end(), {base, base + i - 1, base + i});
}
bool IsGlyph(const PaintVertex& v) { return v.source >= PaintVertex::FirstGlyph; }

// Shadow, lip and focus ring of a box come before its face, four corners each, and are left alone.
uint32_t FaceOf(const Graphic& graphic) {
    auto* box = dynamic_cast<const Box*>(&graphic);
    if (!box) return 0;
    const BoxLook& look = box->Shape();
    return 4 * uint32_t((look.shadowColor.a > 0) + (look.lip > 0 && look.lipColor.a > 0) + (look.outline > 0 && look.outlineColor.a > 0));
}

// New corners along the lines where `place` has one of these values. Glyphs stay whole.
void Split(Paint& paint, uint32_t face, const std::function<float(Vec2)>& place, const std::vector<float>& lines) {
    std::vector<uint32_t> indices;
    for (Paint::Run& run : paint.runs) {
        const uint32_t first = uint32_t(indices.size());
        for (uint32_t i = run.first; i < run.first + run.count; i += 3) {
            const uint32_t* corner = &paint.indices[i];
            if (corner[0] < face || IsGlyph(paint.vertices[corner[0]])) { indices.insert(indices.end(), corner, corner + 3); continue; }
            Corners left{paint.vertices[corner[0]], paint.vertices[corner[1]], paint.vertices[corner[2]]};
            for (float line : lines) {
                Add(paint.vertices, indices, Cut(left, [&](Vec2 at) { return line - place(at); }));
                left = Cut(left, [&](Vec2 at) { return place(at) - line; });
            }
            Add(paint.vertices, indices, left);
        }
        run.first = first;
        run.count = uint32_t(indices.size()) - first;
    }
    paint.indices = std::move(indices);
}
}  // namespace

// ---- Gradient -------------------------------------------------------------------------------------------------------------
void GradientEffect::SetStyle(Style s) { style_ = std::move(s); Changed(); }
void GradientEffect::Apply(Paint& paint, const Graphic& graphic) {
    const uint32_t face = FaceOf(graphic);
    if (paint.vertices.size() <= face || style_.zoom == 0) return;
    Rect rect{paint.vertices[face].at, paint.vertices[face].at};         // what is to be seen of it: a label may have far more room
    for (const PaintVertex& v : std::span(paint.vertices).subspan(face)) rect = {glm::min(rect.min, v.at), glm::max(rect.max, v.at)};
    if (rect.Width() <= 0 || rect.Height() <= 0) return;
    auto place = [&](Vec2 at) {                       // along the gradient, 0 to 1
        const Vec2 part = (at - rect.min) / rect.Size();
        const float raw = style_.kind == Kind::Horizontal ? part.x
            : style_.kind == Kind::Vertical               ? part.y
            : style_.kind == Kind::Diagonal               ? (part.x + part.y) / 2
                                                         : glm::length(part - 0.5f) * 2;
        return (raw - 0.5f) / style_.zoom + 0.5f - style_.offset;
    };
    if (style_.modifyVertices) {
        std::vector<float> lines;
        for (auto& key : style_.gradient.colorKeys) lines.push_back(key.time);
        for (auto& key : style_.gradient.alphaKeys) lines.push_back(key.time);
        if (style_.kind == Kind::Radial) for (int i = 1; i < 8; ++i) lines.push_back(float(i) / 8);
        std::sort(lines.begin(), lines.end());
        lines.erase(std::unique(lines.begin(), lines.end()), lines.end());
        Split(paint, face, place, lines);
    }
    for (PaintVertex& v : std::span(paint.vertices).subspan(face)) {
        const Color old = Color::FromBytes(v.color), wanted = style_.gradient.Evaluate(Clamp01(place(v.at)));
        const Color mixed = style_.blend == Blend::Override ? wanted.WithAlpha(wanted.a * old.a)
            : style_.blend == Blend::Add                    ? (old + wanted).WithAlpha(old.a)
                                                           : old * wanted;
        v.color = mixed.Bytes();
    }
    paint.Changed();
}

// ---- Shadow ---------------------------------------------------------------------------------------------------------------
void ShadowEffect::Apply(Paint& paint, const Graphic&) {
    const uint32_t own = uint32_t(paint.vertices.size());
    for (uint32_t i = 0; i < own; ++i) {
        PaintVertex v = paint.vertices[i];
        v.at += offset_;
        v.color = color_.WithAlpha(color_.a * Color::FromBytes(v.color).a).Bytes();
        v.edge = color_.WithAlpha(color_.a * Color::FromBytes(v.edge).a).Bytes();
        paint.vertices.push_back(v);
    }
    std::vector<uint32_t> indices;
    for (Paint::Run& run : paint.runs) {
        const auto first = paint.indices.begin() + run.first, end = first + run.count;
        run.first = uint32_t(indices.size());
        for (auto i = first; i != end; ++i) indices.push_back(*i + own);
        indices.insert(indices.end(), first, end);
        run.count *= 2;
    }
    paint.indices = std::move(indices);
    paint.Changed();
}

// ---- Shine ----------------------------------------------------------------------------------------------------------------
void ShineEffect::OnEnable() {
    start_ = Time::real + pause_;
    at_ = -1;
    PaintEffect::OnEnable();
}
void ShineEffect::OnUpdate() {
    const float now = float(Time::real - start_) / std::max(seconds_, 0.01f), before = at_;
    at_ = now >= 0 && now <= 1 ? now : -1;
    if (now > 1) start_ = Time::real + pause_;
    if (at_ != before) Changed();
}
void ShineEffect::Apply(Paint& paint, const Graphic& graphic) {
    const uint32_t first = FaceOf(graphic);
    if (at_ < 0 || paint.vertices.size() < first + 4 || IsGlyph(paint.vertices[first])) return;
    const Rect rect = graphic.Rectangle()->LocalRect();
    const float half = rect.Width() * width_ / 2, lean = rect.Height() * 0.35f;
    const float middle = Lerp(rect.min.x - half - lean, rect.max.x + half + lean, at_);
    auto place = [&](Vec2 at) { return at.x - (at.y - rect.Center().y) / rect.Height() * lean * 2 - middle; };
    Corners face(paint.vertices.begin() + first, paint.vertices.begin() + first + 4);
    for (PaintVertex& v : face) {
        v.source = PaintVertex::Plain;
        v.edgeWidth = 0;
    }
    for (float side : {-1.0f, 1.0f}) {                // brightest in the middle
        Corners band = Cut(Cut(face, [&](Vec2 at) { return place(at) * side; }), [&](Vec2 at) { return half - place(at) * side; });
        for (PaintVertex& v : band) v.color = Color(1, 1, 1, strength_ * Clamp01(1 - std::abs(place(v.at)) / half)).Bytes();
        const size_t before = paint.indices.size();
        Add(paint.vertices, paint.indices, band);
        paint.runs.back().count += uint32_t(paint.indices.size() - before);
    }
    paint.Changed();
}

}  // namespace engine
