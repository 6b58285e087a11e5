#pragma once
#include "layouts/adapters/adapter.h"

namespace game {

class DynamicLayout;

// Adds something to a list without being one: it hears which elements come into view and which go. It belongs to its list while it is
// enabled.
class DynamicLayoutExtension : public Component {
public:
    Ref<DynamicLayout> Layout() const { return layout; }
    void SetLayout(Ref<DynamicLayout> layout);

    virtual void OnAttach(DynamicLayout& layout) { m_isAttached = true; }
    virtual void OnDetach(DynamicLayout& layout) { m_isAttached = false; }
    virtual void OnAdapterApplied(const AdapterRef& adapter) {}          // null: the list is empty now
    virtual void OnElementEnabled(int position, RectTransform& element) {}                // it shows that position from now on
    virtual void OnElementDisabled(int position, RectTransform& element) {}

protected:
    void OnEnable() override;
    void OnDisable() override;
    bool IsAttached() const { return m_isAttached; }
    Ref<DynamicLayout> layout;
    FIELDS(layout)
private:
    bool m_isAttached = false;
};

// Gives each element a part of the list's own size, and keeps it so.
class ExpandElementsToLayout : public DynamicLayoutExtension {
public:
    void OnAttach(DynamicLayout& layout) override;
    void OnDetach(DynamicLayout& layout) override;
    void OnElementEnabled(int position, RectTransform& element) override;
private:
    void Refresh();
    bool m_x = false, m_y = false;
    float m_xFactor = 1, m_yFactor = 1;
    std::string m_filterTag;                                             // only elements that have a value with this key
    FIELDS(m_x, m_xFactor, m_y, m_yFactor, m_filterTag)
};

}  // namespace game
