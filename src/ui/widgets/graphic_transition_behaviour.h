/*
 * Takes a set of targets to the look of a button's state, by colour, scale or sprite. The template
 * holds the loop and the choice by state, while its subclasses say how to read a target's present
 * value and how to go to another. Init has to run while the targets still wear their normal look,
 * because Rest goes back to what it read.
 */
#pragma once
#include "engine/ui_kit.h"

namespace game {

// Shows a button's state on other things than its box. List it in the button's m_transitions.
class GraphicTransitionBehaviour : public Component {
public:
    virtual void Init() = 0;                                             // takes what its targets show now for their normal look
    virtual void Show(Selectable::State state, Animate animate) = 0;
};

// One value of each target for every state.
template<class Target, class V> class StateLooks : public GraphicTransitionBehaviour {
public:
    void Init() override {
        m_normal.clear();
        for (auto& t : m_targets) m_normal.push_back(Now(*t));
    }
    void Show(Selectable::State state, Animate animate) override {
        // If nobody called Init, the first Show reads the normal look itself, before it moves
        // anything.
        if (m_normal.empty()) Init();
        // Tweens of the last state end first, or two of them would pull one target towards
        // different values.
        for (auto& t : m_running) t.Kill();
        m_running.clear();
        for (size_t i = 0; i < m_targets.size(); ++i) {
            // m_normal runs parallel to m_targets, so the targets must not grow after Init. States
            // other than Rest, Pressed and Off take m_highlight.
            const V& goal = state == Selectable::State::Rest ? m_normal[i] : state == Selectable::State::Pressed ? m_press
                            : state == Selectable::State::Off ? m_disabled : m_highlight;
            m_running.push_back(Go(m_targets[i], goal, animate == Animate::Yes ? m_transitionDuration : 0));
        }
    }
protected:
    virtual V Now(const Target& target) const = 0;
    virtual Tween Go(const Ref<Target>& target, const V& goal, float seconds) = 0;
    std::vector<Ref<Target>> m_targets;
    V m_press{}, m_highlight{}, m_disabled{};
    float m_transitionDuration = 0.2f;                                   // seconds
private:
    std::vector<V> m_normal;
    std::vector<Tween> m_running;
};

class ColorTransitionBehaviour : public StateLooks<Graphic, Color> {
    Color Now(const Graphic& target) const override { return target.Color(); }
    Tween Go(const Ref<Graphic>& target, const Color& goal, float seconds) override { return Tweens::Tint(target, goal, seconds); }
    FIELDS(m_targets, m_press, m_highlight, m_disabled, m_transitionDuration)
};

class ScaleTransitionBehaviour : public StateLooks<Node, Vec3> {
public:
    // These are scales to reach, not factors: a target that rests at 2 goes to 0.95 when pressed,
    // not to 1.9.
    ScaleTransitionBehaviour() { m_press = {0.95f, 0.95f, 1}; m_highlight = {0.9f, 0.9f, 1}; m_disabled = Vec3(1); }
private:
    Vec3 Now(const Node& target) const override { return target.LocalScale(); }
    Tween Go(const Ref<Node>& target, const Vec3& goal, float seconds) override { return Tweens::Scale(target, goal, seconds); }
    FIELDS(m_targets, m_press, m_highlight, m_disabled, m_transitionDuration)
};

class SpriteTransitionBehaviour : public StateLooks<Image, std::shared_ptr<Sprite>> {
    std::shared_ptr<Sprite> Now(const Image& target) const override { return target.Sprite(); }
    // A sprite has no values in between, so it changes at once and the duration is ignored.
    Tween Go(const Ref<Image>& target, const std::shared_ptr<Sprite>& goal, float) override { target->SetSprite(goal); return {}; }
    FIELDS(m_targets, m_press, m_highlight, m_disabled)
};

}  // namespace game
