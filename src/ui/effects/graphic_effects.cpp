#include "ui/effects/graphic_effects.h"

namespace game {

COMPONENT(GraphicGradient, PaintEffect)
COMPONENT(SkewedImage, Image)
COMPONENT(DOPulse)
COMPONENT(IntProgressCounter)

static uint32_t Packed(Color c) {
    auto byte = [](float v) { return uint32_t(Clamp01(v) * 255); };
    return byte(c.r) | byte(c.g) << 8 | byte(c.b) << 16 | byte(c.a) << 24;
}

void GraphicGradient::Apply(Paint& paint, const Graphic&) {
    if (paint.vertices.empty()) return;
    int axis = GradientType == Type::Horizontal ? 0 : 1;
    auto [low, high] = std::minmax_element(paint.vertices.begin(), paint.vertices.end(), [&](auto& a, auto& b) { return a.at[axis] < b.at[axis]; });
    float from = low->at[axis], length = high->at[axis] - from;
    for (auto& vertex : paint.vertices) {
        float t = length > 0 ? Clamp01((vertex.at[axis] - from) / length - Offset) : 1;
        vertex.color = Packed(Lerp(EndColor, StartColor, t));
    }
}

void SkewedImage::Build(Paint& paint) {
    Rect r = Rectangle()->LocalRect();
    Vec2 s = SkewVector;
    auto texture = Sprite() ? Sprite()->texture : Texture::White();
    paint.Quad(texture, {{.at = {r.min.x - s.x, r.min.y - s.y}, .uv = {0, 0}}, {.at = {r.min.x + s.x, r.max.y - s.y}, .uv = {0, 1}},
                         {.at = {r.max.x + s.x, r.max.y + s.y}, .uv = {1, 1}}, {.at = {r.max.x - s.x, r.min.y + s.y}, .uv = {1, 0}}});
}

void DOPulse::OnEnable() {
    if (!_target) _target = node;
    _initialScale = _target->LocalScale();
    Animate();
}
void DOPulse::Animate() {
    _sequence = Sequence().Append(Tweens::Scale(_target, _endScale, _duration).SetEase(_easeCurve))
                          .Append(Tweens::Scale(_target, _initialScale, _duration).SetEase(_easeCurve)).Play().SetLoops(-1);
}
void DOPulse::OnDisable() {
    Cleanup();
    if (_target) _target->SetLocalScale(_initialScale);
}

void IntProgressCounter::Refresh() {
    auto label = node->Get<Label>();
    bool counting = _textWhenFull.empty() || _value1 < _value2;
    if (label) label->SetText(counting ? std::to_string(_value1) + _separator + std::to_string(_value2) : _textWhenFull);
}

}  // namespace game
