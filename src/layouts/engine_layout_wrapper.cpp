/*
 * Keeps a filled view for every element and leaves their places to the layout group, which follows
 * the order of the siblings. A new adapter only marks the list as changed; FlushChanges then
 * rebuilds it once.
 */
#include "layouts/engine_layout_wrapper.h"

#include "layouts/recycle_layout.h"

namespace game {

COMPONENT(EngineLayoutWrapper, DynamicLayout)

ElementRect EngineLayoutWrapper::GetRectForElement(int position) const {
    const auto view = m_created.at(size_t(position)).uiRect;
    if (!view) throw std::invalid_argument("Wrong element position: " + std::to_string(position));
    const Vec2 at = view->AnchoredPosition(), delta = view->SizeDelta(), pivot = view->Pivot(), size = view->Size();
    // Turns y to point down: at (100, -50), with size and delta 80 by 40 and the pivot in the
    // middle, this gives x 60, y 30.
    return {at.x - delta.x * pivot.x, -at.y - delta.y * (1 - pivot.y), size.x, size.y};
}
void EngineLayoutWrapper::BeforeAdapterChanged() {
    // Backwards, so that position 0 is pushed last and served first.
    for (auto i = m_created.rbegin(); i != m_created.rend(); ++i) if (i->uiRect) m_cache->Push(*i->uiRect);
    m_created.clear();
}
void EngineLayoutWrapper::OnAdapterChanged() {
    m_changed = true;
    for (int p = 0; p < m_adapter->Count(); ++p) m_created.push_back({p, &m_cache->Pop(p)});
    for (auto& e : m_created) if (e.uiRect->node->SiblingIndex() != e.position) e.uiRect->node->SetSiblingIndex(e.position);
}
void EngineLayoutWrapper::FlushChanges() { if (std::exchange(m_changed, false)) Layout::RebuildNow(UiRect()); }
void EngineLayoutWrapper::SetManualPositioningMode(bool on) {
    if (on) LayoutHelper::DisableLayout(UiRect()); else LayoutHelper::EnableLayout(UiRect());
}

}  // namespace game
