#include "ui/widgets/graphic_transition_behaviour.h"

namespace game {

COMPONENT(ColorTransitionBehaviour)
COMPONENT(ScaleTransitionBehaviour)
COMPONENT(SpriteTransitionBehaviour)

template<class V>
static const V& ForState(Selectable::State state, const V& normal, const V& highlight, const V& press, const V& disabled) {
    switch (state) {
    case Selectable::State::Rest: return normal;
    case Selectable::State::Pressed: return press;
    case Selectable::State::Off: return disabled;
    default: return highlight;
    }
}

void ColorTransitionBehaviour::Init() {
    m_normalColors.clear();
    for (auto& t : m_targets) m_normalColors.push_back(t->Color());
}
void ColorTransitionBehaviour::Show(Selectable::State state, bool animate) {
    if (m_normalColors.empty()) Init();
    for (auto& t : m_running) t.Kill();
    m_running.clear();
    for (size_t i = 0; i < m_targets.size(); ++i) {
        Color goal = ForState(state, m_normalColors[i], m_highLightColor, m_pressColor, m_disabledNormalColor);
        m_running.push_back(Tweens::Tint(m_targets[i], goal, animate ? m_transitionDuration : 0).SetEase(Ease::Linear));
    }
}

void ScaleTransitionBehaviour::Init() {
    m_normalScale.clear();
    for (auto& t : m_targets) m_normalScale.push_back(Vec2(t->node->LocalScale()));
}
void ScaleTransitionBehaviour::Show(Selectable::State state, bool animate) {
    if (m_normalScale.empty()) Init();
    for (auto& t : m_running) t.Kill();
    m_running.clear();
    for (size_t i = 0; i < m_targets.size(); ++i) {
        Vec2 goal = ForState(state, m_normalScale[i], m_highlightScale, m_pressScale, m_disabledNormalScale);
        m_running.push_back(Tweens::Scale(m_targets[i]->node, Vec3(goal, 1), animate ? m_transitionDuration : 0).SetEase(Ease::Linear));
    }
}

void SpriteTransitionBehaviour::Init() {
    m_normalSprite.clear();
    for (auto& t : m_targets) m_normalSprite.push_back(t->Sprite());
}
void SpriteTransitionBehaviour::Show(Selectable::State state, bool) {
    if (m_normalSprite.empty()) Init();
    for (size_t i = 0; i < m_targets.size(); ++i)
        m_targets[i]->SetSprite(ForState(state, m_normalSprite[i], m_highlightSprite, m_pressSprite, m_disabledNormalSprite));
}

}  // namespace game
