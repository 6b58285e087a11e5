/*
 * Helpers that walk a node tree, move a node, copy one component's state onto another and count
 * the corners of a rectangle on screen. The tree walks handle a node before its children.
 */
#include "foundation/scene/scene_object_extensions.h"

namespace game {

COMPONENT(SetLayerOnEnable)

void SetLayerRecursively(const Ref<Node>& object, int newLayer) {
    if (!object) return;
    object->layer = newLayer;
    for (Node* child : object->Children()) SetLayerRecursively(child, newLayer);
}
void SetXPosition(Node& transform, float xPos) {
    Vec3 position = transform.Position();
    transform.SetPosition({xPos, position.y, position.z});
}
std::string GetHierarchy(const Node& transform, int level) {
    std::string text = std::string(level, '\t') + transform.name + "\n";
    for (Node* child : transform.Children()) text += GetHierarchy(*child, level + 1);
    return text;
}
// The logarithm turns the bit into its index, so 8 gives layer 3.
void SetLayerOnEnable::OnEnable() { SetLayerRecursively(node, RoundToInt(std::log2(float(m_layer)))); }

Ref<Component> CopyState(Component& comp, const Component& other) {
    auto &type = *ComponentClass::Of(comp), &otherType = *ComponentClass::Of(other);
    if (&type != &otherType) {
        LogError(Format("The type \"{0}\" of \"{1}\" does not match the type \"{2}\" of \"{3}\"!",
                        type.name, comp.node->name, otherType.name, other.node->name));
        return {};
    }
    if (auto* rect = dynamic_cast<RectTransform*>(&comp)) {              // tells its neighbours of each change
        // This cast holds because the two classes were found equal above.
        auto& from = static_cast<const RectTransform&>(other);
        rect->SetAnchors(from.AnchorMin(), from.AnchorMax());
        rect->SetPivot(from.Pivot());
        rect->SetSizeDelta(from.SizeDelta());
        rect->SetAnchoredPosition(from.AnchoredPosition());
        comp.node->SetLocalRotation(other.node->LocalRotation());
        comp.node->SetLocalScale(other.node->LocalScale());
        return &comp;
    }
    bool enabled = comp.Enabled();
    comp.SetEnabled(false);                           // what it has made of its old state goes
    // A dynamic_cast to void* gives the start of the whole object, from which the field offsets
    // count; the Component part may lie elsewhere in it.
    auto* to = static_cast<char*>(dynamic_cast<void*>(&comp));
    auto* from = static_cast<const char*>(dynamic_cast<const void*>(&other));
    for (auto& field : type.Description().fields) Copy(to + field.offset, from + field.offset, *field.type);
    // Gives back the component's own enabled state, not the other's; if it was on, it starts again
    // with the copied fields.
    comp.SetEnabled(enabled);
    return &comp;
}

int CountCornersVisibleFrom(const RectTransform& rectTransform) {
    Vec3 corners[4];
    rectTransform.WorldCorners(corners);
    // Looks at corners alone: a rectangle that covers the whole safe area and reaches beyond it on
    // all sides counts 0.
    return int(std::ranges::count_if(corners, [](Vec3 corner) { return Screen::safeArea.Contains(corner); }));
}

}  // namespace game
