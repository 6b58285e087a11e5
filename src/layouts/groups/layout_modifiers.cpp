/*
 * Gives groups what they need to know about single children, and stretches an element over its
 * parent. Settled is where placing groups get their children, and LayoutPutMeInNewLine tells
 * generators about a break through a value at its position.
 */
#include "layouts/groups/layout_modifiers.h"

#include "layouts/layout_generators.h"

namespace game {

COMPONENT(LayoutModifier)
COMPONENT(LayoutOrder, LayoutModifier)
COMPONENT(LayoutBreakLineAfterMe, LayoutModifier)
COMPONENT(LayoutPutMeInNewLine, LayoutModifier)
COMPONENT(PlacingLayoutGroup, LayoutGroup)
COMPONENT(ParentFitter)

void LayoutPutMeInNewLine::CreateElementValues(IDynamicLayoutElementValueReceiver& receiver, int myPosition) const {
    receiver.SetItemValue(myPosition, TightGridLayoutGenerator::NewLine, {});
}

std::vector<RectTransform*> PlacingLayoutGroup::Settled(int axis) const {
    auto children = Items();                          // without those that ignore layouts, as in every group
    // Fitters run first, so that the sizes a group reads afterwards are the fitted ones.
    for (auto* child : children) if (auto fitter = child->node->Get<SizeFitter>(); fitter && fitter->Running()) fitter->Place(axis);
    return children;
}

bool ParentFitter::DoesParentExists() const { return node->Parent() && !node->Parent()->Get<Canvas>(); }
void ParentFitter::OnEnable() {
    RectTransform::Of(*node).parentChanged.Add(this, &ParentFitter::UpdateRect);
    UpdateRect();
}
void ParentFitter::UpdateRect() {
    if (!Running() || !DoesParentExists() || node->Get<Canvas>()) return;
    RectTransform& rect = *node->Rectangle();
    // Anchors in opposite corners without offsets make the edges follow the parent's, even when it
    // changes its size later.
    rect.SetAnchors(Vec2(0), Vec2(1));
    rect.SetOffsets(Vec2(0), Vec2(0));
}

}  // namespace game
