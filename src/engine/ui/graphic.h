#pragma once
#include "engine/ui/canvas.h"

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
    engine::Color Color() const { return color; }
    void SetColor(engine::Color color);
    void SetAlpha(float alpha) { SetColor(color.WithAlpha(alpha)); }
    const std::shared_ptr<engine::Material>& Material() const { return material; }   // null: the plain look
    void SetMaterial(std::shared_ptr<engine::Material> material);
    bool raycastTarget = true;                                           // catches touches, also when transparent
    bool maskable = true;

    void Changed();                                                      // builds the geometry anew before the next drawing
    Ref<RectTransform> Rectangle() const;
    virtual bool Hits(Vec2 local) const { return true; }                 // inside the rectangle: is this point part of it?

protected:
    virtual void Build(Paint& paint) = 0;                                // in the rectangle's own units
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class UI;
    engine::Color color;
    std::shared_ptr<engine::Material> material;
    Paint paint_;
    uint64_t version_ = 0;
    bool stale_ = true;
    FIELDS(color, material, raycastTarget, maskable)
};

// A rounded rectangle in one of the shared looks: "panel", "key.yellow", "well". What the template names besides overrides it.
class Box : public Graphic {
public:
    const std::string& Look() const { return look; }
    void SetLook(std::string name);
    void SetState(std::string state);                                    // "pressed", "focus", "off": the look's own variants; "" rest
    const BoxLook& Shape() const;
protected:
    void Build(Paint& paint) override;
private:
    std::string look = "panel", state_;
    float radius = -1;                                                   // below 0: the look's
    FIELDS(look, radius)
};

class Image : public Graphic {
public:
    INNER_ENUM(Kind, Simple, Sliced, Tiled, Filled)
    INNER_ENUM(FillWay, Right, Left, Up, Down, Clockwise, CounterClockwise)          // where a growing fill goes; round ones start at the top
    const std::shared_ptr<engine::Sprite>& Sprite() const { return sprite; }
    void SetSprite(std::shared_ptr<engine::Sprite> sprite);              // null: a plain rectangle in its colour
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float amount);                                    // 0 to 1
    void SetNativeSize();
protected:
    void Build(Paint& paint) override;
private:
    std::shared_ptr<engine::Sprite> sprite;
    Kind kind = Kind::Simple;
    FillWay fillWay = FillWay::Right;
    float fillAmount = 1, radius = 0;
    bool preserveAspect = false, cover = false;                          // cover: fills the rectangle and cuts the rest
    FIELDS(sprite, kind, fillWay, fillAmount, radius, preserveAspect, cover)
};

// Any texture, such as what a camera draws.
class RawImage : public Graphic {
public:
    const std::shared_ptr<engine::Texture>& Texture() const { return texture; }
    void SetTexture(std::shared_ptr<engine::Texture> texture);
    Rect Area() const { return area; }                                   // of the texture, 0 to 1
    void SetArea(Rect area);
protected:
    void Build(Paint& paint) override;
private:
    std::shared_ptr<engine::Texture> texture;
    Rect area{{0, 0}, {1, 1}};
    float radius = 0;
    FIELDS(texture, area, radius)
};

// One glyph of the icon font by its name, "airplane-takeoff", as sharp as text.
class Icon : public Graphic {
public:
    const std::string& Name() const { return icon; }
    void SetName(std::string name);
protected:
    void Build(Paint& paint) override;
private:
    std::string icon;
    float size = 44;
    FIELDS(icon, size)
};

class Label : public Graphic {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string text);
    const std::string& Style() const { return style; }                   // a shared text style: "body", "title", "caption"
    void SetStyle(std::string name);
    float FontSize() const;
    void SetFontSize(float size);
    void SetAlign(TextAlign align);
    bool upper = false;                                                  // shows capitals; the text stays as set

    float PreferredWidth() const;                                        // without wrapping, units
    float PreferredHeight(float width) const;
    const TextLayout& Layout() const;                                    // as it is drawn now
    TextStyle ResolvedStyle() const;
protected:
    void Build(Paint& paint) override;
private:
    std::string text, style = "body";
    float size = 0, minSize = 0;                                         // size 0: the style's; minSize above 0: shrinks to fit
    int weight = 0;
    std::optional<TextAlign> align;
    TextPlace place = TextPlace::Middle;
    Overflow overflow = Overflow::Show;
    std::optional<bool> wrap;
    bool rich = true;
    FIELDS(text, style, size, minSize, weight, align, place, overflow, wrap, rich, upper)
};

// Lines, arcs and shapes made by code: routes, gauges, charts.
class Drawing : public Graphic {
public:
    void Clear();
    void Line(std::vector<Vec2> points, float width, engine::Color color, bool closed = false);
    void Arc(Vec2 center, float radius, float width, float fromDegrees, float toDegrees, engine::Color color);
    void Shape(std::vector<Vec2> corners, engine::Color color);
protected:
    void Build(Paint& paint) override;
private:
    Paint drawn_;
};

}  // namespace engine
