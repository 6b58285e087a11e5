/*
 * Turns the state of visual components into calls on a Paint. Setters store a value and report it:
 * what alters the drawn shapes goes through Changed, which also marks the graphic stale, while
 * colour, alpha and material go straight to UI::Changed. Where the wanted size depends on the
 * value, as with a sprite or a text, the RectTransform is marked for layout too. Build then reads
 * the rectangle and the stored state. Box and Label compute their look or text layout only when
 * asked and keep it, so their setters have to drop it.
 */
#include "engine/ui/graphic.h"

#include "engine/text/format.h"
#include "engine/ui/look.h"
#include "engine/ui/ui.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>

namespace engine {

COMPONENT(PaintEffect)
COMPONENT(Graphic)
COMPONENT(Box, Graphic)
COMPONENT(Image, Graphic)
COMPONENT(RawImage, Graphic)
COMPONENT(Icon, Graphic)
COMPONENT(Label, Graphic)
COMPONENT(Drawing, Graphic)

void PaintEffect::Changed() { for (auto& graphic : node->GetAll<Graphic>()) graphic->Changed(); }

// ---- Graphic --------------------------------------------------------------------------------------------------------------
void Graphic::OnCreate() { RectTransform::Of(*node); }
void Graphic::OnEnable() { UI::Changed(); }
void Graphic::OnDisable() { UI::Changed(); }
void Graphic::Changed() {
    stale_ = true;
    UI::Changed();
}
// The colour is kept in two parts: (1, 0, 0, 0.5) becomes an opaque red in color_ and 0.5 in
// alpha_. While color_ is empty even an equal colour is stored, so that from then on it is set
// here.
void Graphic::SetColor(engine::Color c) {
    if (color_ && Color() == c) return;
    color_ = c.WithAlpha(1);
    alpha_ = c.a;
    UI::Changed();
}
void Graphic::SetAlpha(float a) {
    if (Color().a == a) return;
    if (color_) color_->a = 1;
    alpha_ = a;
    UI::Changed();
}
// Symbols and tags have colours for a dark ground: on a light one all of it is ink.
void Graphic::Write(Paint& paint, const TextLayout& text, Vec2 topLeft, bool inItsColors) const {
    const engine::Color ink = Color().WithAlpha(1);
    // The brightness of the ink tells what it stands on: ink of 0.2 in all channels gives 0.2,
    // below 0.4, so the ground must be light; white gives 1 and keeps the glyph colours.
    const bool lightGround = 0.3f * ink.r + 0.6f * ink.g + 0.1f * ink.b < 0.4f;
    if (inItsColors && !lightGround) return paint.Text(text, topLeft, ink);
    // A copy, because the layout passed in may be the one a Label keeps for later frames.
    TextLayout plain = text;
    for (auto& glyph : plain.glyphs) glyph.color = 0;
    paint.Text(plain, topLeft, ink);
}
void Graphic::SetMaterial(std::shared_ptr<engine::Material> m) {
    material_ = std::move(m);
    UI::Changed();
}

// ---- Box ------------------------------------------------------------------------------------------------------------------
static BoxLook Blend(const BoxLook& from, const BoxLook& to, float part) {
    using Numbers = std::array<float, sizeof(BoxLook) / sizeof(float)>;  // there is nothing else in it
    Numbers look = std::bit_cast<Numbers>(from), wanted = std::bit_cast<Numbers>(to);
    // Member by member as plain floats, so a member of another type in BoxLook would come out as
    // nonsense.
    for (size_t i = 0; i < look.size(); ++i) look[i] = Lerp(look[i], wanted[i], part);
    return std::bit_cast<BoxLook>(look);
}
void Box::SetLook(std::string name, float seconds) { Change(look_, std::move(name), seconds, Ease::InOut); }
void Box::SetState(std::string name, float seconds, Ease ease) { Change(state_, std::move(name), seconds, ease); }
void Box::Change(std::string& field, std::string name, float seconds, Ease ease) {
    if (name == field) return;
    // Taken before the name changes. During a running change Shape gives the half-blended look, so
    // the next one starts from there without a jump. The call also brings text_ up to date for the
    // line below.
    from_ = Shape();
    textFrom_ = text_;
    field = std::move(name);
    // An older tween would go on calling Reach with the new from_, against this one.
    change_.Kill();
    if (seconds > 0 && Running()) change_ = Tweens::Value(this, 0, 1, seconds, [this](float part) { Reach(part); }).SetEase(ease);
    else Reach(1);
}
void Box::Reach(float part) {
    // Makes Shape look the target up again instead of returning the last blend. It sets known_
    // once more, so the blend stored below is what Shape answers until the next step.
    known_ = false;
    Shape();                                          // as it will be
    shape_ = part == 1 ? shape_ : Blend(from_, shape_, part);
    // The text colour is held between its two ends whatever part the ease delivers.
    text_ = Lerp(textFrom_, text_, Clamp01(part));
    Changed();
}
const BoxLook& Box::Shape() const {
    // Shape and text colour are filled together, once, and kept until known_ is cleared. A
    // negative radius_ leaves the radius of the look, while 0 is a real value.
    if (std::exchange(known_, true)) return shape_;
    shape_ = engine::Look::Box(look_, state_);
    text_ = engine::Look::TextColor(look_, state_);
    if (radius_ >= 0) shape_.radius = radius_;
    return shape_;
}
// Shape is called for its side effect: it fills text_.
engine::Color Box::TextColor() const { Shape(); return text_; }
void Box::Build(Paint& paint) { paint.Box(Rectangle()->LocalRect(), Shape()); }

// ---- Image ----------------------------------------------------------------------------------------------------------------
void Image::SetSprite(std::shared_ptr<engine::Sprite> s) {
    if (s == sprite_) return;
    sprite_ = std::move(s);
    Changed();
    engine::Layout::Mark(RectTransform::Of(*node));
}
// Both are parts of a turn from the top: 0.25 to 0.5 draws the quarter from the right to the
// bottom when clockwise. fillAmount_ is the end here, not the length, and an end before the start
// gives an empty arc.
void Image::SetArc(float from, float to) {
    kind_ = Kind::Filled;
    if (fillWay_ != FillWay::CounterClockwise) fillWay_ = FillWay::Clockwise;
    fillStart_ = from;
    fillAmount_ = std::max(from, to);
    Changed();
}
void Image::SetFillAmount(float amount) {
    amount = Clamp01(amount);
    if (std::exchange(fillAmount_, amount) != amount) Changed();
}
// A sprite 100 pixels wide with 50 pixels per unit comes out 200 wide.
Vec2 Image::NativeSize() const { return sprite_ ? sprite_->Size() * (100 / sprite_->pixelsPerUnit) : Vec2(0); }
LayoutSizes Image::Sizes(int axis) const { return {0, NativeSize()[axis], 0}; }

static Rect AreaOf(const Sprite& sprite) {            // 0 to 1
    const Vec2 size(sprite.texture->Width(), sprite.texture->Height());
    return {sprite.area.min / size, sprite.area.max / size};
}
static Rect Part(const Rect& r, Vec2 from, Vec2 to) { return {r.min + r.Size() * from, r.min + r.Size() * to}; }

void Image::Build(Paint& paint) {
    Rect rect = Rectangle()->LocalRect();
    const bool pictured = sprite_ && sprite_->texture;
    Rect uv = pictured ? AreaOf(*sprite_) : Rect{{0, 0}, {1, 1}};
    // An empty rectangle is left out, since its size is a divisor below.
    if (pictured && (preserveAspect_ || cover_) && rect.Width() > 0 && rect.Height() > 0) {
        // of the room when all of it is to be seen
        const Vec2 size = sprite_->Size() / rect.Size(), share = size / std::max(size.x, size.y);
        // A 200 by 100 sprite in a 100 by 100 rectangle has a share of (1, 0.5). Covering keeps
        // the rectangle and shows the middle half of the picture's width; otherwise the whole
        // picture goes into the middle half of the rectangle's height.
        if (cover_) {
            const Vec2 seen = Vec2(share.y, share.x) / std::max(share.x, share.y);
            uv = Part(uv, 0.5f - seen * 0.5f, 0.5f + seen * 0.5f);
        } else {
            rect = Part(rect, 0.5f - share * 0.5f, 0.5f + share * 0.5f);
        }
    }
    auto put = [&](const Rect& where, const Rect& from) {
        pictured ? paint.Picture(where, sprite_->texture, from, {}, radius_) : paint.Fill(where, {}, radius_);
    };
    // A full one that starts at 0 needs no cutting and is put like a simple image at the end.
    if (kind_ == Kind::Filled && (fillAmount_ < 1 || fillStart_ > 0)) {
        Vec2 from(0), to(1);
        switch (fillWay_) {
        case FillWay::Right: to.x = fillAmount_; break;
        case FillWay::Left: from.x = 1 - fillAmount_; break;
        case FillWay::Up: to.y = fillAmount_; break;
        case FillWay::Down: from.y = 1 - fillAmount_; break;
        default: return BuildRound(paint, rect, uv);
        }
        // The same cut for place and picture, so the picture is uncovered and not squeezed.
        return put(Part(rect, from, to), Part(uv, from, to));
    }
    // The slices come from the sprite's own area, not from uv, so the crop of cover_ does not
    // reach them.
    if (kind_ == Kind::Sliced && pictured && sprite_->border != Vec4(0)) return BuildSliced(paint, rect);
    if (kind_ == Kind::Tiled && pictured) {
        const Vec2 tile = NativeSize();
        // A tile without size would never advance x or y, hence the test. Tiles start at the lower
        // left, and the last ones are cut: 250 across with tiles of 100 ends in a half tile with
        // half the picture.
        for (float y = 0; tile.x > 0 && tile.y > 0 && y < rect.Height(); y += tile.y) {
            for (float x = 0; x < rect.Width(); x += tile.x) {
                const Vec2 low = rect.min + Vec2(x, y), high = glm::min(low + tile, rect.max);
                put({low, high}, Part(uv, Vec2(0), (high - low) / tile));
            }
        }
        return;
    }
    put(rect, uv);
}

// Wedges from the middle to the edge, from the top on.
void Image::BuildRound(Paint& paint, const Rect& rect, const Rect& uv) const {
    auto onEdge = [](float turn) {                    // 0 to 1, where a line from the middle leaves a square of half size 1
        const float angle = turn * 2 * Pi;
        const Vec2 way(std::sin(angle), std::cos(angle));
        return way / std::max(std::abs(way.x), std::abs(way.y));
    };
    // Going the other way round only mirrors x. Place and uv are both taken from the mirrored
    // point, so the picture itself is not flipped.
    const float side = fillWay_ == FillWay::Clockwise ? 1 : -1;
    std::vector<Vec2> points{onEdge(fillStart_)};
    // The edge is straight between corners, so only corners inside the range need a point: 0 to
    // 0.5 gives 0, 0.125, 0.375 and 0.5, three wedges.
    for (float corner : {0.125f, 0.375f, 0.625f, 0.875f}) if (corner > fillStart_ && corner < fillAmount_) points.push_back(onEdge(corner));
    points.push_back(onEdge(fillAmount_));
    for (size_t i = 1; i < points.size(); ++i) {
        PaintVertex corners[4];
        // The last corner is doubled, which makes a triangle of the quad.
        const Vec2 at[4] = {Vec2(0), points[i - 1], points[i], points[i]};
        for (int k = 0; k < 4; ++k) {
            const Vec2 place = 0.5f + Vec2(at[k].x * side, at[k].y) * 0.5f;
            corners[k].at = rect.min + rect.Size() * place;
            corners[k].uv = uv.min + uv.Size() * place;
        }
        paint.Quad(sprite_ ? sprite_->texture : nullptr, corners);
    }
}
void Image::BuildSliced(Paint& paint, const Rect& rect) const {
    const Vec2 pixels(sprite_->texture->Width(), sprite_->texture->Height());
    const Vec4& border = sprite_->border;
    const float unit = 100 / sprite_->pixelsPerUnit;
    float x[2][4], y[2][4];                           // in the rectangle, in the texture
    auto cut = [&](float (&to)[2][4], int axis, float low, float high) {
        // Borders shrink together when the rectangle is too small for both: 20 and 20 in a room of
        // 30, at unit 1, become 15 each and meet. The small minimum avoids dividing by zero
        // without borders on this axis.
        const float room = rect.Size()[axis], scale = unit * std::min(1.0f, room / std::max((low + high) * unit, 1e-3f));
        const float places[4] = {rect.min[axis], rect.min[axis] + low * scale, rect.max[axis] - high * scale, rect.max[axis]};
        // Texels stay unscaled, so a shrunk border still shows all of its picture.
        const float texels[4] = {
            sprite_->area.min[axis], sprite_->area.min[axis] + low, sprite_->area.max[axis] - high, sprite_->area.max[axis]};
        for (int i = 0; i < 4; ++i) {
            to[0][i] = places[i];
            to[1][i] = texels[i] / pixels[axis];
        }
    };
    // The border holds left, bottom, right, top, in this order.
    cut(x, 0, border.x, border.z);
    cut(y, 1, border.y, border.w);
    for (int j = 0; j < 3; ++j) {
        for (int i = 0; i < 3; ++i)
            paint.Picture(
                {{x[0][i], y[0][j]}, {x[0][i + 1], y[0][j + 1]}}, sprite_->texture, {{x[1][i], y[1][j]}, {x[1][i + 1], y[1][j + 1]}});
    }
}

// ---- RawImage, Drawing ------------------------------------------------------------------------------------------------------
void RawImage::SetTexture(std::shared_ptr<engine::Texture> t) { if (t != texture_) texture_ = std::move(t), Changed(); }
void RawImage::SetArea(Rect a) {
    area_ = {a.min.x, a.min.y, a.max.x, a.max.y};
    Changed();
}
void RawImage::Build(Paint& paint) {
    if (texture_) paint.Picture(Rectangle()->LocalRect(), texture_, Area(), {}, radius_);
    else paint.Fill(Rectangle()->LocalRect(), {}, radius_);
}

void Drawing::Clear() { drawn_.Clear(); Changed(); }
void Drawing::Line(const std::vector<Vec2>& points, float width, engine::Color color, bool closed) {
    drawn_.Line(points, width, color, closed);
    Changed();
}
void Drawing::Arc(Vec2 center, float radius, float width, float from, float to, engine::Color color) {
    drawn_.Arc(center, radius, width, from, to, color);
    Changed();
}
void Drawing::Shape(const std::vector<Vec2>& corners, engine::Color color) { drawn_.Shape(corners, color); Changed(); }

// ---- Icon -----------------------------------------------------------------------------------------------------------------
void Icon::SetName(std::string name) { if (name != icon_) icon_ = std::move(name), Changed(); }
void Icon::Build(Paint& paint) {
    if (icon_.empty()) return;
    const TextStyle style{.font = "Icons", .size = size_, .weight = 400, .lineHeight = 1, .wrap = false};
    const auto layout = LayOut("<sprite name=\"" + icon_ + "\">", style, Vec2(std::numeric_limits<float>::infinity()));
    // A known name gives exactly one glyph. Anything else is reported with the parent's name and
    // nothing is drawn.
    if (layout->glyphs.size() != 1) {
        const std::string place = node->Parent() ? node->Parent()->name + '/' + node->name : node->name;
        return LogWarning("there is no icon \"" + icon_ + "\" for " + place);
    }
    // Icons are drawn in a square that reaches an eighth below the line.
    const Vec2 middle = Rectangle()->LocalRect().Center();
    // The middle of that square is 1/2 - 1/8 = 3/8 of the size above the line, so at size 32 the
    // line lies 12 below the middle of the rectangle. The icon keeps its own colours only while no
    // colour was set on it.
    Write(paint, *layout, {middle.x - layout->size.x / 2, middle.y - layout->lines[0].baseline - size_ * 0.375f}, !HasOwnColor());
}

// ---- Label ----------------------------------------------------------------------------------------------------------------
void Label::TextChanged() {
    // Layout compares nothing but the room, so every other change has to drop the kept layout
    // here.
    layout_ = nullptr;
    Changed();
    engine::Layout::Mark(RectTransform::Of(*node));
}
void Label::SetText(std::string t) { if (t != text) text = std::move(t), TextChanged(); }
void Label::SetStyle(std::string name) { if (name != style_) style_ = std::move(name), TextChanged(); }
void Label::SetFontSize(float s) { if (std::exchange(size_, s) != s) TextChanged(); }
void Label::SetAlign(TextAlign a) { align_ = a; TextChanged(); }
void Label::SetRich(bool on) { if (std::exchange(rich_, on) != on) TextChanged(); }

TextStyle Label::ResolvedStyle() const {
    // The named style comes first and the label's own values go over it; a size or weight of 0 and
    // an unset align or wrap leave it as it is. upper can only be added, never taken away.
    TextStyle s = Look::Text(style_);
    if (size_ > 0) s.size = size_;
    if (weight_ > 0) s.weight = weight_;
    if (align_) s.align = *align_;
    if (wrap_) s.wrap = *wrap_;
    s.rich = rich_;
    s.upper |= upper;
    return s;
}
static Vec2 RoomFor(const TextStyle& style, float width) {
    constexpr float any = std::numeric_limits<float>::infinity();
    return {style.wrap ? width : any, any};
}
float Label::PreferredWidth() const { return std::ceil(engine::PreferredWidth(text, ResolvedStyle())); }
float Label::PreferredHeight(float width) const {
    return text.empty() ? 0 : std::ceil(Arrange({width, std::numeric_limits<float>::infinity()})->size.y);
}
LayoutSizes Label::Sizes(int axis) const {
    // The height depends on the current width, so the width has to be settled before heights are
    // asked for.
    const float preferred = axis ? PreferredHeight(RectTransform::Of(*node).Size().x) : PreferredWidth();
    // else others have to, where there is too little room
    const bool gives = axis || overflow_ != Overflow::Show || minSize_ > 0 || ResolvedStyle().wrap;
    return {gives ? 0 : preferred, preferred, 0};
}

const TextLayout& Label::Layout() const {
    const Vec2 room = RectTransform::Of(*node).Size();
    // Kept per room: a resized rectangle is arranged anew, an unchanged one costs nothing.
    if (layout_ && room_ == room) return *layout_;
    room_ = room;
    layout_ = Arrange(room);
    return *layout_;
}
std::shared_ptr<const TextLayout> Label::Arrange(Vec2 room) const {
    auto shrunk = [&](size_t mostLines) {
        // Steps down by 2 and ends exactly on the minimum: from 30 with a minimum of 25 it tries
        // 30, 28, 26, 25. Without a minimum the first try is returned, fitting or not.
        for (TextStyle s = ResolvedStyle();; s.size = std::max(minSize_, s.size - 2)) {
            // Text that may overflow is laid out without a height limit, so whether it fits is
            // measured from its size below, with one unit of tolerance.
            auto layout = LayOut(text, s, overflow_ == Overflow::Show ? RoomFor(s, room.x) : room, overflow_);
            const bool fits = !layout->cut && layout->lines.size() <= mostLines && layout->size.x <= room.x + 1 &&
                layout->size.y <= room.y + 1;
            if (fits || minSize_ <= 0 || s.size <= minSize_) return std::pair(layout, fits);
        }
    };
    // Fewer lines go before larger letters: one line is tried down to the smallest size, then two,
    // then three. If none fits, the number of lines is left free.
    for (size_t lines = 1; shrinksFirst_ && lines <= 3; ++lines) if (auto [layout, fits] = shrunk(lines); fits) return layout;
    return shrunk(SIZE_MAX).first;
}
Vec2 Label::TextCorner() const {
    const Rect& rect = RectTransform::Of(*node).LocalRect();
    const TextLayout& layout = Layout();
    const TextStyle s = ResolvedStyle();
    // lines are aligned to each other already
    const float left = s.wrap || overflow_ != Overflow::Show ? 0 : rect.Width() - layout.size.x;
    const float height = text.empty() ? s.size * s.lineHeight : layout.size.y;           // where a first letter would stand
    // With 60 to spare, the middle starts 30 below the top edge and the bottom 60. For text taller
    // than the rectangle this is negative, and in the middle it sticks out equally above and
    // below.
    const float above = place_ == TextPlace::Top ? 0 : rect.Height() - height;
    return {rect.min.x + left * (s.align == TextAlign::Left ? 0 : s.align == TextAlign::Center ? 0.5f : 1),
            rect.max.y - above * (place_ == TextPlace::Middle ? 0.5f : 1)};
}
void Label::Build(Paint& paint) { if (!text.empty()) Write(paint, Layout(), TextCorner()); }

}  // namespace engine
