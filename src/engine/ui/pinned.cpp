#include "engine/ui/pinned.h"

#include "engine/platform/app.h"
#include "engine/scene/world.h"

#include <cmath>

namespace engine {

COMPONENT(Pinned)

void Pinned::OnEnable() { World::Get().BeforeDraw.Add(this, &Pinned::Place); }
void Pinned::OnDisable() { World::Get().BeforeDraw.Remove(this, &Pinned::Place); }

void Pinned::Place() {
    auto canvas = node->GetAbove<Canvas>();
    if (!canvas || (!to_ && !point_)) return;
    const float unit = canvas->ScaleFactor();
    const Rect screen = canvas->Pixels();
    Vec2 at;
    metres_ = 0;
    if (!point_ && to_->Rectangle()) {                // of a page: its place is in pixels already
        at = Vec2(to_->ToWorld() * Vec4(to_->Rectangle()->LocalRect().Center(), 0, 1));
        inSight_ = screen.Contains(at);
    } else {
        const auto seenBy = camera ? camera : Camera::Main();
        if (!seenBy) return;
        const Vec3 ahead = seenBy->WorldToScreen(point_ ? *point_ : to_->Position());
        if (!std::isfinite(ahead.x + ahead.y)) return;                   // exactly beside the camera
        metres_ = ahead.z;
        at = Vec2(ahead);
        if (metres_ < 0) at = 2.0f * screen.Center() - at;                // what is behind is mirrored: this is the way to turn
        inSight_ = metres_ >= 0 && screen.Contains(at);
        if (metres_ < 0 && margin < 0) at = Vec2(-1e5f);                  // nowhere to be seen
    }
    at += offset * unit;
    if (margin >= 0) {                                // on the line from the middle to it
        const Vec2 room = glm::max(screen.Size() * 0.5f - margin * unit, Vec2(1)), way = at - screen.Center();
        const float beyond = std::max(std::abs(way.x) / room.x, std::abs(way.y) / room.y);
        if (beyond > 1 || metres_ < 0) at = screen.Center() + way / std::max(beyond, 1e-6f);
    }
    const Vec3 now = node->Position();
    if (Vec2(now) != at) node->SetPosition(Vec3(at, now.z));
}

}  // namespace engine
