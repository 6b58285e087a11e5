/*
 * Tests whether two flat segments meet, and finds where two lines in space cross.
 */
#include "foundation/maths/intersection.h"

namespace game {

bool Intersection::FasterLineSegmentIntersection(Vec2 p1, Vec2 p2, Vec2 p3, Vec2 p4) {
    Vec2 a = p2 - p1, b = p3 - p4, c = p1 - p3;
    // The crossing lies at d / f along p1-p2 and at e / f along p3-p4. With f made positive below,
    // comparing d and e with f replaces the divisions.
    float f = a.y * b.x - a.x * b.y, d = b.y * c.x - b.x * c.y, e = a.x * c.y - a.y * c.x;
    if (f < 0) {
        f = -f;
        d = -d;
        e = -e;
    }
    return f != 0 && d >= 0 && d <= f && e >= 0 && e <= f;
}
std::optional<Vec3> Intersection::LineLineIntersection(Vec3 linePoint1, Vec3 lineVec1, Vec3 linePoint2, Vec3 lineVec2) {
    Vec3 between = linePoint2 - linePoint1, normal = glm::cross(lineVec1, lineVec2);
    if (std::abs(glm::dot(between, normal)) >= 0.00001f) return {};      // not in one plane
    float s = glm::dot(glm::cross(between, lineVec2), normal) / glm::dot(normal, normal);
    // Parallel lines make s 0 / 0, and NaN fails both comparisons, hence the negated test.
    if (!(s >= 0 && s <= 1)) return {};                                  // beyond the first one, or parallel
    return linePoint1 + lineVec1 * s;
}

}  // namespace game
