/*
 * Declares ready animations for lists, and the small interfaces from which an animation per
 * element is put together. DynamicLayoutPerElementAnimation finds the parts on its own node and
 * calls them in a fixed order: filters, order, sequencer, then the element animation. A part can
 * be replaced by putting another component with the same interface on the node.
 */
#pragma once
#include "layouts/layout_animation.h"

namespace game {

// All of the list fades at once.
class DynamicLayoutFadeAnimation : public DynamicLayoutAnimation {
public:
    Task<> Play(Ref<DynamicLayout> layout, AdapterRef adapter, DynamicLayoutAnimationMode mode, Token token) override;
private:
    float m_time = 0.2f;
    Curve m_easing = LayoutMotion::Straight();
    FIELDS(m_time, m_easing)
};

// The elements slide to their new places; new ones grow, those that go shrink.
class ConstantTimeReorderAnimation : public DynamicLayoutReorderAnimation {
public:
    Task<> Play(Ref<DynamicLayout> layout, DynamicLayoutReorder elements, Token token) override;
private:
    void UpdateData(const DynamicLayoutReorder& elements, float t) const;
    // At 0 the elements are at their new places in a single step.
    float m_time = 0;
    Curve m_easing = LayoutMotion::Straight();
    FIELDS(m_time, m_easing)
};

// ---- One element after the other ----------------------------------------------------------------------------------------
// DynamicLayoutPerElementAnimation asks the components beside it: which elements, in which order, when, and how.
using DynamicLayoutElements = std::vector<DynamicLayoutCreatedElement>;
// What filters, orders and sequencers learn about the running animation. Element animations get
// only the mode.
struct DynamicLayoutPlay {
    Ref<DynamicLayout> layout;
    AdapterRef adapter;
    DynamicLayoutAnimationMode mode;
};

struct IElementFilter {
    virtual ~IElementFilter() = default;
    // Asked before sorting, once for each created element. False leaves the element out, so it
    // takes up no index and no delay either.
    virtual bool ShouldElementBeAnimated(const DynamicLayoutPlay& play, const DynamicLayoutCreatedElement& element) = 0;
};
struct IElementOrder {
    virtual ~IElementOrder() = default;
    // Sorts in place. The result decides the index that the sequencer and the animation get;
    // without this component, elements go by their position in the list.
    virtual void Sort(const DynamicLayoutPlay& play, DynamicLayoutElements& elements) = 0;
};
struct IElementSequencer {
    virtual ~IElementSequencer() = default;
    // Called once for each play, before the first GetTimeShift: the place to work out what depends
    // on the number of elements.
    virtual void Init(const DynamicLayoutPlay& play, const DynamicLayoutElements& elements) {}
    // The index is the place in the sorted elements, from 0. A result of 0 or less begins without
    // waiting.
    virtual float GetTimeShift(const DynamicLayoutCreatedElement& element, int index) = 0;               // seconds until it begins
};
struct IElementAnimation {
    virtual ~IElementAnimation() = default;
    // Before anything moves.
    virtual void Init(DynamicLayoutAnimationMode mode, const DynamicLayoutCreatedElement& element, int index) {}
    // Begins after the time shift, while Init has run before it. The list's animation ends only
    // when this task has ended for each element.
    virtual Task<> Play(DynamicLayoutAnimationMode mode, DynamicLayoutCreatedElement element, int index, Token token) = 0;
};

// Needs an IElementAnimation beside it, else nothing plays. Filters can be several; of the other
// parts one is used.
class DynamicLayoutPerElementAnimation : public DynamicLayoutAnimation {
public:
    Task<> Play(Ref<DynamicLayout> layout, AdapterRef adapter, DynamicLayoutAnimationMode mode, Token token) override;
private:
    static Task<> DoPlay(Ref<IElementAnimation> animation, float shift, DynamicLayoutAnimationMode mode,
                         DynamicLayoutCreatedElement element, int index, Token token);
};

class LinearSequencer : public Component, public IElementSequencer {
public:
    // With a first delay of 0.5 and 0.1 between elements, the one with index 3 begins after 0.8
    // seconds.
    float GetTimeShift(const DynamicLayoutCreatedElement&, int i) override { return m_initialDelay + m_delayBetweenElements * float(i); }
private:
    float m_initialDelay = 0, m_delayBetweenElements = 0.1f;
    FIELDS(m_initialDelay, m_delayBetweenElements)
};
// Init makes an element transparent only for Show; for Hide it has to stay visible until its turn.
// After hiding, the alpha is left at 0, and DynamicLayoutPerElementAnimation sets it back to 1
// once all have ended.
class PerItemFadeAnimation : public Component, public IElementAnimation {
public:
    void Init(DynamicLayoutAnimationMode mode, const DynamicLayoutCreatedElement& element, int index) override;
    Task<> Play(DynamicLayoutAnimationMode mode, DynamicLayoutCreatedElement element, int index, Token token) override;
private:
    float m_time = 0.2f;
    Curve m_easing = LayoutMotion::Straight();
    FIELDS(m_time, m_easing)
};
class WorldPositionOrder : public Component, public IElementOrder {                      // from the left, or from above
public:
    INNER_ENUM(Axis, X, Y)
    void Sort(const DynamicLayoutPlay& play, DynamicLayoutElements& elements) override;
private:
    Axis m_axis = Axis::X;
    // From the right, or from below.
    bool m_reverse = false;
    FIELDS(m_axis, m_reverse)
};

}  // namespace game
