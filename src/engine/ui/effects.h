#pragma once
#include "engine/ui/graphic.h"

namespace engine {

// Colours a graphic along a gradient, from left to right or from bottom to top.
class GradientEffect : public PaintEffect {
public:
    INNER_ENUM(Kind, Horizontal, Vertical, Radial, Diagonal)
    INNER_ENUM(Blend, Override, Add, Multiply)
    struct Style {
        Kind kind = Kind::Vertical;
        Blend blend = Blend::Override;
        bool modifyVertices = true;                                      // every key shows; off: only what the graphic's corners have
        float offset = 0, zoom = 1;                                      // moves the colours on; spreads them from the middle
        Gradient gradient;
        FIELDS(kind, blend, modifyVertices, offset, zoom, gradient)
    };
    const Style& Current() const { return style_; }
    void SetStyle(Style style);
    void Apply(Paint& paint, const Graphic& graphic) override;
private:
    Style style_;
    FIELDS(style_)
};

// A copy below everything that the graphic consists of, a little aside. Boxes have shadows in their look.
class ShadowEffect : public PaintEffect {
public:
    void Apply(Paint& paint, const Graphic& graphic) override;
private:
    Vec2 offset_{0, -4};                                                 // units
    Color color_{0.012f, 0.031f, 0.086f, 0.6f};
    FIELDS(offset_, color_)
};

// A band of light that runs over a key now and then.
class ShineEffect : public PaintEffect {
public:
    void Apply(Paint& paint, const Graphic& graphic) override;
protected:
    void OnEnable() override;
    void OnUpdate() override;
private:
    float width_ = 0.25f, strength_ = 0.45f;                             // of the graphic's width; 0 to 1
    float seconds_ = 0.7f, pause_ = 3;                                   // for one run; between two
    double start_ = 0;
    float at_ = -1;                                                      // 0 to 1 while it runs
    FIELDS(width_, strength_, seconds_, pause_)
};

}  // namespace engine
