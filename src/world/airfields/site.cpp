#include "world/airfields/site.h"

namespace game {

Color Site::Paint(std::string_view color, Kind kind, float shade) {
    Color c = Color(color) * shade;
    c.a = kind == Plain ? 1 : kind == Glass ? 0.66f : 0.33f;
    return c;
}

// ---- Shapes ----------------------------------------------------------------------------------------------------------------------------------
void Site::Face(std::span<const Vec3> points, Color tint, std::span<const Vec2> uvs) {
    const Vec3 normal = glm::cross(points[2] - points[0], points[1] - points[0]);
    if (glm::dot(normal, normal) < 1e-10f) return;
    uint32_t first = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        const uint32_t v = Vertex(points[i], normal, tint, uvs.empty() ? Vec2(0) : uvs[i]);
        if (!i) first = v;
    }
    for (uint32_t i = 1; i + 1 < points.size(); ++i) Triangle("Facade", first, first + i, first + i + 1);
}
void Site::Wall(Vec2 a, Vec2 b, float low, float high, Color tint, float start) {
    const float end = start + glm::distance(a, b);
    Face({At(a, low), At(b, low), At(b, high), At(a, high)}, tint, {{start, low}, {end, low}, {end, high}, {start, high}});
}
void Site::House(std::span<const Vec2> corners, float low, float high, Color tint, Color roof) {
    float x = 0;
    std::vector<Vec3> top;
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vec2 a = corners[i], b = corners[(i + 1) % corners.size()];
        Wall(a, b, low, high, tint, x);
        x += glm::distance(a, b);
        top.push_back(At(a, high));
    }
    Face(top, roof);
}
void Site::Block(Vec2 p, Vec2 way, float wide, float deep, float low, float high, Color tint, Color roof) {
    const Vec2 a = way * wide / 2.0f, b = Left(way) * deep / 2.0f, corners[] = {p - a - b, p + a - b, p + a + b, p - a + b};
    House(corners, low, high, tint, roof);
}
void Site::Pole(Vec2 p, float low, float high, float radius, Color tint, float top, int segments) {
    if (top < 0) top = radius;
    for (int k = 0; k < segments; ++k) {
        auto at = [&](int i) { const float turn = 2 * Pi * float(i) / float(segments); return Vec2(std::cos(turn), std::sin(turn)); };
        const Vec2 a = at(k), b = at(k + 1);
        const float x = float(k) * 2.5f;
        Face({At(p + a * radius, low), At(p + b * radius, low), At(p + b * top, high), At(p + a * top, high)}, tint, {{x, low}, {x + 2.5f, low}, {x + 2.5f, high}, {x, high}});
    }
}
void Site::Beam(Vec3 a, Vec3 b, float wide, float high, Color tint) {
    const Vec3 way = glm::normalize(b - a), side = glm::normalize(glm::cross(Vec3(0, 1, 0), way)) * (wide / 2), up = Vec3(0, high / 2, 0);
    const Vec3 corners[] = {-side - up, side - up, side + up, -side + up};
    for (int i = 0; i < 4; ++i) {
        const Vec3 p = corners[i], q = corners[(i + 1) % 4];
        Model::Flat("Facade", {a + p, a + q, b + q, b + p}, glm::normalize(p + q), tint);
    }
}
void Site::Shell(Vec2 origin, Vec2 along, Vec2 out, std::span<const Vec2> profile, float from, float to, Color tint, Color under, float thick) {
    auto at = [&](float x, Vec2 p, float lift = 0) { return At(origin + along * x + out * p.x, p.y + lift); };
    const int steps = std::max(1, RoundToInt(std::abs(to - from) / 50));
    for (int k = 0; k < steps; ++k) {
        const float x0 = glm::mix(from, to, float(k) / float(steps)), x1 = glm::mix(from, to, float(k + 1) / float(steps));
        for (size_t i = 0; i + 1 < profile.size(); ++i) {
            const Vec2 a = profile[i], b = profile[i + 1];
            Vec3 above = glm::cross(At(along), At(out * (b.x - a.x), b.y - a.y));
            if (above.y < 0) above = -above;
            Model::Flat("Facade", {at(x0, a, thick), at(x1, a, thick), at(x1, b, thick), at(x0, b, thick)}, above, tint);
            Model::Flat("Facade", {at(x0, a), at(x1, a), at(x1, b), at(x0, b)}, -above, under);
        }
        for (int end = 0; end < 2; ++end) {
            const Vec2 p = end ? profile.back() : profile.front();
            Model::Flat("Facade", {at(x0, p), at(x1, p), at(x1, p, thick), at(x0, p, thick)}, At(end ? -out : out), tint);
        }
    }
    for (float x : {from, to})
        for (size_t i = 0; i + 1 < profile.size(); ++i)
            Model::Flat("Facade", {at(x, profile[i]), at(x, profile[i + 1]), at(x, profile[i + 1], thick), at(x, profile[i], thick)}, At(x == from ? -along : along), tint);
}

