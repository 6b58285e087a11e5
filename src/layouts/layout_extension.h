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

    virtual void OnAttach(DynamicLayout& layout) { isAttached = true; }
    virtual void OnDetach(DynamicLayout& layout) { isAttached = false; }
    virtual void OnAdapterApplied(const AdapterRef& adapter) {}          // null: the list is empty now
    virtual void OnElementEnabled(int position, RectTransform& element) {}                // it shows that position from now on
    virtual void OnElementDisabled(int position, RectTransform& element) {}

protected:
    void OnEnable() override;
    void OnDisable() override;
    bool IsAttached() const { return isAttached; }
    Ref<DynamicLayout> layout;
    FIELDS(layout)
private:
    bool isAttached = false;
};

// Gives each element a part of the list's own size, and keeps it so.
class ExpandElementsToLayout : public DynamicLayoutExtension {
public:
    void OnAttach(DynamicLayout& layout) override;
    void OnDetach(DynamicLayout& layout) override;
    void OnElementEnabled(int position, RectTransform& element) override;
private:
    void Refresh();
    bool x = false, y = false;
    float xFactor = 1, yFactor = 1;
    std::string filterTag;                                               // only elements that have a value with this key
    FIELDS(x, xFactor, y, yFactor, filterTag)
};

}  // namespace game
