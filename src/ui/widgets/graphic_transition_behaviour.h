#pragma once
#include "engine/engine.h"

namespace game {

// Shows a button's state on other things than its box. List it in the button's m_transitions.
class GraphicTransitionBehaviour : public Component {
public:
    virtual void Init() = 0;                                             // takes what its targets show now for their normal look
    virtual void Show(Selectable::State state, bool animate) = 0;
};

class ColorTransitionBehaviour : public GraphicTransitionBehaviour {
public:
    void Init() override;
    void Show(Selectable::State state, bool animate) override;
private:
    std::vector<Ref<Graphic>> m_targets;
    Color m_pressColor{0, 1, 0}, m_highLightColor, m_disabledNormalColor{0, 0, 0};
    float m_transitionDuration = 0.2f;                                   // seconds
    std::vector<Color> m_normalColors;
    std::vector<Tween> m_running;
    FIELDS(m_targets, m_pressColor, m_highLightColor, m_disabledNormalColor, m_transitionDuration)
};

class ScaleTransitionBehaviour : public GraphicTransitionBehaviour {
public:
    void Init() override;
    void Show(Selectable::State state, bool animate) override;
private:
    std::vector<Ref<RectTransform>> m_targets;
    Vec2 m_pressScale{0.95f}, m_highlightScale{0.9f}, m_disabledNormalScale{0};
    float m_transitionDuration = 0.2f;
    std::vector<Vec2> m_normalScale;
    std::vector<Tween> m_running;
    FIELDS(m_targets, m_pressScale, m_highlightScale, m_disabledNormalScale, m_transitionDuration)
};

class SpriteTransitionBehaviour : public GraphicTransitionBehaviour {
public:
    void Init() override;
    void Show(Selectable::State state, bool animate) override;
private:
    std::vector<Ref<Image>> m_targets;
    std::shared_ptr<Sprite> m_pressSprite, m_highlightSprite, m_disabledNormalSprite;
    std::vector<std::shared_ptr<Sprite>> m_normalSprite;
    FIELDS(m_targets, m_pressSprite, m_highlightSprite, m_disabledNormalSprite)
};

}  // namespace game
