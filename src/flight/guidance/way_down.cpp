#include "flight/guidance/way_down.h"

namespace game {

static constexpr float kUsual = 0.057f, kSteepest = 0.105f;              // slopes
static float Distance(Vec3 a, Vec3 b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

// Metres between two corners: who is faster needs more of them.
static float RoomToTurn(float reference) {
    constexpr float least = 4000, gravity = 9.81f;     // m/s2
    constexpr float bank = 0.466f;                     // the tangent of 25 degrees
    const float speed = WayDown::Faster * reference, radius = speed * speed / (gravity * bank);
    return std::max(least, 2.2f * radius);
}

// Corners on the map alone. `more`: metres that he flies out further, to lose height.
static std::vector<Vec3> Corners(Vec3 at, Vec3 nose, float turn, float more) {
    // Straight in. Who comes from aside needs longer until he is in line with the runway.
    const float last = 5000 + std::abs(at.x) / 2;
    const bool hasRoom = at.z < -9000 && std::abs(at.x) < -at.z / 2 && at.y - kUsual * last < kSteepest * (-at.z - last);
    if (hasRoom && nose.z > 0 && more == 0) return {{0, 0, -last}};

    // Away from the runway: on until there is room to turn round, and back beside its own way.
    if (nose.z < -0.7f) {
        constexpr float room = -11'600, joins = -5000;
        const Vec3 out = at + nose * std::max(2500.f, (at.z - room) / -nose.z + more);
        const float side = out.x + (out.x > 0 ? -turn : turn);
        return {out, {side, 0, out.z}, {side, 0, joins - std::abs(side)}, {0, 0, joins}};
    }
    // Else a round, on its own side of the runway.
    const Vec3 ahead = at + nose * 3000.f;
    const float side = ahead.x + (ahead.x < 0 ? -turn : turn), back = std::min(-7500.f, ahead.z - turn) - more;
    return {ahead, {side, 0, ahead.z}, {side, 0, back}, {0, 0, back}};
}

WayDown::WayDown(const Node& threshold, Vec3 from, Vec3 forward, float reference) {
    const Mat4 toRunway = glm::inverse(threshold.ToWorld());
    const Vec3 at = toRunway * Vec4(from, 1), nose = toRunway * Vec4(glm::normalize(Vec3(forward.x, 0, forward.z)), 0);

    const float turn = RoomToTurn(reference);
    float last = 0, slope = 1;                         // metres of the last descent; how steeply it goes down to there
    for (float more = 0; slope > kSteepest; more += 1000) {
        points = Corners(at, nose, turn, more);
        last = -points.back().z;
        points.back().y = 0;

        float left = 0;
        for (size_t i = points.size() - 1; i-- > 0;) points[i].y = left += Distance(points[i], points[i + 1]);
        left += Distance(at, points.front());
        length = left + last;
        slope = std::max((at.y - kUsual * last) / left, 0.f);            // who is lower climbs at once
    }
    for (Vec3& point : points) point.y = kUsual * last + slope * point.y;
}

}  // namespace game
