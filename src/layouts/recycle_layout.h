#pragma once
#include "layouts/dynamic_layout.h"
#include "layouts/layout_generators.h"

namespace game {

// For lists of any length: only what can be seen in the parent's rectangle has a view. A generator on the same node gives the places. It
// is the content of a ScrollRect, as in the block RecycleList.
class RecycleLayout : public DynamicLayout, public IRecycleLayoutGeneratorListener {
public:
    int ElementsCount() const override { return int(m_layoutData.elements.size()); }
    ElementRect GetRectForElement(int position) const override { return m_layoutData.elements.at(size_t(position)); }
    std::vector<DynamicLayoutCreatedElement> CreatedElements() const override;
    void ForceElementCreated(int position, bool force) override;
    void OnLayoutGeneratorChanged() override { MarkForRebuild(); }

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void BeforeAdapterChanged() override;
    void OnAdapterChanged() override;
    void SetManualPositioningMode(bool on) override;

private:
    void Refit();                                                        // when it got wider or narrower
    void OnScrolled(Vec2) { ManageVisibleElements(); }                   // at once: rows that come a frame late can be seen
    void ManageVisibleElements();
    bool ShouldElementBeVisible(int position) const;                     // itself, or a near one
    void PopElement(int position);
    static void Emplace(RectTransform& view, const ElementRect& r);

    int m_elementVisibilityDistance = 0;                                 // so many before and after what can be seen have a view, too
    bool m_createAllElements = false;
    LayoutData m_layoutData;
    std::map<int, Ref<RectTransform>> m_created;
    std::vector<int> m_elementsForced;
    Vec2 m_madeFor{0};                                                   // its size when it worked out the places
    struct Window {                                                      // what of it can be seen, in its own units
        Vec2 min{0}, max{0};
        friend bool operator==(const Window&, const Window&) = default;
    };
    std::optional<Window> m_window;
    bool m_manual = false;
    FIELDS(m_elementVisibilityDistance, m_createAllElements)
};

struct LayoutHelper {                                                    // the layout group and the fitter of a rectangle
    static void DisableLayout(const RectTransform& rect) { Switch(rect, false); }
    static void EnableLayout(const RectTransform& rect) { Switch(rect, true); }
private:
    static void Switch(const RectTransform& rect, bool on);
};

// Lays its node out once more whenever it appears.
class LayoutFix : public Component {
protected:
    void OnEnable() override { m_needFix = true; }
    void OnLateUpdate() override { if (std::exchange(m_needFix, false)) Layout::RebuildNow(RectTransform::Of(*node)); }
private:
    bool m_needFix = false;
};

}  // namespace game
