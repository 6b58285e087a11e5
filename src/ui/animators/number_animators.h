#pragma once
#include "engine/ui_kit.h"
#include "ui/animators/value_animator.h"

// Animators that only count: a value for whoever listens, or a number on a label.
namespace game {

template<class T> class PublishingAnimator : public CurvedAnimator<T> {
public:
    Event<T> ValueChanged;
protected:
    void OnAnimationStart() override {}                                  // the first step tells the first value
    void Apply(const T& value) override { ValueChanged(value); }
};
class FloatAnimator : public PublishingAnimator<float> {
public:
    FloatAnimator() { m_target = 1; }
private:
    FIELDS(m_starting, m_target)
};
class Vector2Animator : public PublishingAnimator<Vec2> { FIELDS(m_starting, m_target) };

// A page may dress the number, "+12 pts", with a formatting function of its own. Set it after the component was created: then it gets
// the default one.
template<class T> class NumberTextAnimator : public ValueAnimator<T> {
public:
    const Ref<Label>& textComponent() const { return m_text; }
    void SetFormattingFunc(std::function<std::string(T)> format) { FormattingFunc = std::move(format); }
protected:
    virtual std::string DefaultFormattingFunc(T value) const = 0;
    void OnCreate() override { FormattingFunc = [this](T value) { return DefaultFormattingFunc(value); }; }
    void OnAnimationStart() override {}                                  // shows what it showed until the first step
    void Apply(const T& value) override { m_text->SetText(FormattingFunc(value)); }
    Ref<Label> m_text;
    std::function<std::string(T)> FormattingFunc;
};
class FloatTextAnimator : public NumberTextAnimator<float> {             // 1,234.6
protected:
    std::string DefaultFormattingFunc(float value) const override;
    FIELDS(m_text, m_starting, m_target)
};
class IntTextAnimator : public NumberTextAnimator<int> {
protected:
    std::string DefaultFormattingFunc(int value) const override;
    void OnAnimationUpdate(float progress) override;
    FIELDS(m_text, m_starting, m_target)
};

}  // namespace game
