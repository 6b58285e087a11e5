#include "engine/ui/graphic.h"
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
    ForgetReach(parent_);
    Layout::Mark(*this);
}
void RectTransform::OnDisable() {
    UI::Changed();
    ForgetReach(node->Parent());
    Layout::Mark(*this);
}
void RectTransform::Moved() { UI::Changed(); }
void RectTransform::MovedByItself() { ForgetReach(node->Parent()); }
void RectTransform::Regrouped() {
    UI::Changed();
    ForgetReach(node->Parent());
    UI::Resized(*this);
    Layout::Mark(*this);
    if (std::exchange(parent_, node->Parent()) == node->Parent()) return;
    Selectable::RefreshBelow(*node);                  // other groups decide now
    parentChanged();
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) { Set(anchorMin_, min, true); Set(anchorMax_, max, true); }
void RectTransform::SetPivot(Vec2 p) {
    if (p != pivot_) known_ = Vec2(-1);               // what is drawn is measured from the pivot, so it is built anew
    Set(pivot_, p, true);
}
void RectTransform::SetAnchoredPosition(Vec2 p) { Set(position_, p, false); }
void RectTransform::SetSizeDelta(Vec2 s) { Set(size_, s, true); }
void RectTransform::Set(Vec2& field, Vec2 value, bool mayResize) {
    if (field == value) return;
    field = value;
    if (!node) return;
    node->Moved();
    if (mayResize) UI::Resized(*this);
}

// ---- What may be out of sight ---------------------------------------------------------------------------------------------
static constexpr Rect everywhere{Vec2(-1e9f), Vec2(1e9f)};

const Rect& RectTransform::Reach() const {
    if (std::exchange(reachKnown_, true)) return reach_;
    reach_ = {LocalRect().min - shadow, LocalRect().max + shadow};
    for (Component* c : node->Components()) {
        auto* graphic = As<Graphic>(c);
        if (As<Canvas>(c) || (graphic && !graphic->maskable)) reach_ = everywhere;           // no mask holds it
    }
    for (const Node* child : node->Children()) {
        if (!child->Active()) continue;
        const Rect below = child->Rectangle() ? child->Rectangle()->Reach() : everywhere;
        const Mat4 m = child->ToParent();
        const Vec2 middle = Vec2(m * Vec4(below.Center(), 0, 1)), half = below.Size() * 0.5f;
        const Vec2 far = glm::abs(Vec2(m[0]) * half.x) + glm::abs(Vec2(m[1]) * half.y);
        const bool flat = m[0].z == 0 && m[1].z == 0 && m[3].z == 0;
        const Rect room = flat ? Rect{middle - far, middle + far} : everywhere;
        reach_ = {glm::min(reach_.min, room.min), glm::max(reach_.max, room.max)};
    }
    return reach_;
}
void RectTransform::ForgetReach(const Node* from) {
    for (const Node* n = from; n; n = n->Parent()) {
        if (!n->Rectangle()) continue;
        if (!std::exchange(n->Rectangle()->reachKnown_, false)) return;
        UI::Changed();                                // it may come into sight
    }
}

Vec2 RectTransform::OffsetMin() const { return position_ - size_ * pivot_; }
Vec2 RectTransform::OffsetMax() const { return position_ + size_ * (Vec2(1) - pivot_); }
void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    SetSizeDelta(max - min);
    SetAnchoredPosition(min + (max - min) * pivot_);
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
    const Vec2 span = anchorMax_ - anchorMin_, own = span * parent.Size() + size_;
    rect_ = {-pivot_ * own, (Vec2(1) - pivot_) * own};
    return Vec3(parent.min + parent.Size() * (anchorMin_ + span * pivot_) + position_, node->position_.z);
}
void RectTransform::SetLocalPosition(Vec3 p) { SetAnchoredPosition(position_ + Vec2(p - LocalPosition())); }

void RectTransform::SetSize(int axis, float wanted) {
    Vec2 delta = size_;
    delta[axis] = wanted - (anchorMax_[axis] - anchorMin_[axis]) * ParentRect().Size()[axis];
    SetSizeDelta(delta);
}
void RectTransform::SetInset(int axis, bool farEdge, float inset, float wanted) {
    Vec2 min = anchorMin_, max = anchorMax_, delta = size_, at = position_;
    min[axis] = max[axis] = farEdge;
    delta[axis] = wanted;
    at[axis] = farEdge ? -inset - wanted * (1 - pivot_[axis]) : inset + wanted * pivot_[axis];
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