// ---- Buildings ---------------------------------------------------------------------------------------------------------------------------------
// A long glass front under a swinging roof, with a higher hall in the middle. Behind it the side of the town: a road on posts, offices.
void Site::Terminal(const AirfieldPlan& plan) {
    const Vec2 front = plan.front, along = plan.along, out = plan.out;
    const float half = plan.half;
    auto hall = [&](float x0, float x1, float deep, float base, float high, float rise, float over) {
        Vec2 corners[] = {front + along * x0, front + along * x1, front + along * x1 - out * deep, front + along * x0 - out * deep};
        if (Side(corners[1] - corners[0], corners[2] - corners[1]) < 0) std::reverse(std::begin(corners), std::end(corners));
        const Vec2 profile[] = {{over, high - 0.6f}, {over * 0.4f, high + 0.5f}, {-deep * 0.18f, high + rise * 0.55f},
                                {-deep * 0.42f, high + rise}, {-deep * 0.72f, high + rise * 0.82f}, {-deep - 5, high + rise * 0.1f + 1}};
        auto top = [&](Vec2 p) {                       // where a wall meets the roof
            const float y = glm::dot(p - front, out);
            for (int i = 0; i < 5; ++i)
                if (profile[i + 1].x <= y) return 0.2f + glm::mix(profile[i].y, profile[i + 1].y, (profile[i].x - y) / (profile[i].x - profile[i + 1].x));
            return profile[5].y;
        };
        float x = 0;
        for (int i = 0; i < 4; ++i) {
            const Vec2 q = corners[i], r = corners[(i + 1) % 4];
            const float length = glm::distance(q, r);
            Wall(q, r, 0, base, Paint("#7C8799", Windows, 0.8f), x);
            std::vector<Vec3> points{At(q, base), At(r, base)};
            std::vector<Vec2> uvs{{x, base}, {x + length, base}};
            for (int k = 0; k <= 6; ++k) {
                const Vec2 p = glm::mix(r, q, float(k) / 6);
                points.push_back(At(p, top(p)));
                uvs.push_back({x + glm::distance(p, q), top(p)});
            }
            Face(points, Paint("#C9D3E3", Glass), uvs);
            x += length;
        }
        Shell(front, along, out, profile, x0 - 3, x1 + 3, Paint("#EEF2F8"), Paint("#D9E2EF", Plain, 0.92f));
        for (int k = 0; k < int((x1 - x0) / 34); ++k)  // what makes the air inside
            Block(front + along * (x0 + 17 + float(k) * 34) - out * (deep * (0.40f + 0.06f * float(k % 2))), along, 9, 4.5f, high + rise * 0.9f, high + rise + 2.6f,
                  Paint("#C3CBD8"), Paint("#D5DCE7"));
        for (int k = 0; k <= int((x1 - x0) / 25); ++k) // columns that carry the roof's edge
            Pole(front + along * (x0 + float(k) * 25) + out * (over * 0.55f), 0, high, 0.35f, Paint("#E4EAF3"), 0.25f, 6);
    };
    const float middle = std::min(60.0f, half * 0.35f);
    hall(-half - 10, -middle, 38, 4.6f, 13.5f, 4.2f, 8);
    hall(middle, half + 10, 38, 4.6f, 13.5f, 4.2f, 8);
    hall(-middle + 1, middle - 1, 62, 4.6f, 19, 7.5f, 12);

    const Vec2 road = front - out * 84.0f, deck[] = {{7, 6.2f}, {-7, 6.2f}};
    Shell(road, along, out, deck, -half - 60, half + 60, Paint("#8B8F98"), Paint("#9AA0AA"), 1);
    for (int k = 0; k < int(half * 2 / 30); ++k) Pole(road + along * (float(k) * 30 - half), 0, 6.2f, 0.7f, Paint("#A6ABB5"), -1, 6);
    Block(front - along * (0.936f * half) - out * 150.0f, along, 100, 62, 0, 15, Paint("#A9AFBB", Windows, 0.9f), Paint("#8E939C"));
    Block(front + along * (0.90f * half) - out * 150.0f, along, 90, 62, 0, 12, Paint("#A9AFBB", Windows, 0.9f), Paint("#8E939C"));
    Block(front - out * 148.0f, along, 64, 20, 0, 38, Paint("#5D7FB4", Glass), Paint("#C8D0DC"));
    Block(front + along * 52.0f - out * 166.0f, along, 24, 24, 0, 52, Paint("#E9EDF4", Windows), Paint("#AEB6C3"));
}

