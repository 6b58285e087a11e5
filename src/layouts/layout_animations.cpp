/*
 * Plays the showing, hiding and reordering of lists. Whole lists and single elements fade through
 * the same Fade, which drives the alpha of a CanvasGroup; reordering moves or scales views from a
 * copy of the elements. The animation per element first filters and sorts the views, then starts a
 * task for each with its own delay, and ends when all of them have ended.
 */
#include "layouts/layout_animations.h"

#include "layouts/dynamic_layout.h"

namespace game {

COMPONENT(DynamicLayoutFadeAnimation, DynamicLayoutAnimation)
COMPONENT(ConstantTimeReorderAnimation, DynamicLayoutReorderAnimation)
COMPONENT(DynamicLayoutPerElementAnimation, DynamicLayoutAnimation)
COMPONENT(LinearSequencer)
COMPONENT(PerItemFadeAnimation)
COMPONENT(WorldPositionOrder)

using Mode = DynamicLayoutAnimationMode;

static Task<> Fade(Ref<CanvasGroup> group, Mode mode, float seconds, Curve easing, Token token) {
    const float from = mode == Mode::Show ? 0 : 1;
    // Show goes from 0 to 1, Hide from 1 to 0. The clamp holds curves that overshoot within that
    // range, and the group is checked at each step because it may vanish while the fade runs.
    return LayoutMotion::Run(seconds, easing, token, [=](float t) { if (group) group->SetAlpha(Lerp(from, 1 - from, Clamp01(t))); });
}
Task<> DynamicLayoutFadeAnimation::Play(Ref<DynamicLayout> layout, AdapterRef, Mode mode, Token token) {
    return Fade(&layout->node->GetOrAdd<CanvasGroup>(), mode, m_time, m_easing, token);
}

// ---- Changing places ----------------------------------------------------------------------------------------------------
Task<> ConstantTimeReorderAnimation::Play(Ref<DynamicLayout>, DynamicLayoutReorder elements, Token token) {
    // The step keeps its own copy of the elements, as it is called long after Play has returned.
    return LayoutMotion::Run(m_time, m_easing, token, [this, pin = Pin(this), elements](float t) { UpdateData(elements, t); });
}
void ConstantTimeReorderAnimation::UpdateData(const DynamicLayoutReorder& elements, float t) const {
    for (auto& e : elements) {
        if (!e.uiRect) continue;
        const Vec2 from = GetAnchoredPosition(e.originalRect, *e.uiRect), to = GetAnchoredPosition(e.targetRect, *e.uiRect);
        // Elements that stay only move; the others only change their scale. On a straight curve at
        // a quarter of the time, a new one has scale 0.25 and one that goes 0.75.
        if (e.type == e.Normal) e.uiRect->SetAnchoredPosition(Lerp(from, to, Clamp01(t)));
        else e.uiRect->node->SetLocalScale(Vec3(Clamp01(m_easing.Evaluate(e.type == e.Added ? t : 1 - t))));
    }
}

// ---- One element after the other ----------------------------------------------------------------------------------------
Task<> DynamicLayoutPerElementAnimation::Play(Ref<DynamicLayout> layout, AdapterRef adapter, Mode mode, Token token) {
    if (mode == Mode::Show) {                         // its elements come in this frame; nobody sees them yet
        auto& group = layout->node->GetOrAdd<CanvasGroup>();
        group.SetAlpha(0);
        co_await LayoutMotion::WaitFrame(token);
        group.SetAlpha(1);
    }
    const auto animation = node->Get<IElementAnimation>();
    if (!animation) co_return;
    const DynamicLayoutPlay play{layout, adapter, mode};
    DynamicLayoutElements elements;
    const auto filters = node->GetAll<IElementFilter>();
    // An element has to pass each filter; with no filters they all take part.
    for (auto& e : layout->CreatedElements())
        if (std::ranges::all_of(filters, [&](auto& f) { return f->ShouldElementBeAnimated(play, e); })) elements.push_back(e);
    if (auto order = node->Get<IElementOrder>()) order->Sort(play, elements);
    else std::ranges::sort(elements, {}, &DynamicLayoutCreatedElement::position);
    // Without a sequencer all elements begin at once.
    const auto sequencer = node->Get<IElementSequencer>();
    // After filtering and sorting, so the sequencer sees just the elements that will play, in the
    // order they will play.
    if (sequencer) sequencer->Init(play, elements);

    std::vector<Task<>> tasks;
    for (int i = 0; i < int(elements.size()); ++i) {
        const auto& element = elements[size_t(i)];
        // The index counts the elements that play, not places in the list: if positions 7, 8 and 9
        // are on screen, they get 0, 1 and 2, so the first one doesn't wait for those scrolled
        // away.
        tasks.push_back(DoPlay(animation, sequencer ? sequencer->GetTimeShift(element, i) : 0, mode, element, i, token));
    }
    co_await LayoutMotion::All(std::move(tasks));
    // Hidden ones serve again with the next adapter.
    if (mode == Mode::Hide) for (auto& e : elements) if (e.uiRect) e.uiRect->node->GetOrAdd<CanvasGroup>().SetAlpha(1);
}
// A task that goes on over several frames, so it takes the element by value; a reference could
// outlive what it refers to.
Task<> DynamicLayoutPerElementAnimation::DoPlay(Ref<IElementAnimation> animation, float shift, Mode mode,
                                                DynamicLayoutCreatedElement element, int index, Token token) {
    // Before the wait: an element that is to fade in has to be transparent already while it waits
    // for its turn.
    animation->Init(mode, element, index);
    co_await LayoutMotion::Wait(shift, token);
    co_await animation->Play(mode, element, index, token);
}

void PerItemFadeAnimation::Init(Mode mode, const DynamicLayoutCreatedElement& element, int) {
    if (mode == Mode::Show && element.uiRect) element.uiRect->node->GetOrAdd<CanvasGroup>().SetAlpha(0);
}
Task<> PerItemFadeAnimation::Play(Mode mode, DynamicLayoutCreatedElement element, int, Token token) {
    // Without a view the fade still takes its time, but changes nothing.
    return Fade(element.uiRect ? &element.uiRect->node->GetOrAdd<CanvasGroup>() : nullptr, mode, m_time, m_easing, token);
}
void WorldPositionOrder::Sort(const DynamicLayoutPlay&, DynamicLayoutElements& elements) {
    std::ranges::stable_sort(elements, {}, [this](const DynamicLayoutCreatedElement& e) {
        const Vec3 at = e.uiRect->node->Position();
        // World y points up, so it is negated to put the upper ones first: heights 300 and 100
        // become -300 and -100. Reversing flips the sign rather than the sorted list, so elements
        // at the same place keep their order.
        return (m_axis == Axis::X ? at.x : -at.y) * (m_reverse ? -1.0f : 1.0f);
    });
}

}  // namespace game
