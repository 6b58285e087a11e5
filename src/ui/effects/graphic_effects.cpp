/*
 * Draws and animates small decorations: gradients, skewed images, particles on a canvas, scale and
 * fade effects, and a counter text. Most set themselves up when created or enabled and then run on
 * tweens or OnUpdate. The particle graphic simulates its system itself, turns each particle into a
 * quad, and switches itself off when the last one has gone. The scaling effects keep the scale
 * found on enabling and put it back on disabling.
 */
#include "ui/effects/graphic_effects.h"

namespace game {

COMPONENT(GraphicGradient, GradientEffect)
COMPONENT(SkewedImage, Image)
COMPONENT(UIParticleSystem, Graphic)
COMPONENT(ParticleSystemScalingModer)
COMPONENT(DOPulse)
COMPONENT(DOEnlargeOnPointer)
COMPONENT(UIWidgetSimpleFadeIn)
COMPONENT(IntProgressCounter)

void GraphicGradient::OnCreate() {
    SetStyle({.kind = m_GradientType == Type::Vertical ? Kind::Vertical : Kind::Horizontal, .offset = m_Offset,
              .gradient = {.colorKeys = {{m_EndColor, 0}, {m_StartColor, 1}}}});
}

// Opposite edges move opposite ways, so the lean is twice the vector: with (10, 0) a box from 0 to
// 100 has its bottom from -10 to 90 and its top from 10 to 110.
void SkewedImage::Build(Paint& paint) {
    const Rect r = Rectangle()->LocalRect();
    const Vec2 s = m_SkewVector;
    Vec2 low(0), high(1);                                                // of the sprite in its texture
    if (auto& picture = Sprite()) {
        const Vec2 size(picture->texture->Width(), picture->texture->Height());
        // Pixels to shares of the texture: 64 to 128 in a width of 256 becomes 0.25 to 0.5.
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
    // A time of zero or less shows the final colour at once instead of dividing by it; with 0.75
    // seconds, 0.3 seconds give 0.4.
    const float share = TimeToFade > 0 ? Clamp01(float(Time::now - start) / TimeToFade) : 1;
    if (widget) widget->SetColor(Lerp(from, to, share));
    if (share >= 1) start = 0;
}

// ---- Particles ----------------------------------------------------------------------------------------------------------------------
bool UIParticleSystem::Initialize() {
    // The search is made once; a later call keeps the system and only hides and disables again.
    if (!m_particleSystem) {
        m_particleSystem = node->Get<ParticleSystem>();
        if (!m_particleSystem) return false;
        m_particleSystem->scaling = ParticleSystem::Scaling::Local;
        if (auto& material = m_particleSystem->material; material && !m_particleTexture)
            if (auto main = material->textures.find("_MainTex"); main != material->textures.end()) m_particleTexture = main->second;
    }
    m_particleSystem->visible = false;                                   // to the cameras
    // The system is stepped by OnUpdate from here on, which runs only while this graphic is
    // enabled.
    m_particleSystem->byHand = true;
    SetEnabled(false);
    return true;
}
void UIParticleSystem::OnCreate() {
    Graphic::OnCreate();
    if (!Initialize()) SetEnabled(false);
}
void UIParticleSystem::Play() {
    if (!m_particleSystem) return;
    SetEnabled(true);
    m_particleSystem->Stop();
    m_particleSystem->Play();
}
void UIParticleSystem::Stop() {
    if (m_particleSystem) m_particleSystem->Stop();
    SetEnabled(false);
    m_CheckParticlesAlive = false;
}
void UIParticleSystem::OnUpdate() {
    m_particleSystem->Simulate(Time::unscaledDt);
    Changed();
    // The flag waits for the first particle, so a system that has not emitted yet is not taken for
    // one that is over.
    if (m_particleSystem->Count() > 0) m_CheckParticlesAlive = true;
    else if (std::exchange(m_CheckParticlesAlive, false)) SetEnabled(false);
}

void UIParticleSystem::Build(Paint& paint) {
    const ParticleSystem& system = *m_particleSystem;
    auto texture = m_particleTexture ? m_particleTexture : m_particleSprite ? m_particleSprite->texture : nullptr;
    Rect whole{{0, 0}, {1, 1}};
    if (!m_particleTexture && m_particleSprite) {
        const Vec2 size(texture->Width(), texture->Height());
        // A sprite may be only a part of its texture, and a particle's picture is a part of that:
        // 0 to 0.5 within 0.5 to 1 gives 0.5 to 0.75.
        whole = {m_particleSprite->area.min / size, m_particleSprite->area.max / size};
    }
    // Local particles are already in the space of this node; others are brought there from the
    // world.
    const Mat4 fromWorld = system.local ? Mat4(1) : glm::inverse(node->ToWorld());
    const float shrink = system.scaling == ParticleSystem::Scaling::Shape ? 1 / node->GetAbove<Canvas>()->Root().ScaleFactor() : 1;
    for (auto& particle : system.Particles()) {
        const auto look = system.LookOf(particle);
        const Vec2 at = Vec2(fromWorld * Vec4(particle.at, 1)) * shrink;
        // Half the width along the turn, and the same length at a right angle to it: size 10
        // without a turn puts the corners 5 units out on both axes.
        const Vec2 right = Vec2(std::cos(look.turn), std::sin(look.turn)) * (look.size * 0.5f), up(-right.y, right.x);
        const Vec2 low = whole.min + look.picture.min * whole.Size(), high = whole.min + look.picture.max * whole.Size();
        const uint32_t color = look.color.Bytes();
        paint.Quad(texture,
            {{.at = at - right - up, .uv = low, .color = color}, {.at = at - right + up, .uv = {low.x, high.y}, .color = color},
                {.at = at + right + up, .uv = high, .color = color}, {.at = at + right - up, .uv = {high.x, low.y}, .color = color}});
    }
}

void ParticleSystemScalingModer::Refresh() { if (auto system = node->Get<ParticleSystem>()) system->scaling = scalingMode; }

// ---- Others -------------------------------------------------------------------------------------------------------------------------
void DOPulse::OnEnable() {
    if (!m_target) m_target = node;
    // Read before the tween starts, since both the way back and OnDisable need the resting scale.
    m_initialScale = m_target->LocalScale();
    Animate();
}
// There and back are two tweens, so one beat lasts twice m_duration.
void DOPulse::Animate() {
    m_sequence = Sequence().Append(Tweens::Scale(m_target, m_endScale, m_duration).SetEase(m_easeCurve))
                          .Append(Tweens::Scale(m_target, m_initialScale, m_duration).SetEase(m_easeCurve)).Play().SetLoops(-1);
}
void DOPulse::OnDisable() {
    Cleanup();
    if (m_target) m_target->SetLocalScale(m_initialScale);
}

void DOEnlargeOnPointer::OnPointerEnter(PointerEvent&) {
    // Two tweens at once would pull the scale in different directions.
    m_tween.Kill();
    m_tween = Tweens::Scale(node, m_enlargeScale, m_duration);
    node->SetLast();
}
void DOEnlargeOnPointer::OnPointerExit(PointerEvent&) {
    m_tween.Kill();
    m_tween = Tweens::Scale(node, m_initialScale, m_duration);
}
void DOEnlargeOnPointer::OnDisable() {
    m_tween.Kill();
    // At once, or the next OnEnable would take a half-grown scale for the normal one.
    node->SetLocalScale(m_initialScale);
}

void IntProgressCounter::Refresh() {
    // Full also when both are zero: with the default texts 3 of 10 gives "3/10", and 0 of 0 gives
    // "100%".
    const bool counting = m_textWhenFull.empty() || m_value1 < m_value2;
    CounterLabel()->SetText(counting ? Format("{0}{1}{2}", m_value1, m_separator, m_value2) : m_textWhenFull);
}

}  // namespace game
