#include "flight/guidance/way_down.h"

#include "world/navigation/rw_ils.h"

namespace game {

static constexpr float kUsual = 0.057f, kSteepest = 0.105f, kClimbs = 0.08f;         // slopes
static float Distance(Vec3 a, Vec3 b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

// Metres between two corners: who is faster needs more of them.
static float RoomToTurn(float reference) {
    constexpr float least = 4000, gravity = 9.81f;     // m/s2
    constexpr float bank = 0.466f;                     // the tangent of 25 degrees
    const float speed = 1.4f * reference, radius = speed * speed / (gravity * bank);
    return std::max(least, 2.2f * radius);
}

// Corners on the map alone. `turn`: metres to the side, below 0 on the other one; `more`: that he flies out further, to lose height.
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
    const float side = ahead.x + (ahead.x < 0 ? -turn : turn), back = std::min(-7500.f, ahead.z - std::abs(turn)) - more;
    return {ahead, {side, 0, ahead.z}, {side, 0, back}, {0, 0, back}};
}

// Evenly down from where he is: who is lower climbs at once. Answers how steep that is.
static float Descend(std::vector<Vec3>& points, Vec3 at) {
    const float lowest = kUsual * -points.back().z;
    float left = 0;
    points.back().y = 0;
    for (size_t i = points.size() - 1; i-- > 0;) points[i].y = left += Distance(points[i], points[i + 1]);
    const float slope = std::max((at.y - lowest) / (left + Distance(at, points.front())), 0.f);
    for (Vec3& point : points) point.y = lowest + slope * point.y;
    return slope;
}

// The highest ground below a straight way, and beside it: bends cut their corners. Seen from the threshold.
static float HighestBelow(Vec3 from, Vec3 to, const Node& threshold, const WayDown::HeightAt& ground) {
    constexpr float step = 500, beside = 600;          // metres
    const float level = threshold.Position().y, length = Distance(from, to);
    const Vec3 way = Vec3(to.x - from.x, 0, to.z - from.z) / std::max(length, 1.f), aside(way.z, 0, -way.x);
    float highest = -1e9f;
    for (float run = 0; run <= length; run += step)
        for (float off : {-beside, 0.f, beside}) {
            const Vec3 place = Vec3(from.x, 0, from.z) + way * run + aside * off;
            highest = std::max(highest, ground(threshold.ToWorld() * Vec4(place, 1)) - level);
        }
    return highest;
}

// Lifts the corners over the hills between them. Answers how much steeper that is than an airliner climbs or sinks; 0: it can.
static float LiftOverHills(std::vector<Vec3>& points, Vec3 at, const Node& threshold, const WayDown::HeightAt& ground) {
    constexpr float room = 200, starts = 0.12f;        // metres below him; as he climbs with all he has
    float before = -1e9f;                              // of the leg to this corner
    for (size_t i = 0; i < points.size(); ++i) {
        const float leg = HighestBelow(i ? points[i - 1] : at, points[i], threshold, ground);
        if (i) points[i - 1].y = std::max(points[i - 1].y, std::max(before, leg) + room);
        before = leg;
    }
    points.back().y = std::max(points.back().y, before + room);

    float tooSteep = 0;
    Vec3 last = at;
    for (const Vec3& point : points) {
        const float climb = (point.y - last.y) / std::max(Distance(last, point), 1.f);
        const float most = &point == &points.front() ? starts : kClimbs;
        tooSteep = std::max({tooSteep, climb - most, -climb - kSteepest});
        last = point;
    }
    return std::max(tooSteep, last.y / -last.z - 1.2f * kUsual);
}

StraightIn::StraightIn(const RW_ILS& runway, float farthest) : from(farthest) {
    constexpr float steepest = 0.08f, nearer = 1000;   // of the way; metres
    constexpr float usual = 1000;                      // metres: nobody has to begin higher, unless there are hills
    auto slope = [&] { return runway.GlideSlope(std::max(from, RW_ILS::Far)); };
    while (from > RW_ILS::Far && slope() > steepest) from = std::max(from - nearer, RW_ILS::Far);

    height = std::min(slope() * (from - RW_ILS::Settles), std::max(usual, runway.AboveHills(from)));
    descends = height / slope();
}

WayDown::WayDown(const Node& threshold, Vec3 from, Vec3 forward, float reference, const HeightAt& ground) {
    constexpr float farthest = 20'000;                 // metres that he flies out for the sake of hills
    const Mat4 toRunway = glm::inverse(threshold.ToWorld());
    const Vec3 at = toRunway * Vec4(from, 1), nose = toRunway * Vec4(glm::normalize(Vec3(forward.x, 0, forward.z)), 0);
    const float turn = RoomToTurn(reference);

    std::vector<Vec3> best;                            // where hills stand on all sides it has to do
    float least = 1e9f;
    auto find = [&] {
        for (float more = 0;; more += 1000)
            for (float side : {turn, -turn}) {
                points = Corners(at, nose, side, more);
                if (Descend(points, at) > kSteepest) continue;
                const float tooSteep = ground ? LiftOverHills(points, at, threshold, ground) : 0;
                if (tooSteep == 0) return;
                if (tooSteep < least) least = tooSteep, best = points;
                if (more > farthest) {
                    points = best, isTooSteep = true;
                    return;
                }
            }
    };
    find();

    length = Distance(at, points.front()) - points.back().z;
    for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
}

}  // namespace game
