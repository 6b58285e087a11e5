#pragma once
#include "ui/animators/value_animator.h"

// Animators that only count: a value for whoever listens, or a number on a label.
namespace game {

template<class T> class PublishingAnimator : public ValueAnimator<T> {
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

template<class T> class NumberTextAnimator : public ValueAnimator<T> {
public:
    const Ref<Label>& textComponent() const { return m_text; }
    void SetFormattingFunc(std::function<std::string(T)> format) { FormattingFunc = std::move(format); }     // "+{0}", "12 pts"
protected:
    virtual std::string DefaultFormattingFunc(T value) const = 0;
    void OnAnimationStart() override {}
    void Apply(const T& value) override { if (m_text) m_text->SetText(FormattingFunc ? FormattingFunc(value) : DefaultFormattingFunc(value)); }
    Ref<Label> m_text;
    std::function<std::string(T)> FormattingFunc;
};
class FloatTextAnimator : public NumberTextAnimator<float> {
protected:
    std::string DefaultFormattingFunc(float value) const override { return Format(Culture::Device(), "{0:N1}", value); }
    FIELDS(m_text, m_starting, m_target)
};
class IntTextAnimator : public NumberTextAnimator<int> {
protected:
    std::string DefaultFormattingFunc(int value) const override { return std::to_string(value); }
    void OnAnimationUpdate(float progress) override { Apply(RoundToInt(float(m_starting) + float(m_target - m_starting) * Clamp01(progress))); }
    FIELDS(m_text, m_starting, m_target)
};

}  // namespace game
