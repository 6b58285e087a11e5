#include "layouts/layout_extension.h"

#include "layouts/dynamic_layout.h"

namespace game {

COMPONENT(DynamicLayoutExtension)
COMPONENT(ExpandElementsToLayout, DynamicLayoutExtension)

void DynamicLayoutExtension::SetLayout(Ref<DynamicLayout> other) {
    if (other == layout) return;
    if (layout) layout->RemoveExtension(*this);
    layout = other;
    if (layout) layout->AddExtension(*this);
}
void DynamicLayoutExtension::OnEnable() { if (!m_isAttached && layout) layout->AddExtension(*this); }
void DynamicLayoutExtension::OnDisable() { if (m_isAttached && layout) layout->RemoveExtension(*this); }

void ExpandElementsToLayout::OnAttach(DynamicLayout& to) {
    DynamicLayoutExtension::OnAttach(to);
    to.UiRect().sizeChanged.Add(this, &ExpandElementsToLayout::Refresh);
}
void ExpandElementsToLayout::OnDetach(DynamicLayout& from) {
    from.UiRect().sizeChanged.Remove(this, &ExpandElementsToLayout::Refresh);
    DynamicLayoutExtension::OnDetach(from);
}
void ExpandElementsToLayout::Refresh() {                                 // the window may change its shape
    for (auto& element : layout->CreatedElements()) if (element.uiRect) OnElementEnabled(element.position, *element.uiRect);
}
void ExpandElementsToLayout::OnElementEnabled(int position, RectTransform& element) {
    const bool marked = m_filterTag.find_first_not_of(" \t\n") != m_filterTag.npos;
    if (marked && !layout->Adapter()->HasElementValue(position, m_filterTag)) return;
    const Vec2 room = layout->UiRect().Size();
    if (m_x) element.SetSize(0, room.x * m_xFactor);
    if (m_y) element.SetSize(1, room.y * m_yFactor);
}

}  // namespace game
