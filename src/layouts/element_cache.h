#pragma once
#include "layouts/layout_extension.h"

#include <deque>
#include <unordered_map>

namespace game {

// What those who work out places need to know of the elements.
struct DynamicLayoutItemsSource {
    virtual ~DynamicLayoutItemsSource() = default;
    virtual int Count() const = 0;
    virtual Vec2 GetElementSize(int position) = 0;
    virtual bool HasElementValue(int position, const std::string& key) const { return false; }
    virtual std::any GetElementValue(int position, const std::string& key) const { return {}; }
};

// The views of one list. What is out of sight waits here and is filled again for what comes into sight, also with the next adapter, as
// long as that has the same templates.
class DynamicLayoutCache : public DynamicLayoutItemsSource {
public:
    explicit DynamicLayoutCache(RectTransform& parent) : m_parent(&parent) {}
    void Setup(AdapterRef adapter) { m_adapter = std::move(adapter); }

    RectTransform& Pop(int position);                                    // shown and filled
    void Push(RectTransform& view);                                      // hidden. One that is not from here is left alone
    void Clear();                                                        // before another adapter, once all views are back
    void ForgetSizes();
    void KeepSizes(const ReorderList& order);                            // through the next Clear: the same elements, at other places
    void DestroyElement(RectTransform& view) { view.node->Destroy(); }

    int Count() const override { return m_adapter ? m_adapter->Count() : 0; }
    Vec2 GetElementSize(int position) override;

    void AddExtension(DynamicLayoutExtension& extension);
    void RemoveExtension(DynamicLayoutExtension& extension);
    void NotifyAdapterApplied(const AdapterRef& adapter);

private:
    using View = Ref<RectTransform>;
    View Find(int position, int type);
    RectTransform& Make(const RectTransform& original);
    Vec2 Measure(int position);
    template<class F> void Tell(F f) { for (auto& e : std::vector(m_extensions)) if (e) f(*e); }

    View m_parent;
    AdapterRef m_adapter;
    std::unordered_map<int, std::vector<View>> m_cachePerType;           // idle; the last one that came back serves first
    std::unordered_map<View, int> m_createdRectToType;
    std::unordered_map<int, Vec2> m_cachedSizePerType, m_cachedSizePerPosition, m_keptSizes;
    std::map<View, int> m_usedElementToPosition;
    std::unordered_map<View, std::deque<View>> m_backupTemplateToViews;  // of earlier adapters
    std::vector<Ref<DynamicLayoutExtension>> m_extensions;
};

// Tells when its own rectangle has got another size.
class DynamicLayoutItem : public Component {
public:
    Event<DynamicLayoutItem&> changed;
    void NotifyChanged() { changed(*this); }
protected:
    void OnEnable() override;
private:
    void Compare();
    std::optional<Vec2> m_lastSize;
};

}  // namespace game
