#include "ui/effects/graphic_effects.h"

namespace game {

COMPONENT(GraphicGradient, GradientEffect)
COMPONENT(SkewedImage, Image)
COMPONENT(DOPulse)
COMPONENT(UIWidgetSimpleFadeIn)
COMPONENT(IntProgressCounter)

void GraphicGradient::OnCreate() {
    SetStyle({.kind = GradientType == Type::Vertical ? Kind::Vertical : Kind::Horizontal, .offset = Offset,
              .gradient = {.colorKeys = {{EndColor, 0}, {StartColor, 1}}}});
}

void SkewedImage::Build(Paint& paint) {
    const Rect r = Rectangle()->LocalRect();
    const Vec2 s = SkewVector;
    Vec2 low(0), high(1);                                                // of the sprite in its texture
    if (auto& picture = Sprite()) {
        const Vec2 size(picture->texture->Width(), picture->texture->Height());
        low = picture->area.min / size;
        high = picture->area.max / size;
    }
    paint.Quad(Sprite() ? Sprite()->texture : nullptr,
               {{.at = {r.min.x - s.x, r.min.y - s.y}, .uv = low}, {.at = {r.min.x + s.x, r.max.y - s.y}, .uv = {low.x, high.y}},
                {.at = {r.max.x + s.x, r.max.y + s.y}, .uv = high}, {.at = {r.max.x - s.x, r.min.y + s.y}, .uv = {high.x, low.y}}});
}

void UIWidgetSimpleFadeIn::OnEnable() {
    if (widget) widget->SetColor(from);
    start = float(Time::now);
}
void UIWidgetSimpleFadeIn::OnUpdate() {
    if (start <= 0) return;
    const float share = TimeToFade > 0 ? Clamp01(float(Time::now - start) / TimeToFade) : 1;
    if (widget) widget->SetColor(Lerp(from, to, share));
    if (share >= 1) start = 0;
}

void DOPulse::OnEnable() {
    if (!m_target) m_target = node;
    m_initialScale = m_target->LocalScale();
    Animate();
}
void DOPulse::Animate() {
    m_sequence = Sequence().Append(Tweens::Scale(m_target, m_endScale, m_duration).SetEase(m_easeCurve))
                          .Append(Tweens::Scale(m_target, m_initialScale, m_duration).SetEase(m_easeCurve)).Play().SetLoops(-1);
}
void DOPulse::OnDisable() {
    Cleanup();
    if (m_target) m_target->SetLocalScale(m_initialScale);
}

void IntProgressCounter::Refresh() {
    const bool counting = m_textWhenFull.empty() || m_value1 < m_value2;
    CounterLabel()->SetText(counting ? Format("{0}{1}{2}", m_value1, m_separator, m_value2) : m_textWhenFull);
}

}  // namespace game
