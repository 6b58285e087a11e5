/*
 * Lends out the views of a list by position and takes them back, so that a view is filled again
 * before a new one is made. Pop finds a view, fills it and tells the extensions; Push hides it and
 * returns it to the pool of its type. Measured sizes take the same path: pop, lay out, read, push.
 * Clear hands the pools over to their templates and has to run while the old adapter is still set.
 */
#include "layouts/element_cache.h"

#include <stdexcept>

namespace game {

COMPONENT(DynamicLayoutItem)

// ---- Views --------------------------------------------------------------------------------------------------------------
Ref<RectTransform> DynamicLayoutCache::Find(int position, int type) {
    View from = m_adapter->GetTemplateForType(type);
    // The template itself is not entered in m_createdRectToType, so Push leaves it shown and out
    // of the pools.
    if (m_adapter->UseOriginalObject(position)) return from;
    auto& idle = m_cachePerType[type];
    View view;
    if (auto backup = m_backupTemplateToViews.find(from); backup != m_backupTemplateToViews.end()) {
        while (!view && !backup->second.empty()) {
            view = backup->second.front();
            backup->second.pop_front();
        }
        if (view) view->SetSizeDelta(from->SizeDelta());                 // the last list may have stretched it
    }
    while (!view && !idle.empty()) {
        view = idle.back();
        idle.pop_back();
    }
    if (!view) view = &Make(*from);
    // Written on every way out, because a view from an earlier adapter may have had another type
    // number, and Push picks the pool by it.
    m_createdRectToType[view] = type;
    return view;
}
RectTransform& DynamicLayoutCache::Make(const RectTransform& original) {
    RectTransform& view = Instantiate(original, m_parent->node);

    // Without a height of its own it grows with what is in it, as in a layout group.
    if (original.SizeDelta().y == 0 && !view.node->Get<SizeFitter>())
        view.node->Add<SizeFitter>().SetFit(SizeFitter::Fit::Free, SizeFitter::Fit::Preferred);
    return view;
}
RectTransform& DynamicLayoutCache::Pop(int position) {
    const View view = Find(position, m_adapter->GetType(position));
    view->node->SetActive(true);
    m_adapter->Setup(*view, position);
    m_usedElementToPosition[view] = position;
    Tell([&](auto& e) { e.OnElementEnabled(position, *view); });
    return *view;
}
void DynamicLayoutCache::Push(RectTransform& view) {
    const auto known = m_createdRectToType.find(&view);
    if (known == m_createdRectToType.end()) return;
    m_cachePerType[known->second].push_back(&view);
    view.node->SetActive(false);
    const auto used = m_usedElementToPosition.find(&view);
    if (used == m_usedElementToPosition.end()) return;
    const int position = used->second;
    m_usedElementToPosition.erase(used);
    Tell([&](auto& e) { e.OnElementDisabled(position, view); });
}
void DynamicLayoutCache::Clear() {
    for (auto& [type, idle] : m_cachePerType) {
        if (idle.empty()) continue;
        auto& backup = m_backupTemplateToViews[m_adapter->GetTemplateForType(type)];
        // Turned round because Find takes from the front here but from the back of an idle pool.
        // If the views of 2, 1 and 0 came back in this order, the backup gets 0, 1, 2, and
        // position 0 is served first with its old view.
        backup.insert(backup.end(), idle.rbegin(), idle.rend());
    }
    m_cachePerType.clear();
    m_usedElementToPosition.clear();
    ForgetSizes();
    // The exchange empties m_keptSizes, so kept sizes outlive one Clear and not the next.
    m_cachedSizePerPosition = std::exchange(m_keptSizes, {});
}

// ---- Sizes --------------------------------------------------------------------------------------------------------------
void DynamicLayoutCache::ForgetSizes() {
    m_cachedSizePerPosition.clear();
    m_cachedSizePerType.clear();
}
void DynamicLayoutCache::KeepSizes(const ReorderList& order) {
    m_keptSizes.clear();
    // order[now] is the old place of what now stands at `now`: with {2, 0, 1} the size of 2 goes
    // to 0. Unknown sizes are left out and measured when asked for.
    for (size_t now = 0; now < order.size(); ++now)
        if (auto known = m_cachedSizePerPosition.find(order[now]); known != m_cachedSizePerPosition.end())
            m_keptSizes[int(now)] = known->second;
}
Vec2 DynamicLayoutCache::Measure(int position) {
    RectTransform& view = Pop(position);
    Layout::RebuildNow(view);                         // some are as high as their text
    const Vec2 size = view.Size() * Vec2(view.node->LocalScale());
    Push(view);
    return size;
}
Vec2 DynamicLayoutCache::GetElementSize(int position) {
    // The right side of the assignment runs first, so if Measure throws, no empty size is left
    // under the key.
    auto once = [&](auto& known, int key) {
        const auto found = known.find(key);
        return found != known.end() ? found->second : known[key] = Measure(position);
    };
    switch (const SizeCacheType type = m_adapter->GetSizeCache(position)) {
        case SizeCacheType::Never: return Measure(position);
        case SizeCacheType::PerItem: return once(m_cachedSizePerPosition, position);
        case SizeCacheType::PerType: return once(m_cachedSizePerType, m_adapter->GetType(position));
        case SizeCacheType::Custom: return m_adapter->GetCustomElementSize(position);
        default: throw std::out_of_range("Wrong size cache: " + std::to_string(int(type)));
    }
}

// ---- Extensions ---------------------------------------------------------------------------------------------------------
void DynamicLayoutCache::AddExtension(DynamicLayoutExtension& extension) {
    m_extensions.emplace_back(&extension);
    // Tells a late extension what is shown already, from a copy, as its answer may change the map.
    for (auto& [view, position] : std::map(m_usedElementToPosition)) if (view) extension.OnElementEnabled(position, *view);
}
void DynamicLayoutCache::RemoveExtension(DynamicLayoutExtension& extension) {
    std::erase(m_extensions, &extension);
    for (auto& [view, position] : std::map(m_usedElementToPosition)) if (view) extension.OnElementDisabled(position, *view);
}
void DynamicLayoutCache::NotifyAdapterApplied(const AdapterRef& adapter) { Tell([&](auto& e) { e.OnAdapterApplied(adapter); }); }

// ---- DynamicLayoutItem --------------------------------------------------------------------------------------------------
void DynamicLayoutItem::OnEnable() {
    RectTransform& rect = RectTransform::Of(*node);
    if (!m_lastSize) m_lastSize = rect.Size();
    rect.sizeChanged.Add(this, &DynamicLayoutItem::Compare);
}
void DynamicLayoutItem::Compare() {
    const Vec2 size = node->Rectangle()->Size();
    // Small steps are not stored, so they add up: two of 0.0006 the same way make 0.0012 and are
    // told.
    if (glm::distance(size, *m_lastSize) <= 0.001f) return;
    m_lastSize = size;
    NotifyChanged();
}

}  // namespace game
