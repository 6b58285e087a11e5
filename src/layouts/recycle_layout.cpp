#include "layouts/recycle_layout.h"

namespace game {

COMPONENT(RecycleLayout, DynamicLayout)
COMPONENT(LayoutFix)

// ---- When to look -------------------------------------------------------------------------------------------------------
void RecycleLayout::OnEnable() {
    if (node->Parent()) {
        ParentUiRect().sizeChanged.Add(this, &RecycleLayout::ManageVisibleElements);
        if (auto scroll = node->Parent()->GetAbove<ScrollRect>()) scroll->changed.Add(this, &RecycleLayout::OnScrolled);
    }
    UiRect().sizeChanged.Add(this, &RecycleLayout::Refit);
    DynamicLayout::OnEnable();
}
void RecycleLayout::OnUpdate() {
    DynamicLayout::OnUpdate();
    ManageVisibleElements();
}

// ---- Where everything is ------------------------------------------------------------------------------------------------
void RecycleLayout::BeforeAdapterChanged() {           // the last one first, so that each comes back to its place
    for (auto i = m_created.rbegin(); i != m_created.rend(); ++i) if (i->second) m_cache->Push(*i->second);
    m_created.clear();
    m_elementsForced.clear();
}
void RecycleLayout::OnAdapterChanged() {
    m_layoutData.Clear();
    m_window = {};
    m_madeFor = UiRect().Size();
    if (auto generator = node->Get<RecycleLayoutGenerator>()) generator->Generate(m_madeFor, *m_cache, m_layoutData);
    if (ElementsCount() && m_layoutData.width) SetupWidth(*m_layoutData.width);
    if (ElementsCount() && m_layoutData.height) SetupHeight(*m_layoutData.height);
    ManageVisibleElements();
}
void RecycleLayout::Refit() {
    const Vec2 size = UiRect().Size();
    const bool other = (!m_layoutData.width && size.x != m_madeFor.x) || (!m_layoutData.height && size.y != m_madeFor.y);
    if (!other || m_manual || !m_adapter || !Running()) return;
    const auto forced = m_elementsForced;
    BeforeAdapterChanged();
    m_elementsForced = forced;
    m_cache->ForgetSizes();
    OnAdapterChanged();
}
void RecycleLayout::SetManualPositioningMode(bool on) {
    m_manual = on;
    if (!on) Refit();
}

// ---- What can be seen ---------------------------------------------------------------------------------------------------
std::vector<DynamicLayoutCreatedElement> RecycleLayout::CreatedElements() const {
    std::vector<DynamicLayoutCreatedElement> all;
    for (auto& [position, view] : m_created) all.push_back({position, view});
    return all;
}
void RecycleLayout::ForceElementCreated(int position, bool force) {
    std::erase(m_elementsForced, position);
    if (force) m_elementsForced.push_back(position);
    m_window = {};
    ManageVisibleElements();
}

bool RecycleLayout::ShouldElementBeVisible(int position) const {
    if (m_createAllElements || std::ranges::find(m_elementsForced, position) != m_elementsForced.end()) return true;
    const Vec2 low = m_window->min, high = m_window->max;
    const int last = std::min(ElementsCount() - 1, position + m_elementVisibilityDistance);
    for (int p = std::max(0, position - m_elementVisibilityDistance); p <= last; ++p) {
        const ElementRect& r = m_layoutData.elements[size_t(p)];
        if (r.x <= high.x && r.x + r.width >= low.x && r.y <= high.y && r.y + r.height >= low.y) return true;
    }
    return false;
}
void RecycleLayout::ManageVisibleElements() {
    if (!ElementsCount() || !Running() || !node->Parent()) return;
    Vec3 corners[4];
    ParentUiRect().WorldCorners(corners);
    Vec2 low, high;
    const RectTransform& own = UiRect();
    if (!own.ScreenToLocal(Vec2(corners[0]), low) || !own.ScreenToLocal(Vec2(corners[2]), high)) return;
    const Rect& local = own.LocalRect();
    const Window window{{low.x - local.min.x, local.max.y - high.y}, {high.x - local.min.x, local.max.y - low.y}};
    if (m_window == window) return;
    m_window = window;

    for (auto i = m_created.begin(); i != m_created.end();) {            // first, so that the same views can serve again
        if (ShouldElementBeVisible(i->first)) { ++i; continue; }
        const Ref<RectTransform> view = i->second;
        i = m_created.erase(i);
        if (view) m_cache->Push(*view);
    }
    for (int p = 0; p < ElementsCount(); ++p) if (!m_created.contains(p) && ShouldElementBeVisible(p)) PopElement(p);
}
void RecycleLayout::PopElement(int position) {
    RectTransform& view = m_cache->Pop(position);
    Emplace(view, m_layoutData.elements[size_t(position)]);

    // Later ones are drawn on top.
    const auto here = m_created.emplace(position, &view).first, next = std::next(here);
    const int own = view.node->SiblingIndex();
    const int before = here == m_created.begin() ? -1 : std::prev(here)->second->node->SiblingIndex();
    const bool late = next != m_created.end() && own > next->second->node->SiblingIndex();
    if (own < before || late) view.node->SetSiblingIndex(own < before ? before : before + 1);
}
void RecycleLayout::Emplace(RectTransform& view, const ElementRect& r) {
    const Vec2 size = view.Size(), pivot = view.Pivot();
    view.SetAnchors({0, 1}, {0, 1});
    view.SetSizeDelta(size);                          // its own, which may still follow from its text
    view.SetAnchoredPosition({r.x + r.width * pivot.x, -r.y - r.height * (1 - pivot.y)});
}

void LayoutHelper::Switch(const RectTransform& rect, bool on) {
    if (auto group = rect.node->Get<LayoutGroup>()) group->SetEnabled(on);
    if (auto fitter = rect.node->Get<SizeFitter>()) fitter->SetEnabled(on);
}

}  // namespace game
