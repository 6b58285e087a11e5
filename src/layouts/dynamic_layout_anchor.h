#pragma once
#include "layouts/layout_extension.h"
#include "layouts/scroll_rect_controller.h"

namespace game {

class DynamicLayoutAnchor;

// How an anchor moves one kind of list. This one does nothing: it is for lists that can't be moved.
class DynamicLayoutAnchorAlgorithm : public Object {
public:
    virtual void OnAttach() {}
    virtual void OnDetach() {}
    virtual void OnParametersChanged() {}                                // of the anchor
    virtual void MoveToElementImmediately(int elementPosition) {}
    virtual void MoveToElement(int elementPosition) {}
    virtual int GetNearestElement() const { return 0; }
};
struct RectScrollAnchorAlgorithmLibrary {
    using Definition = std::function<std::unique_ptr<DynamicLayoutAnchorAlgorithm>(DynamicLayout&, DynamicLayoutAnchor&)>;
    static void RegisterAlgorithm(Definition definition);                // gives null for lists of another kind: then the next one is asked
    static std::unique_ptr<DynamicLayoutAnchorAlgorithm> CreateAlgorithm(DynamicLayout& layout, DynamicLayoutAnchor& anchor);
};

// Brings an element of a list to where this node lies, such as the middle of the viewport.
//     m_levels->Setup(adapter);  m_anchor->MoveToElementImmediately(currentLevel);
class DynamicLayoutAnchor : public DynamicLayoutExtension {
public:
    Vec2 Pivot() const { return m_pivot; }
    void SetPivot(Vec2 value);
    bool ConstrainAnchoring() const { return m_constrainAnchoring; }
    void SetConstrainAnchoring(bool on);

    // One that does not exist changes nothing. It glides only while the anchor constrains the list.
    void MoveToElementImmediately(int elementPosition) { Request(elementPosition, false); }
    void MoveToElement(int elementPosition) { Request(elementPosition, true); }
    int GetNearestElement() const { return m_algorithm ? m_algorithm->GetNearestElement() : 0; }

    void OnAttach(DynamicLayout& layout) override;
    void OnDetach(DynamicLayout& layout) override;
    void OnAdapterApplied(const AdapterRef& adapter) override;

private:
    void Request(int elementPosition, bool animate);
    void MoveAfterApply();
    void Move(int elementPosition, bool animate);

    Vec2 m_pivot{0.5f};                                                  // which point of the element comes here
    bool m_constrainAnchoring = false;                                   // the list comes to rest only with an element here
    FIELDS(m_pivot, m_constrainAnchoring)
    std::unique_ptr<DynamicLayoutAnchorAlgorithm> m_algorithm;
    struct Wish { int position; bool animate; };
    std::optional<Wish> m_moveToAfterApply;
    bool m_applied = false;                                              // in this frame: places are not final yet
};

}  // namespace game
