#include "ui/screen/rect_transform_extensions.h"

namespace game {

Ref<Canvas> GetParentCanvas(const Node& rectangle) {
    if (auto own = rectangle.Get<Canvas>()) return own;
    for (Node* n = rectangle.Parent(); n; n = n->Parent()) if (auto canvas = n->Get<Canvas>(); canvas && n->Active()) return canvas;
    return {};
}
Ref<Canvas> GetRootCanvas(const Node& rectangle) {
    Ref<Canvas> root;
    for (const Node* n = &rectangle; n && n->Rectangle(); n = n->Parent()) if (auto canvas = n->Get<Canvas>()) root = canvas;
    return root;
}
Rect GetWorldRect(const RectTransform& rectangle) {
    Vec3 corners[4];
    rectangle.WorldCorners(corners);
    return {Vec2(corners[0]), Vec2(corners[2])};
}

}  // namespace game
