#pragma once
#include "engine/ui_kit.h"

// Small effects that templates put on their graphics.
namespace game {

// Colours a graphic from one edge to the other.
class GraphicGradient : public GradientEffect {
public:
    INNER_ENUM(Type, Vertical, Horizontal)
protected:
    void OnCreate() override;
private:
    Type m_GradientType = Type::Vertical;
    float m_Offset = 0;                                                  // moves the blend towards the start's edge, 0 to 1
    Color m_StartColor, m_EndColor{0, 0, 0};                             // the start is at the top, or at the right
    FIELDS(m_GradientType, m_Offset, m_StartColor, m_EndColor)
};

// An image drawn askew.
class SkewedImage : public Image {
protected:
    void Build(Paint& paint) override;
private:
    Vec2 m_SkewVector{0};                                                // units: the top edge to the right, the right edge up
    FIELDS(m_SkewVector)
};

// Particles on a page: draws those of the ParticleSystem beside it, on top of the page and also while the game is paused. Not seen until
// it is played.
class UIParticleSystem : public Graphic {
public:
    bool Initialize();                                                   // false without a particle system
    void Play();                                                         // from the beginning
    void Stop();
protected:
    void OnCreate() override;
    void OnUpdate() override;
    void Build(Paint& paint) override;
private:
    std::shared_ptr<Texture> m_particleTexture;                          // else the sprite's, or that of the system's material
    std::shared_ptr<Sprite> m_particleSprite;
    Ref<ParticleSystem> m_particleSystem;
    bool m_CheckParticlesAlive = false;                                  // some are in the air: once they have gone, it is over
    FIELDS(m_particleTexture, m_particleSprite)
    METHODS(Play, Stop)
};

// Says whose scale the particles beside it follow.
class ParticleSystemScalingModer : public Component {
public:
    ParticleSystem::Scaling scalingMode = ParticleSystem::Scaling::Hierarchy;
    void Refresh();
protected:
    void OnCreate() override { Refresh(); }
    FIELDS(scalingMode)
};

// Swells and shrinks without end while it is enabled.
class DOPulse : public Component {
public:
    void Animate();
    void Cleanup() { m_sequence.Kill(); }
protected:
    void OnEnable() override;
    void OnDisable() override;
private:
    Ref<Node> m_target;                                                   // its own node when none is named
    Vec3 m_endScale{1}, m_initialScale{1};
    float m_duration = 1;                                                 // seconds one way
    Curve m_easeCurve = Curve::EaseInOut(0, 0, 1, 1);
    Tween m_sequence;
    FIELDS(m_target, m_endScale, m_duration, m_easeCurve)
};

// Grows while the mouse is on it, and lies on top then.
class DOEnlargeOnPointer : public Component, public IPointerEnter, public IPointerExit {
public:
    void OnPointerEnter(PointerEvent&) override;
    void OnPointerExit(PointerEvent&) override;
protected:
    void OnEnable() override { m_initialScale = node->LocalScale(); }
    void OnDisable() override;
private:
    Vec3 m_enlargeScale{1.1f}, m_initialScale{1};
    float m_duration = 0.14f;                                             // seconds
    Tween m_tween;
    FIELDS(m_enlargeScale, m_duration)
};

// Appears softly each time it is enabled.
class UIWidgetSimpleFadeIn : public Component {
public:
    Ref<Graphic> widget;
    float start = 0;                                                     // game time; 0: it is all there
    Color from{1, 1, 1, 0}, to{1, 1, 1, 1};
    float TimeToFade = 0.75f;                                            // seconds
    FIELDS(from, to, TimeToFade)
protected:
    void OnCreate() override { widget = node->Get<Graphic>(); }
    void OnEnable() override;
    void OnUpdate() override;
};

// "3/10" on the label beside it, and another text once all is there.
class IntProgressCounter : public Component {
public:
    Ref<Label> CounterLabel() const { return node->Get<Label>(); }
    int Value1() const { return m_value1; }
    int Value2() const { return m_value2; }
    void SetValue1(int value) { m_value1 = value; Refresh(); }
    void SetValue2(int value) { m_value2 = value; Refresh(); }
    void Set(int value1, int value2) { m_value1 = value1, m_value2 = value2, Refresh(); }
    void Refresh();
private:
    std::string m_separator = "/", m_textWhenFull = "100%";                // without a text for it the numbers stay
    int m_value1 = 0, m_value2 = 0;
    FIELDS(m_separator, m_textWhenFull, m_value1, m_value2)
};

}  // namespace game
