#include "engine/scene/world.h"
#include "engine/ui/widgets.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT(ScrollRect)

// ---- Places ---------------------------------------------------------------------------------------------------------------
RectTransform& ScrollRect::Viewport() const { return viewport ? *viewport : *node->Rectangle(); }
Rect ScrollRect::ContentRect() const {
    Vec3 corners[4];
    content->WorldCorners(corners);
    Rect r;
    Viewport().ScreenToLocal(Vec2(corners[0]), r.min);
    Viewport().ScreenToLocal(Vec2(corners[2]), r.max);
    return r;
}
Vec2 ScrollRect::Beyond(Vec2 moved) const {
    const Rect view = Viewport().LocalRect();
    Rect all = ContentRect();
    all = {all.min + moved, all.max + moved};
    Vec2 back(0);
    for (int axis : {0, 1}) {
        if (!(axis ? vertical : horizontal)) continue;
        // what is hidden there, when negative after
        const float before = view.min[axis] - all.min[axis], after = view.max[axis] - all.max[axis];
        if (all.Size()[axis] <= view.Size()[axis]) back[axis] = axis ? after : before;                  // it fits: top or left
        else back[axis] = before < 0 ? before : after > 0 ? after : 0;
    }
    return back;
}
void ScrollRect::MoveBy(Vec2 distance) {
    if (!horizontal) distance.x = 0;
    if (!vertical) distance.y = 0;
    if (distance == Vec2(0)) return;
    content->SetAnchoredPosition(content->AnchoredPosition() + distance);
    ShowEdges();
    changed(NormalizedPosition());
}
void ScrollRect::ShowEdges() {
    auto mask = Viewport().node->Get<RectMask>();
    if (!mask || mask->fade <= 0 || !content) return;
    const Rect view = Viewport().LocalRect(), all = ContentRect();
    mask->SetBeyond({Vec2(horizontal, vertical) * (view.min - all.min), Vec2(horizontal, vertical) * (all.max - view.max)});
}

Vec2 ScrollRect::NormalizedPosition() const {
    if (!content) return {0, 1};
    const Rect view = Viewport().LocalRect(), all = ContentRect();
    const Vec2 hidden = all.Size() - view.Size();
    return {hidden.x > 0 ? (view.min.x - all.min.x) / hidden.x : 0, hidden.y > 0 ? (view.min.y - all.min.y) / hidden.y : 1};
}
void ScrollRect::SetNormalizedPosition(Vec2 position) {
    if (!content) return;
    Canvas::UpdateAll();                              // rows that came in this frame count
    Stop();
    const Rect view = Viewport().LocalRect(), all = ContentRect();
    const Vec2 hidden = all.Size() - view.Size();
    Vec2 distance = view.min - position * hidden - all.min;
    const Vec2 start = Beyond();
    for (int axis : {0, 1}) if (hidden[axis] <= 0) distance[axis] = start[axis];
    MoveBy(distance);
}
void ScrollRect::Stop() {
    velocity = wheel_ = Vec2(0);
    glide_.Kill();
}
void ScrollRect::ScrollTo(const RectTransform& item, float seconds) {
    if (!content) return;
    Canvas::UpdateAll();
    Stop();
    Vec3 corners[4];
    item.WorldCorners(corners);
    Rect at;
    Viewport().ScreenToLocal(Vec2(corners[0]), at.min);
    Viewport().ScreenToLocal(Vec2(corners[2]), at.max);
    constexpr float around = 16;                      // units for its lip and its focus
    at = {at.min - around, at.max + around};
    const Rect view = Viewport().LocalRect();
    Vec2 distance = glm::min(view.max - at.max, Vec2(0));
    distance += glm::max(view.min - (at.min + distance), Vec2(0));       // of what is too large its beginning shows
    if (at.Height() > view.Height()) distance.y = view.max.y - at.max.y;
    GlideBy(distance + Beyond(distance), seconds);
}
void ScrollRect::GlideBy(Vec2 distance, float seconds) {
    if (seconds <= 0) return MoveBy(distance);
    const Vec2 from = content->AnchoredPosition();
    glide_ = Tweens::Value(this, 0, 1, seconds, [this, from, distance](float t) {
        MoveBy(from + distance * t - content->AnchoredPosition());
    }).SetEase(Ease::Out);
}

bool ScrollRect::Turn(Vec2 direction) {
    if (!content) return false;
    Vec2 distance = -direction * Viewport().Size() * 0.5f * Vec2(horizontal, vertical);
    distance += Beyond(distance);
    if (glm::length(distance) < 1) return false;
    Stop();
    GlideBy(distance, 0.2f);
    return true;
}

