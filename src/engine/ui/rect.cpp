#include "engine/ui/layout.h"
#include "engine/ui/ui.h"
#include "engine/ui/widgets.h"

namespace engine {

COMPONENT(RectTransform)

RectTransform::RectTransform() { if (node) node->placer_ = node->rect_ = this; }
RectTransform& RectTransform::Of(Node& node) { return node.Rectangle() ? *node.Rectangle() : node.Add<RectTransform>(); }

void RectTransform::OnEnable() {
    parent_ = node->Parent();
    UI::Resized(*this);
    UI::Changed();
    Layout::Mark(*this);
}
void RectTransform::OnDisable() {
    UI::Changed();
    Layout::Mark(*this);
}
void RectTransform::Moved() { UI::Changed(); }
void RectTransform::Regrouped() {
    UI::Changed();
    UI::Resized(*this);
    Layout::Mark(*this);
    if (std::exchange(parent_, node->Parent()) == node->Parent()) return;
    Selectable::RefreshBelow(*node);                  // other groups decide now
    parentChanged();
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) { Set(anchorMin, min, true); Set(anchorMax, max, true); }
void RectTransform::SetPivot(Vec2 p) { Set(pivot, p, false); }
void RectTransform::SetAnchoredPosition(Vec2 p) { Set(position, p, false); }
void RectTransform::SetSizeDelta(Vec2 s) { Set(size, s, true); }
void RectTransform::Set(Vec2& field, Vec2 value, bool mayResize) {
    if (field == value) return;
    field = value;
    if (!node) return;
    node->Moved();
    if (mayResize) UI::Resized(*this);
}

Vec2 RectTransform::OffsetMin() const { return position - size * pivot; }
Vec2 RectTransform::OffsetMax() const { return position + size * (Vec2(1) - pivot); }
void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    SetSizeDelta(max - min);
    SetAnchoredPosition(min + (max - min) * pivot);
}

const Rect& RectTransform::LocalRect() const {
    node->ToWorld();                                  // asks LocalPosition when anything above has changed
    return rect_;
}
Rect RectTransform::ParentRect() const {
    Node* parent = node->Parent();
    return parent && parent->Rectangle() ? parent->Rectangle()->LocalRect() : Rect{};
}
Vec3 RectTransform::LocalPosition() const {
    const Rect parent = ParentRect();
    const Vec2 span = anchorMax - anchorMin, own = span * parent.Size() + size;
    rect_ = {-pivot * own, (Vec2(1) - pivot) * own};
    return Vec3(parent.min + parent.Size() * (anchorMin + span * pivot) + position, node->position_.z);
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
    const Rect& r = LocalRect();
    const Vec2 local[4] = {r.min, {r.min.x, r.max.y}, r.max, {r.max.x, r.min.y}};
    for (int i = 0; i < 4; ++i) corners[i] = Vec3(node->ToWorld() * Vec4(local[i], 0, 1));
}
bool RectTransform::ScreenToLocal(Vec2 pixels, Vec2& local) const {
    const Mat4& m = node->ToWorld();
    const float area = m[0].x * m[1].y - m[0].y * m[1].x;                // flat: a depth scale of 0 is no matter
    if (std::abs(area) < 1e-9f) return false;
    const Vec2 d = pixels - Vec2(m[3]);
    local = Vec2(d.x * m[1].y - d.y * m[1].x, d.y * m[0].x - d.x * m[0].y) / area;
    return true;
}

}  // namespace engine
