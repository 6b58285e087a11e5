/*
 * Works out minimum and preferred sizes as shares of a reference size taken from the parent's
 * rectangle, or of the screen when there is none. While enabled, it also marks the layout whenever
 * its own rectangle changes size.
 */
#include "foundation/scene/scaled_layout_element.h"

namespace game {

COMPONENT(ScaledLayoutElement, LayoutElement)

LayoutSizes ScaledLayoutElement::Sizes(int axis) const {
    float parent = ParentSize()[axis];
    LayoutSizes sizes = LayoutElement::Sizes(axis);
    // With a reference of 400, a scale of 0.5 gives 200; the default -1 gives -400, which stays
    // below 0.
    sizes.min = parent * (axis ? m_MinHeightScale : m_MinWidthScale);
    sizes.preferred = parent * (axis ? m_PreferredHeightScale : m_PreferredWidthScale);
    return sizes;
}
Vec2 ScaledLayoutElement::ParentSize() const {        // of the part that it is anchored to
    auto* parent = node->Parent() ? node->Parent()->Rectangle() : nullptr;
    if (!parent) return Vec2(Screen::width, Screen::height);
    Vec2 between = parent->AnchorMax() - parent->AnchorMin();
    // With both anchors at one point, Size equals SizeDelta and the difference would be 0, so the
    // full size is used.
    return glm::dot(between, between) < 1e-10f ? parent->Size() : parent->Size() - parent->SizeDelta();
}
void ScaledLayoutElement::Set(float& field, float scale) {
    if (field == scale) return;
    field = scale;
    Changed();
}
void ScaledLayoutElement::OnEnable() {
    LayoutElement::OnEnable();
    node->Rectangle()->sizeChanged.Add(this, &ScaledLayoutElement::Changed);
}
void ScaledLayoutElement::OnDisable() {
    node->Rectangle()->sizeChanged.Remove(this, &ScaledLayoutElement::Changed);
    LayoutElement::OnDisable();
}

}  // namespace game