// ---- Fingers --------------------------------------------------------------------------------------------------------------
void ScrollRect::OnPotentialDrag(PointerEvent& e) {
    if (glm::length(velocity) > 200) e.clicked = nullptr;                // it only stops the list: nobody aims at a row that flies by
    Stop();
}
bool ScrollRect::HandOver(PointerEvent& e, const Node& from, bool horizontal, bool vertical) {
    const Vec2 way = glm::abs(e.position - e.press);
    auto above = from.Parent() ? from.Parent()->GetAbove<ScrollRect>() : nullptr;
    if (!above || !above->Running() || (way.x > way.y ? horizontal || !above->horizontal : vertical || !above->vertical)) return false;
    e.dragged = above->node;
    return true;
}
void ScrollRect::OnBeginDrag(PointerEvent& e) {
    if (HandOver(e, *node, horizontal, vertical) || !content) return;
    Stop();
    dragging_ = Viewport().ScreenToLocal(e.position, grip_);
    start_ = before_ = content->AnchoredPosition();
}
void ScrollRect::OnDrag(PointerEvent& e) {
    Vec2 finger;
    if (!dragging_ || !content || !Viewport().ScreenToLocal(e.position, finger)) return;
    Vec2 distance = start_ + finger - grip_ - content->AnchoredPosition();
    const Vec2 back = Beyond(distance);
    if (movement == Movement::Clamped) distance += back;
    if (movement == Movement::Elastic) {              // the further beyond the edge, the harder it pulls back
        const Vec2 room = Viewport().Size();
        for (int axis : {0, 1}) {
            const float over = -back[axis];
            const float shown = room[axis] > 0
                ? (1 - 1 / (std::abs(over) * 0.55f / room[axis] + 1)) * room[axis] * (over < 0 ? -1.0f : 1.0f)
                : 0;
            distance[axis] += shown - over;
        }
    }
    MoveBy(distance);
}
void ScrollRect::OnEndDrag(PointerEvent&) { dragging_ = false; }
void ScrollRect::OnScroll(PointerEvent& e) {
    if (dragging_) return;                            // it would fly off once it is let go
    glide_.Kill();
    velocity = Vec2(0);
    // A wheel has one direction; where there is nothing to go up or down, it goes sideways.
    wheel_ += vertical ? Vec2(e.scroll.x, -e.scroll.y) * wheelSpeed : Vec2(e.scroll.y + e.scroll.x, 0) * wheelSpeed;
}

// ---- Motion ---------------------------------------------------------------------------------------------------------------
void ScrollRect::OnEnable() {
    for (auto& rect : {content, Ref<RectTransform>(&Viewport())}) if (rect) rect->sizeChanged.Add(this, &ScrollRect::Settle);
    if (content) before_ = content->AnchoredPosition();
}
void ScrollRect::OnDisable() {
    dragging_ = false;
    Stop();
}
// Rows came or went: nothing flies about.
void ScrollRect::Settle() {
    if (!Running() || !content) return;
    if (!dragging_ && movement != Movement::Free) MoveBy(Beyond());
    ShowEdges();
}
void ScrollRect::OnLateUpdate() {
    const float dt = Time::unscaledDt;
    if (!content || dt <= 0) return;
    if (dragging_) {
        const Vec2 now = (content->AnchoredPosition() - before_) / dt;
        velocity = Lerp(velocity, now, std::min(1.0f, dt * 15));
    } else if (wheel_ != Vec2(0)) {
        Vec2 step = wheel_ * (1 - std::exp(-18 * dt));
        if (glm::length(wheel_) < 1) step = wheel_;
        wheel_ -= step;
        const Vec2 back = movement == Movement::Free ? Vec2(0) : Beyond(step);
        if (back != Vec2(0)) wheel_ = Vec2(0);
        MoveBy(step + back);
    } else if (const Vec2 back = movement == Movement::Elastic ? Beyond() : Vec2(0);
               velocity != Vec2(0) || (back != Vec2(0) && !glide_.Running())) {
        Vec2 step(0);
        for (int axis : {0, 1}) {
            if (back[axis] != 0) {                    // a spring without swing brings it back in about a third of a second
                constexpr float stiffness = 12;
                const float x = -back[axis], pull = (velocity[axis] + stiffness * x) * dt, fade = std::exp(-stiffness * dt);
                const float next = (x + pull) * fade;
                velocity[axis] = (velocity[axis] - stiffness * pull) * fade;
                step[axis] = next - x;
                if (std::abs(next) < 0.5f && std::abs(velocity[axis]) < 10) {
                    step[axis] = back[axis];
                    velocity[axis] = 0;
                }
            } else {
                velocity[axis] *= inertia ? std::pow(decelerationRate, dt) : 0;
                if (std::abs(velocity[axis]) < 5) velocity[axis] = 0;
                step[axis] = velocity[axis] * dt;
            }
        }
        if (movement == Movement::Clamped) {
            const Vec2 stop = Beyond(step);
            for (int axis : {0, 1}) if (stop[axis] != 0) velocity[axis] = 0;
            step += stop;
        }
        MoveBy(step);
    }
    before_ = content->AnchoredPosition();
}

}  // namespace engine