void Site::Cars(const AirfieldPlan& plan) {            // rows of them on the side of the town
    static constexpr const char* tints[] = {"#E9EDF3", "#C8CFDA", "#8D97A8", "#3A4358", "#2C4F8F", "#A33B34", "#D9DEE6", "#5C6679"};
    static constexpr float rows[] = {0, 6.2f, 18, 90.2f, 102};
    const float half = plan.half;
    for (float row : rows) {
        for (int k = 0; k < int(half * 2 / 2.9f); ++k) {
            const float x = float(k) * 2.9f - half, y = -118 - row;
            if (plan.random.Value() < 0.62f || k % 28 < 3) continue;
            bool built = false;
            for (auto [middle, wide] : {std::pair(-0.936f * half, 60.0f), {0.9f * half, 55.0f}, {0.0f, 44.0f}, {52.0f, 24.0f}}) built |= std::abs(x - middle) < wide && std::abs(y + 150) < 46;
            if (built) continue;
            const Color tint = Paint(tints[plan.random.Range(0, 8)]);
            Block(plan.front + plan.along * x + plan.out * y, plan.along, 1.9f, 4.5f, 0.3f, 1.45f, tint, tint);
        }
    }
}

void Site::Tower(Vec2 p, float high) {
    Block(p, {1, 0}, 26, 20, 0, 9, Paint("#B9C3D3", Windows), Paint("#8F98A8"));
    Pole(p, 0, high - 12, 4.6f, Paint("#E6EBF3"), 3.4f, 12);
    Pole(p, high - 12, high - 6.5f, 3.4f, Paint("#C9D3E2"), 7.4f, 12);
    Pole(p, high - 6.5f, high - 5, 7.6f, Paint("#F2F5FA"), 7.8f, 12);
    Pole(p, high - 5, high, 6.6f, Paint("#C9D3E3", Glass), 8.1f, 12);
    Pole(p, high, high + 1.3f, 9, Paint("#F2F5FA"), 8.4f, 12);
    Vec3 roof[12];
    for (int k = 0; k < 12; ++k) roof[k] = At(p + Vec2(std::cos(float(k) * Pi / 6), std::sin(float(k) * Pi / 6)) * 8.4f, high + 1.3f);
    Face(roof, Paint("#DCE3ED"));
    Pole(p, high + 1.3f, high + 9, 0.25f, Paint("#D8453C"), 0.12f, 6);
}

void Site::Hangar(Vec2 p, Vec2 way, float wide, float deep, float high, std::string_view tint) {
    const Vec2 out = Right(way), a = p - way * wide / 2.0f, b = p + way * wide / 2.0f;
    Vec2 profile[11];
    for (int i = 0; i < 11; ++i) profile[i] = {wide * (float(i) / 10 - 0.5f), high * (0.72f + 0.28f * std::sin(Pi * float(i) / 10))};
    for (int i = 0; i < 10; ++i) {
        const Vec2 l = profile[i], r = profile[i + 1];
        for (float z : {0.0f, -deep}) {
            const Vec2 q0 = p + way * l.x + out * z, q1 = p + way * r.x + out * z;
            const bool door = z == 0 && std::abs(l.x + r.x) < wide * 0.84f;
            Model::Flat("Facade", {At(q0), At(q1), At(q1, r.y), At(q0, l.y)}, At(z == 0 ? out : -out), Paint(door ? "#C4CEDD" : tint));
        }
        const Vec3 above = Vec3(0, 1, 0) * (r.x - l.x) - At(way) * (r.y - l.y);
        Model::Flat("Facade", {At(p + way * l.x + out, l.y + 0.6f), At(p + way * r.x + out, r.y + 0.6f), At(p + way * r.x - out * (deep + 1), r.y + 0.6f), At(p + way * l.x - out * (deep + 1), l.y + 0.6f)}, above, Paint("#E3E9F2"));
    }
    Wall(b, b - out * deep, 0, profile[10].y, Paint(tint, Windows));
    Wall(a - out * deep, a, 0, profile[0].y, Paint(tint, Windows));
    for (int k = 1; k < 8; ++k) {
        const Vec2 at = p + way * (wide * (float(k) / 8 - 0.5f)) + out * 0.15f;
        Wall(at - way * 0.15f, at + way * 0.15f, 0, high * 0.72f, Paint("#8D9AB0"));
    }
}

void Site::Mast(Vec2 p, float high) {
    Pole(p, 0, high, 0.4f, Paint("#AEB7C5"), 0.2f, 6);
    Block(p, {1, 0}, 3.4f, 1.2f, high, high + 0.7f, Paint("#DDE3EC"), Paint("#DDE3EC"));
}

}  // namespace game
