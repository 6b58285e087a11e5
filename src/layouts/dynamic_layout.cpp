/*
 * Swaps and reorders what a list shows, with at most one animation state at a time. Setup stores
 * an adapter as waiting, and ApplyAdapter makes it the shown one, after a hide animation if there
 * is one. Changes of order from the newest adapter are gathered until no animation runs and are
 * then played as one. Each animation passes through Enter and Ended, and after a show or reorder
 * TryPlayNextAnimation takes up what has come in meanwhile.
 */
#include "layouts/dynamic_layout.h"

namespace game {

COMPONENT(DynamicLayout)

// ---- What shows -----------------------------------------------------------------------------------------------------------
void DynamicLayout::Setup(const AdapterRef& adapter) {
    // The new adapter is read in its latest state, so an order gathered from the old one no longer
    // applies.
    m_newOrderToAnimate = {};
    // Newest() depends on m_adapterToApply, so the old listener has to be removed before that is
    // assigned.
    if (auto old = Newest()) old->reordered.Remove(this, &DynamicLayout::OnOrderedChanged);
    m_adapterToApply = adapter;
    if (auto now = Newest()) now->reordered.Add(this, &DynamicLayout::OnOrderedChanged);
    if (m_animationState != AnimationState::None) return;                // its turn comes when that has ended
    if (animations.hideAnimation && m_adapter && m_adapter->Count() > 0) PlayHideAnimation();
    else ApplyAdapter();
}
void DynamicLayout::ApplyAdapter() {
    // Extensions are joined to the cache when it is new, or when they were taken off it below.
    // With a cache but no old adapter they are still on it and mustn't be added twice.
    const bool anew = m_adapter || !m_cache;
    if (m_adapter) {
        BeforeAdapterChanged();
        for (auto& e : m_extensions) if (e) m_cache->RemoveExtension(*e);
        m_cache->Clear();
    }
    // A waiting null empties the list. The exchange also clears the wait, so TryPlayNextAnimation
    // doesn't apply the same adapter again.
    m_adapter = std::exchange(m_adapterToApply, {}).value_or(nullptr);
    if (!m_cache) m_cache.emplace(UiRect());
    if (m_adapter) m_cache->Setup(m_adapter);
    if (anew) for (auto& e : m_extensions) if (e) m_cache->AddExtension(*e);
    // A list that isn't running takes its views later, in OnEnable.
    m_needAdapterChangedAfterEnable = m_adapter && !Running();
    if (m_adapter && Running()) OnAdapterChanged();
    m_cache->NotifyAdapterApplied(m_adapter);
    // While a reorder runs the state isn't None, so applying the adapter there starts no show
    // animation.
    if (animations.showAnimation && m_animationState == AnimationState::None) PlayShowAnimation();
}
void DynamicLayout::OnEnable() {
    if (!std::exchange(m_needAdapterChangedAfterEnable, false)) return;
    // Those beside it wake after it, but the rows are measured now.
    for (auto& each : node->GetAll<DynamicLayoutExtension>()) if (each->Enabled() && each->Layout() == this) AddExtension(*each);
    OnAdapterChanged();
}
void DynamicLayout::OnDestroy() { m_animationCancellation.Cancel(); }

void DynamicLayout::Rebuild() {
    m_needRebuild = false;
    if (m_adapter) Setup(m_adapter);
}
bool DynamicLayout::TryGetCreateElement(int position, DynamicLayoutCreatedElement& element) const {
    element = {};
    for (auto& e : CreatedElements()) if (e.position == position) return element = e, true;
    return false;
}
void DynamicLayout::SetupSize(int axis, float size) {
    m_sizes[axis] = {size, size, size};
    Layout::Mark(UiRect());
}

void DynamicLayout::AddExtension(DynamicLayoutExtension& extension) {
    if (std::ranges::find(m_extensions, &extension) != m_extensions.end()) return;
    m_extensions.emplace_back(&extension);
    extension.OnAttach(*this);
    if (m_cache) m_cache->AddExtension(extension);
}
void DynamicLayout::RemoveExtension(DynamicLayoutExtension& extension) {
    // Nothing erased means it wasn't attached, so it gets no OnDetach.
    if (!std::erase(m_extensions, &extension)) return;
    if (m_cache) m_cache->RemoveExtension(extension);
    extension.OnDetach(*this);
}

// ---- How it comes and goes ------------------------------------------------------------------------------------------------
Token DynamicLayout::Enter(AnimationState state) {
    // Stops the animation that holds the previous token; the next one gets a fresh token.
    m_animationCancellation.Cancel();
    m_animationCancellation = {};
    // Touches are switched only when the state really changes: off on leaving None, on again on
    // returning to it.
    if (std::exchange(m_animationState, state) != state) node->GetOrAdd<CanvasGroup>().SetBlocksRaycasts(state == AnimationState::None);
    return m_animationCancellation;
}
// Swallows cancelling and errors, so that a failed animation can't leave the list stuck in its
// state. After false the caller has to return without touching a member.
Task<bool> DynamicLayout::Ended(Task<> animation) {
    try { co_await animation; }
    catch (const Cancelled&) {}
    catch (const std::exception& e) { LogError("a list's animation: " + std::string(e.what())); }
    co_return Alive();
}
Task<> DynamicLayout::PlayHideAnimation() {
    const Token token = Enter(AnimationState::HideAnimation);
    if (!co_await Ended(animations.hideAnimation->Play(this, m_adapter, DynamicLayoutAnimationMode::Hide, token))) co_return;
    // This has to come before ApplyAdapter, which plays the show animation only in the state None.
    Enter(AnimationState::None);
    node->Get<CanvasGroup>()->SetAlpha(1);            // what comes next may have no animation
    m_newOrderToAnimate = {};                         // and it shows its latest order at once
    ApplyAdapter();
}
Task<> DynamicLayout::PlayShowAnimation() {
    const Token token = Enter(AnimationState::ShowAnimation);
    if (!co_await Ended(animations.showAnimation->Play(this, m_adapter, DynamicLayoutAnimationMode::Show, token))) co_return;
    Enter(AnimationState::None);
    TryPlayNextAnimation();
}
void DynamicLayout::TryPlayNextAnimation() {
    // A waiting adapter goes first, since its Setup drops the gathered order anyway. The copy
    // keeps the argument apart from the member that Setup writes to.
    if (m_adapterToApply) Setup(AdapterRef(*m_adapterToApply));
    else if (m_newOrderToAnimate) PlayReorderAnimation();
}

// ---- How its elements change places ---------------------------------------------------------------------------------------
void DynamicLayout::OnOrderedChanged(const ReorderList& order) {
    // Several changes during one animation become a single order, from what is shown to the latest
    // state.
    m_newOrderToAnimate = m_newOrderToAnimate ? ListReorderHelper::CombineReorderLists(*m_newOrderToAnimate, order) : order;
    if (m_animationState == AnimationState::None) PlayReorderAnimation();
}
Task<> DynamicLayout::PlayReorderAnimation() {
    if (!animations.reorderAnimation) {
        m_cache->KeepSizes(*std::exchange(m_newOrderToAnimate, {}));
        Setup(AdapterRef(m_adapter));
        co_return;
    }
    // Enter runs before Reorder, so the state is already set when the adapter is applied again.
    if (!co_await Ended(Reorder(Enter(AnimationState::ReorderAnimation)))) co_return;
    for (auto& copy : std::exchange(m_elementsRemovedDuringAnimation, {})) if (copy) copy->node->Destroy();
    SetManualPositioningMode(false);
    for (int position : std::exchange(m_forcedDuringAnimation, {})) ForceElementCreated(position, false);
    Enter(AnimationState::None);
    TryPlayNextAnimation();
}
Task<> DynamicLayout::Reorder(Token token) {
    DynamicLayoutReorder elements = ApplyNewOrder();
    // Only now, because ApplyNewOrder reads the target places that the list's own layout gives.
    SetManualPositioningMode(true);
    co_await animations.reorderAnimation->Play(this, std::move(elements), token);
}

// Shows the new order, and tells where each element that can be seen was and is.
DynamicLayoutReorder DynamicLayout::ApplyNewOrder() {
    using Views = std::map<int, Ref<RectTransform>>;
    auto created = [this] { Views views; for (auto& e : CreatedElements()) views[e.position] = e.uiRect; return views; };
    const ReorderList order = *m_newOrderToAnimate, reversed = ListReorderHelper::ReverseReorderList(order);
    const int oldCount = ElementsCount();
    const Views before = created();
    std::vector<ElementRect> oldRects;
    // The old places are noted before ApplyAdapter, after which the list answers for the new ones.
    for (int p = 0; p < oldCount; ++p) oldRects.push_back(GetRectForElement(p));
    Views removed;
    for (auto& [p, view] : before) {
        if (std::ranges::find(order, p) != order.end()) continue;
        // The view itself goes back when the adapter is applied, so a copy stands in for the
        // removed element until the animation ends.
        removed[p] = &Instantiate(*view, view->node->Parent());
        m_elementsRemovedDuringAnimation.push_back(removed[p]);
    }
    // The same adapter is applied again, to read its elements in the new order.
    m_adapterToApply = m_adapter;
    ApplyAdapter();
    m_newOrderToAnimate = {};

    // Old places behind the last one kept have no entry in reversed, hence -1. The order {1} of
    // three gives reversed {1, 0}, so place 2 has no target.
    auto target = [&](int p) { return p < int(reversed.size()) ? reversed[size_t(p)] : -1; };
    const int count = m_adapter ? m_adapter->Count() : 0;
    Views now = created();
    for (auto& [p, view] : before)
        if (const int t = target(p); t >= 0 && t < count && !now.contains(t)) m_forcedDuringAnimation.push_back(t);
    for (int position : m_forcedDuringAnimation) ForceElementCreated(position, true);
    FlushChanges();
    now = created();

    DynamicLayoutReorder elements;
    using Element = DynamicLayoutReorderElement;
    // Numbers from oldCount on are new elements. The order {0, 2, 1} of two old ones makes p = 2
    // an added element with target 1.
    for (int p = 0; p < std::max(int(reversed.size()), oldCount); ++p) {
        const int t = target(p);
        const bool isNew = p >= oldCount;
        const ElementRect from = isNew ? ElementRect() : oldRects[size_t(p)];
        if (removed.contains(p)) elements.push_back({Element::Removed, removed[p], p, t, from, {}});
        else if (now.contains(t)) elements.push_back({isNew ? Element::Added : Element::Normal, now[t], p, t, from, GetRectForElement(t)});
    }
    return elements;
}

}  // namespace game
