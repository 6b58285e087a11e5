#include "engine/ui/rect.h"

namespace engine {

COMPONENT(RectTransform)

RectTransform::RectTransform() { if (node) node->placer_ = node->rect_ = this; }

void RectTransform::SetAnchors(Vec2 min, Vec2 max) { Set(anchorMin, min); Set(anchorMax, max); }
void RectTransform::SetPivot(Vec2 p) { Set(pivot, p); }
void RectTransform::SetAnchoredPosition(Vec2 p) { Set(position, p); }
void RectTransform::SetSizeDelta(Vec2 s) { Set(size, s); }
void RectTransform::Set(Vec2& field, Vec2 value) {
    if (field == value) return;
    field = value;
    node->Moved();
}

Vec2 RectTransform::OffsetMin() const { return position - size * pivot; }
Vec2 RectTransform::OffsetMax() const { return position + size * (Vec2(1) - pivot); }
void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    SetSizeDelta(max - min);
    SetAnchoredPosition(min + (max - min) * pivot);
}

Rect RectTransform::LocalRect() const {
    Vec2 own = (anchorMax - anchorMin) * ParentRect().Size() + size;
    return {-pivot * own, (Vec2(1) - pivot) * own};
}
Rect RectTransform::ParentRect() const {
    Node* parent = node ? node->Parent() : nullptr;
    return parent && parent->Rectangle() ? parent->Rectangle()->LocalRect() : Rect{};
}
Vec3 RectTransform::LocalPosition() const {
    Rect parent = ParentRect();
    return Vec3(parent.min + parent.Size() * (anchorMin + (anchorMax - anchorMin) * pivot) + position, node->position_.z);
}

void RectTransform::SetLocalPosition(Vec3 p) { SetAnchoredPosition(position + Vec2(p - LocalPosition())); }

void RectTransform::SetSize(int axis, float wanted) {
    Vec2 delta = size;
    delta[axis] = wanted - (anchorMax[axis] - anchorMin[axis]) * ParentRect().Size()[axis];
    SetSizeDelta(delta);
}
void RectTransform::SetInset(int axis, bool farEdge, float inset, float wanted) {
    Vec2 min = anchorMin, max = anchorMax, delta = size, at = position;
    min[axis] = max[axis] = farEdge;
    delta[axis] = wanted;
    at[axis] = farEdge ? -inset - wanted * (1 - pivot[axis]) : inset + wanted * pivot[axis];
    SetAnchors(min, max);
    SetSizeDelta(delta);
    SetAnchoredPosition(at);
}
void RectTransform::WorldCorners(Vec3 (&corners)[4]) const {
    Rect r = LocalRect();
    const Vec2 local[4] = {r.min, {r.min.x, r.max.y}, r.max, {r.max.x, r.min.y}};
    for (int i = 0; i < 4; ++i) corners[i] = Vec3(node->ToWorld() * Vec4(local[i], 0, 1));
}

}  // namespace engine
