#pragma once
#include "engine/draw/paint.h"
#include "engine/motion/curve.h"
#include "engine/motion/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"

#include <optional>

namespace engine {

class Graphic;

// Rewrites a graphic's geometry after it was built: gradients, shine, mirroring. On the same node, in component order.
class PaintEffect : public Component {
public:
    virtual void Apply(Paint& paint, const Graphic& graphic) = 0;
    void Changed();                                                      // builds the graphic anew
protected:
    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }
};

// Anything that shows on a canvas. Geometry is built once and kept until something that matters changes.
class Graphic : public Component {
public:
    engine::Color Color() const { return color_ ? color_->WithAlpha(color_->a * alpha_) : ink_.WithAlpha(alpha_); }
    void SetColor(engine::Color color);
    void SetAlpha(float alpha);
    void ResetColor() { if (color_) color_.reset(), Changed(); }         // to what suits it by itself
    const std::shared_ptr<engine::Material>& Material() const { return material_; }  // null: the plain look
    void SetMaterial(std::shared_ptr<engine::Material> material);
    bool raycastTarget = true;                                           // catches touches, also when transparent
    bool maskable = true;

    void Changed();                                                      // builds the geometry anew before the next drawing
    Ref<RectTransform> Rectangle() const { return node->Rectangle(); }
    virtual bool Hits(Vec2 local) const { return true; }                 // inside the rectangle: is this point part of it?

protected:
    virtual void Build(Paint& paint) = 0;                                // in the rectangle's own units; the colour is added while drawing
    virtual bool BuildsInk() const { return false; }                     // unless its geometry has the colour: then as Write does it
    void Write(Paint& paint, const TextLayout& text, Vec2 topLeft, bool inItsColors = true) const;
    bool HasOwnColor() const { return color_.has_value(); }
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class UI;
    std::optional<engine::Color> color_;                                 // none: white; of words and icons: what suits the box below them
    float alpha_ = 1;
    std::shared_ptr<engine::Material> material_;
    Paint paint_;
    engine::Color ink_;                                                  // what is written here has this colour
    bool stale_ = true;
    FIELDS(color_, alpha_, material_, raycastTarget, maskable)
};

// A rounded rectangle in one of the shared looks: "panel", "key.yellow", "well". What is above it in the tree sinks with a key's
// face, and words on it take the colour that suits it.
class Box : public Graphic {
public:
    const std::string& Look() const { return look_; }
    void SetLook(std::string name, float seconds = 0);
    const std::string& State() const { return state_; }
    // "pressed", "focus", "off": the look's own variants; "" rest
    void SetState(std::string name, float seconds = 0, Ease ease = Ease::Out);
    const BoxLook& Shape() const;                                        // as it shows now, also on the way to another state
    engine::Color TextColor() const;                                     // of what is written on it
protected:
    void Build(Paint& paint) override;
private:
    void Change(std::string& field, std::string name, float seconds, Ease ease);
    void Reach(float part);
    std::string look_ = "panel", state_;
    float radius_ = -1;                                                  // below 0: the look's
    mutable BoxLook shape_, from_;
    mutable engine::Color text_, textFrom_;
    mutable bool known_ = false;
    Tween change_;
    FIELDS(look_, state_, radius_)
};

class Image : public Graphic, public ILayoutElement {
public:
    INNER_ENUM(Kind, Simple, Sliced, Tiled, Filled)
    // where a growing fill goes; round ones start at the top
    INNER_ENUM(FillWay, Right, Left, Up, Down, Clockwise, CounterClockwise)
    const std::shared_ptr<engine::Sprite>& Sprite() const { return sprite_; }
    void SetSprite(std::shared_ptr<engine::Sprite> sprite);              // null: a plain rectangle in its colour
    float FillAmount() const { return fillAmount_; }
    void SetFillAmount(float amount);                                    // 0 to 1
    void SetArc(float from, float to);                                   // a part of a ring, in turns from the top on
    LayoutSizes Sizes(int axis) const override;
protected:
    void Build(Paint& paint) override;
private:
    void BuildRound(Paint& paint, const Rect& rect, const Rect& uv) const;
    void BuildSliced(Paint& paint, const Rect& rect) const;
    Vec2 NativeSize() const;
    std::shared_ptr<engine::Sprite> sprite_;
    Kind kind_ = Kind::Simple;
    FillWay fillWay_ = FillWay::Right;
    float fillStart_ = 0, fillAmount_ = 1, radius_ = 0;                  // round fills begin at `fillStart`
    bool preserveAspect_ = false, cover_ = false;                        // cover: fills the rectangle and cuts the rest
    FIELDS(sprite_, kind_, fillWay_, fillStart_, fillAmount_, radius_, preserveAspect_, cover_)
};

