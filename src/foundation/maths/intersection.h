#pragma once
#include "engine/engine.h"

namespace game {

struct Intersection {
    // Do the segments p1-p2 and p3-p4 meet? Common ends count, parallel ones never do. Ten operations and no division, as
    // in "Faster Line Segment Intersection" of Graphics Gems III.
    static bool FasterLineSegmentIntersection(Vec2 p1, Vec2 p2, Vec2 p3, Vec2 p4);

    // Where the second line crosses the first, from linePoint1 to the end of lineVec1; none when they pass each other.
    static std::optional<Vec3> LineLineIntersection(Vec3 linePoint1, Vec3 lineVec1, Vec3 linePoint2, Vec3 lineVec2);
};

struct Math3d {
    static Vec3 NearestPointOnFiniteLine(Vec3 start, Vec3 end, Vec3 pnt) {
        const Vec3 line = end - start;
        const float length2 = glm::dot(line, line);
        return length2 > 1e-10f ? start + line * Clamp01(glm::dot(pnt - start, line) / length2) : start;
    }
};

}  // namespace game
