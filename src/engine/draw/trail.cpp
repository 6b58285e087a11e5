/*
 * Keeps a list of points behind a moving node and turns it into ribbon pieces. Each late update
 * ages the points, drops expired ones from the front and lets the last one follow the node. Fill
 * hands each pair of joined neighbours to Add, with width and opacity worked out from age.
 */
#include "engine/draw/trail.h"

#include "engine/scene/world.h"

#include <algorithm>

namespace engine {

COMPONENT(TrailRenderer, Swarm)

constexpr float Pieces = 40;                          // of a whole trail

void TrailRenderer::OnLateUpdate() {
    if ((!emitting && points_.empty()) || Time::dt <= 0) return;
    const Vec3 here = node->Position();
    if (Vec3 way = here - std::exchange(last_, here); WorldMoved(way)) for (Point& p : points_) p.at += way;
    long gone = 0;                                    // the oldest come first
    for (Point& p : points_) gone += (p.age += Time::dt) >= seconds;
    points_.erase(points_.begin(), points_.begin() + gone);

    const bool begins = !std::exchange(drawing_, emitting) || points_.size() < 2;
    if (!emitting) return;
    // Of the two equal points one stays as the start and the other becomes the tip. The mark on
    // the former last point keeps the stretches apart.
    if (begins) {
        if (!points_.empty()) points_.back().end = true;
        points_.insert(points_.end(), 2, {here, 0, 0, false});
    }
    Point &before = points_[points_.size() - 2], &tip = points_.back();
    tip = {here, 0, before.along + glm::distance(here, before.at), false};
    // Once the point before is older than 2 / 40 = 0.05 seconds (by default), a copy becomes the
    // new tip and this one stays put.
    if (before.age > seconds / Pieces) points_.push_back(Point(tip));
}

void TrailRenderer::Fill() {
    // At most 16777215, which a float still holds exactly.
    const float rgb = std::floor(Clamp01(color.r) * 255) * 65536 + std::floor(Clamp01(color.g) * 255) * 256 +
        std::floor(Clamp01(color.b) * 255);
    // The vector's length carries the opacity: at half its life, alpha 0.5 gives 0.5 * 0.5 * 0.5 =
    // 0.125.
    auto way = [&](size_t i) {  // where the ribbon leads here; as long as it is thick
        const Vec3 from = points_[i > 0 && !points_[i - 1].end ? i - 1 : i].at,
                   to = points_[i + 1 < points_.size() && !points_[i].end ? i + 1 : i].at;
        const float length = glm::distance(from, to), left = 1 - points_[i].age / seconds;
        return length > 1e-4f ? (to - from) * ((color.a * left * left + 1e-4f) / length) : Vec3(0, 0, 1e-4f);
    };
    auto width = [&](const Point& p) { return Lerp(startWidth, endWidth, p.age / seconds); };
    for (size_t i = 0; i + 1 < points_.size(); ++i) {
        const Point &a = points_[i], &b = points_[i + 1];
        if (a.end || a.at == b.at) continue;
        Add({Vec4(a.at, width(a)), Vec4(b.at, width(b)), Vec4(way(i), rgb), Vec4(way(i + 1), a.along)}, (a.at + b.at) * 0.5f,
            glm::distance(a.at, b.at) * 0.5f + std::max(startWidth, endWidth));
    }
}

}  // namespace engine