// Any texture, such as what a camera draws.
class RawImage : public Graphic {
public:
    const std::shared_ptr<engine::Texture>& Texture() const { return texture_; }
    void SetTexture(std::shared_ptr<engine::Texture> texture);
    Rect Area() const { return {{area_.x, area_.y}, {area_.z, area_.w}}; } // of the texture, 0 to 1
    void SetArea(Rect area);
protected:
    void Build(Paint& paint) override;
private:
    std::shared_ptr<engine::Texture> texture_;
    Vec4 area_{0, 0, 1, 1};                                              // left, bottom, right, top
    float radius_ = 0;
    FIELDS(texture_, area_, radius_)
};

// One glyph of the icon font by its name, "airplane-takeoff", as sharp as text.
class Icon : public Graphic, public ILayoutElement {
public:
    const std::string& Name() const { return icon_; }
    void SetName(std::string name);
    LayoutSizes Sizes(int axis) const override { return {size_, size_, 0}; }
protected:
    void Build(Paint& paint) override;
    bool BuildsInk() const override { return true; }
private:
    std::string icon_;
    float size_ = 44;
    FIELDS(icon_, size_)
};

class Label : public Graphic, public ILayoutElement {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string text);
    const std::string& Style() const { return style_; }                  // a shared text style: "body", "title", "caption"
    void SetStyle(std::string name);
    float FontSize() const { return ResolvedStyle().size; }
    void SetFontSize(float size);
    void SetAlign(TextAlign align);
    void SetRich(bool on);                                               // off: shows tags as they stand, for what players write
    bool upper = false;                                                  // shows capitals; the text stays as set

    float PreferredWidth() const;                                        // without wrapping, units
    float PreferredHeight(float width) const;
    const TextLayout& Layout() const;                                    // as it is drawn now
    Vec2 TextCorner() const;                                             // where that begins: its upper left corner, own units
    TextStyle ResolvedStyle() const;
    LayoutSizes Sizes(int axis) const override;
protected:
    void Build(Paint& paint) override;
    bool BuildsInk() const override { return true; }
private:
    void TextChanged();
    std::shared_ptr<const TextLayout> Arrange(Vec2 room) const;
    std::string text, style_ = "body";
    float size_ = 0, minSize_ = 0;                                       // size 0: the style's; minSize above 0: shrinks to fit
    bool shrinksFirst_ = false;                                          // before it wraps
    int weight_ = 0;
    std::optional<TextAlign> align_;
    TextPlace place_ = TextPlace::Middle;
    Overflow overflow_ = Overflow::Show;
    std::optional<bool> wrap_;
    bool rich_ = true;
    mutable std::shared_ptr<const TextLayout> layout_;
    mutable Vec2 room_{-1};                                              // that it was made for
    FIELDS(text, style_, size_, minSize_, shrinksFirst_, weight_, align_, place_, overflow_, wrap_, rich_, upper)
};

// Lines, arcs and shapes made by code, in its rectangle's own units: routes, gauges, charts.
class Drawing : public Graphic {
public:
    void Clear();
    void Line(const std::vector<Vec2>& points, float width, engine::Color color, bool closed = false);
    // clockwise from the top
    void Arc(Vec2 center, float radius, float width, float fromDegrees, float toDegrees, engine::Color color);
    void Shape(const std::vector<Vec2>& corners, engine::Color color);
protected:
    void Build(Paint& paint) override { paint = drawn_; }
private:
    Paint drawn_;
};

}  // namespace engine
